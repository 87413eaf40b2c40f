#pragma once

#include <memory>
#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

/// A formula has bad syntax, reads a variable that was never set, or has no finite value.
class FormulaError : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

/// An arithmetic expression over named variables, such as "if([level]<10, [level]*0.2f, 2)".
///
/// It knows + - * /, unary minus, parentheses, the comparisons < <= > >= = == != <> (which give 1 or 0) and
/// `if(condition, a, b)`, and works in double precision. The text is compiled by the first evaluation, which is
/// therefore where a bad one throws; later evaluations are cheap. Variables stay set.
class Formula {
public:
    Formula();
    explicit Formula(std::string text);
    /// The first time that `text` cannot be evaluated, that is logged and `fallback` takes its place.
    Formula(std::string text, std::string fallback);
    Formula(const Formula& other);
    Formula(Formula&& other) noexcept;
    Formula& operator=(Formula other) noexcept;
    ~Formula();

    /// Setting a variable that the text does not read is allowed.
    Formula& Set(std::string_view name, double value);
    /// Unsets every variable.
    Formula& Clear();

    double Evaluate() const;
    float EvaluateFloat() const;
    /// The nearest integer, ties to the even neighbour. Throws when it does not fit.
    int EvaluateInt() const;

private:
    struct Program;

    double Compute(double limit) const;
    double EvaluateWithin(double limit) const;

    mutable std::string m_text;
    mutable std::string m_fallback;
    std::vector<std::pair<std::string, double>> m_variables;
    mutable std::unique_ptr<Program> m_program;
};
