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
    Formula(const Formula& other);
    Formula(Formula&& other) noexcept;
    Formula& operator=(Formula other) noexcept;
    ~Formula();

    const std::string& Text() const { return m_text; }

    /// Setting a variable that the text does not read is allowed.
    Formula& Set(std::string_view name, double value);

    double Evaluate() const;
    float EvaluateFloat() const;
    /// The nearest integer, ties to the even neighbour. Throws when it does not fit.
    int EvaluateInt() const;

private:
    struct Program;

    std::string m_text;
    std::vector<std::pair<std::string, double>> m_variables;
    mutable std::unique_ptr<Program> m_program;
};
