/*
 * Evaluates arithmetic text by rewriting it token by token for muParser, which then compiles and
 * runs it. The rewritten text calls its variables v0, v1 and so on, and a Program keeps their real
 * names beside the numbers that the parser reads. An evaluation builds the Program if there is
 * none, copies the set variables into it by name, then runs the parser and checks the result.
 * Either stage reports failure as a FormulaError, upon which a fallback text replaces the original
 * for good. Evaluation is const but changes this cached state, so threads must not share a Formula
 * without a lock.
 */
#include "engine/math/formula.h"

#include "engine/base/log.h"

#include <algorithm>
#include <cmath>
#include <fmt/format.h>
#include <limits>
#include <muParser.h>
#include <set>

namespace {

constexpr size_t kMaxLength = 4096;
constexpr int kMaxDepth = 64;
constexpr size_t kQuotedLength = 120;

[[noreturn]] void Fail(std::string_view text, std::string_view reason) {
    throw FormulaError(fmt::format("Formula \"{}\": {}", text.substr(0, kQuotedLength), reason));
}

bool IsDigit(char c) {
    return c >= '0' && c <= '9';
}

/// Rewrites a formula in the parser's own dialect. Only the documented tokens get through: the parser could also
/// assign and call functions, and a formula may come from a server.
class Translator {
public:
    explicit Translator(std::string_view text) : m_text(text), m_rest(text) {
        if (text.size() > kMaxLength)
            Fail(text, "it is too long");
        // Each pass consumes at least one character or throws, so the loop ends.
        while (!m_rest.empty())
            TranslateToken();
    }

    const std::string& Output() const { return m_output; }
    /// The variable at index N is called vN in the output.
    const std::vector<std::string>& Variables() const { return m_variables; }

private:
    bool Take(std::string_view token) {
        if (!m_rest.starts_with(token))
            return false;
        m_rest.remove_prefix(token.size());
        return true;
    }

    void Copy() {
        m_output += m_rest.front();
        m_rest.remove_prefix(1);
    }

    bool NextIsOneOf(std::string_view characters) const {
        return !m_rest.empty() && characters.find(m_rest.front()) != std::string_view::npos;
    }

    void TranslateToken() {
        // The order of the tests matters: the two-character comparisons come before the single
        // characters, or "<=" would be copied as "<" and leave a stray "=". A comma passes only
        // inside parentheses, because muParser reads one at the top level as a separator between
        // several results.
        if (NextIsOneOf(" \t\r\n"))
            m_rest.remove_prefix(1);
        else if (Take("["))
            TranslateVariable();
        else if (IsDigit(m_rest.front()) || NextIsOneOf("."))
            TranslateNumber();
        else if (Take("if"))
            m_output += "if";
        else if (Take("<="))
            m_output += "<=";
        else if (Take(">="))
            m_output += ">=";
        else if (Take("!=") || Take("<>"))
            m_output += "!=";
        else if (Take("==") || Take("="))
            m_output += " == ";
        else if (NextIsOneOf("()"))
            TranslateParenthesis();
        else if (NextIsOneOf("+-*/<>") || (NextIsOneOf(",") && m_depth > 0))
            Copy();
        else
            Fail(m_text, fmt::format("unexpected character at position {}", m_text.size() - m_rest.size() + 1));
    }

    void TranslateParenthesis() {
        // A surplus closing parenthesis takes the depth below zero here and is left for the parser
        // to reject.
        m_depth += m_rest.front() == '(' ? 1 : -1;
        if (m_depth > kMaxDepth)
            Fail(m_text, "it is nested too deeply");
        Copy();
    }

    void TranslateVariable() {
        const size_t end = m_rest.find(']');
        if (end == std::string_view::npos || end == 0)
            Fail(m_text, "a variable needs a name and a closing bracket");
        const std::string_view name = m_rest.substr(0, end);
        m_rest.remove_prefix(end + 1);
        // A repeated name finds its first index: "[a]+[b]*[a]" gives v0, v1 and v0 again. The
        // spaces in the output keep a following digit apart, so "[a]2" is bad syntax and not the
        // variable v02.
        const auto index = size_t(std::ranges::find(m_variables, name) - m_variables.begin());
        if (index == m_variables.size())
            m_variables.emplace_back(name);
        m_output += fmt::format(" v{} ", index);
    }

    void TranslateNumber() {
        while (NextIsOneOf("0123456789."))
            Copy();
        if (NextIsOneOf("eE")) {
            Copy();
            if (NextIsOneOf("+-"))
                Copy();
            while (NextIsOneOf("0123456789"))
                Copy();
        }
        // Drops the C++ suffix, so "0.2f" becomes "0.2 ". The space stops "2f3" from turning into
        // 23.
        if (NextIsOneOf("fF"))
            m_rest.remove_prefix(1);
        m_output += ' ';
    }

    // Both view the caller's text, and the difference of their lengths is the reading position
    // that an error reports.
    std::string_view m_text;
    std::string_view m_rest;
    std::string m_output;
    std::vector<std::string> m_variables;
    int m_depth = 0;
};

// Both branches are already computed when this runs, so an infinite value in the one not chosen is
// simply dropped. A NaN condition counts as true.
double Choose(double condition, double whenTrue, double whenFalse) {
    return condition != 0 ? whenTrue : whenFalse;
}

/// Many objects can hold the same bad text.
void LogOnce(const FormulaError& error, const std::string& text, std::string_view fallback) {
    static std::set<std::string> logged;
    if (logged.insert(text).second)
        Log::Error("{}; \"{}\" takes its place", error.what(), fallback);
}

} // namespace

// The compiled form of one text: names[i], values[i] and the parser's variable vi belong together.
struct Formula::Program {
    std::vector<std::string> names;
    std::vector<double> values; ///< The parser holds their addresses.
    mu::Parser parser;

    explicit Program(std::string_view text) {
        const Translator translator(text);
        names = translator.Variables();
        // This must be the final size before any address is handed out, since growing the vector
        // later would leave the parser with dangling pointers.
        values.resize(names.size());
        // The optimiser regroups products and sums, which can change the last bit and with it a rounded price.
        parser.EnableOptimizer(false);
        parser.DefineFun("if", Choose);
        for (size_t i = 0; i < values.size(); ++i)
            parser.DefineVar(fmt::format("v{}", i), &values[i]);
        // muParser compiles at the first Eval, so a syntax error surfaces in Compute and not here.
        parser.SetExpr(translator.Output());
    }
};

Formula::Formula() = default;
Formula::Formula(std::string text) : m_text(std::move(text)) {}
Formula::Formula(std::string text, std::string fallback) : m_text(std::move(text)), m_fallback(std::move(fallback)) {}
// The program is left out because its parser points into the other object's values; the copy
// compiles its own when first evaluated.
Formula::Formula(const Formula& other)
    : m_text(other.m_text), m_fallback(other.m_fallback), m_variables(other.m_variables) {}
Formula::Formula(Formula&& other) noexcept = default;
Formula::~Formula() = default;

// The parameter is already a copy or a moved value, which makes self-assignment harmless and
// leaves only moves that cannot throw.
Formula& Formula::operator=(Formula other) noexcept {
    m_text = std::move(other.m_text);
    m_fallback = std::move(other.m_fallback);
    m_variables = std::move(other.m_variables);
    m_program = std::move(other.m_program);
    return *this;
}

Formula& Formula::Set(std::string_view name, double value) {
    const auto variable = std::ranges::find(m_variables, name, &std::pair<std::string, double>::first);
    if (variable == m_variables.end())
        m_variables.emplace_back(name, value);
    else
        variable->second = value;
    return *this;
}

Formula& Formula::Clear() {
    m_variables.clear();
    return *this;
}

double Formula::Compute(double limit) const {
    try {
        if (!m_program)
            m_program = std::make_unique<Program>(m_text);
        // Values are copied in at every evaluation, so Set never causes a recompile. A variable
        // that the text names must be set even if it stands in a branch that is not chosen.
        for (size_t i = 0; i < m_program->names.size(); ++i) {
            const std::string& name = m_program->names[i];
            const auto variable = std::ranges::find(m_variables, name, &std::pair<std::string, double>::first);
            if (variable == m_variables.end())
                Fail(m_text, fmt::format("[{}] is not set", name));
            m_program->values[i] = variable->second;
        }
        const double value = m_program->parser.Eval();
        // Comes before the limit because a NaN would pass that comparison.
        if (!std::isfinite(value))
            Fail(m_text, "its value is not finite");
        if (std::abs(value) > limit)
            Fail(m_text, "its value is too large");
        return value;
    } catch (const mu::ParserError&) {
        // The parser's own message speaks of the translated text, which the author never saw.
        m_program.reset();
        Fail(m_text, "bad syntax");
    }
}

double Formula::EvaluateWithin(double limit) const {
    try {
        return Compute(limit);
    } catch (const FormulaError& error) {
        if (m_fallback.empty() || m_fallback == m_text)
            throw;
        LogOnce(error, m_text, m_fallback);
    }
    // Emptying the fallback means that it is used once: if it fails too, the error reaches the
    // caller. The old program has to go, as it was compiled from the old text.
    m_text = std::exchange(m_fallback, {});
    m_program.reset();
    return Compute(limit);
}

double Formula::Evaluate() const {
    return EvaluateWithin(std::numeric_limits<double>::max());
}

float Formula::EvaluateFloat() const {
    return float(EvaluateWithin(std::numeric_limits<float>::max()));
}

int Formula::EvaluateInt() const {
    // The limit applies before rounding and to both signs, so the cast cannot overflow. In the
    // default rounding mode 2.5 gives 2 and 3.5 gives 4.
    return int(std::nearbyint(EvaluateWithin(std::numeric_limits<int>::max())));
}
