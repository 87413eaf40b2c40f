// The commands that read the status: expect, until, mark and print.

#include "driver.h"
#include "engine/base/strings.h"

#include <nlohmann/json.hpp>

using nlohmann::json;

namespace {

constexpr double kDefaultPatienceSeconds = 60;
constexpr std::size_t kQuotedLength = 1500;

/// Widened to a double, the game's 0.1 would print as 0.10000000149011612, and its 500 coins as 500.0.
void TidyNumbers(json& value) {
    // Lists and records are walked down to their single values, which are then changed in place.
    if (value.is_structured()) {
        for (json& entry : value)
            TidyNumbers(entry);
    } else if (value.is_number_float() && std::isfinite(value.get<float>()) && value == value.get<float>()) {
        // The shortest text that reads back as the same float is parsed again, so 500.0 becomes
        // the integer 500. A double that no float equals keeps all its digits, and infinity is
        // left out because its text is not JSON.
        value = json::parse(fmt::format("{}", value.get<float>()));
    }
}

// Takes a copy, so that tidying leaves the caller's value as it was.
std::string Dump(json value) {
    TidyNumbers(value);
    // By default, dump throws on text that is not valid UTF-8; this puts replacement characters
    // there instead.
    return value.dump(-1, ' ', false, json::error_handler_t::replace);
}

std::string TextOf(const json& value) {
    return value.is_string() ? value.get<std::string>() : Dump(value);
}

/// One step of a dotted path. A list is entered by index, and a list or record also has a "count".
json Enter(const json& value, const std::string& step) {
    // Comes before the test for "count", so a record's own member of that name wins over its size.
    if (value.is_object() && value.contains(step))
        return value[step];
    if (value.is_structured() && step == "count")
        return value.size();
    // A step that is no number becomes -1 and fails the range test. The discarded value that
    // results stays discarded through all later steps.
    const int index = Strings::ParseInt(step).value_or(-1);
    return value.is_array() && index >= 0 && index < std::ssize(value) ? value[index] : json(json::value_t::discarded);
}

// Fails only on an unknown first step. Where a later step leads nowhere, the result is a discarded
// value, for the caller to deal with.
json ReadStatus(const std::vector<std::string>& path) {
    if (!Registry::StatusFields().contains(path.front()))
        Fail("the status has no \"{}\"", path.front());
    // The field's function runs at each call, so a repeated test sees the game as it is now.
    json value = Registry::StatusFields().at(path.front())();
    for (std::size_t i = 1; i < path.size(); ++i)
        value = Enter(value, path[i]);
    return value;
}

/// What "changed" counts from, by path.
std::map<std::vector<std::string>, double> s_marks;

/// A test of the status, such as "player.health >= 3".
class Condition {
public:
    explicit Condition(Arguments& arguments)
        : m_path(Strings::Split(arguments.Word(), '.')), m_operator(arguments.Word()), m_wanted(arguments.Rest()) {
        // Slips in the first step or the operator fail here, before any waiting begins.
        if (!Registry::StatusFields().contains(m_path.front()))
            Fail("the status has no \"{}\"", m_path.front());
        constexpr std::array kOperators{"==", "!=", "<", "<=", ">", ">=", "has", "lacks", "changed"};
        if (std::ranges::find(kOperators, m_operator) == kOperators.end())
            Fail("\"{}\" is not one of == != < <= > >= has lacks changed", m_operator);
        if (m_operator == "changed")
            AimAtMarkPlusChange();
    }

    /// A path that leads nowhere satisfies nothing, so that a slip of the pen cannot pass for a result.
    bool Holds() const {
        const json value = Read();
        if (value.is_discarded())
            return false;
        // "lacks" is the same test turned round: it holds when Has gives false.
        if (m_operator == "has" || m_operator == "lacks")
            return Has(value) == (m_operator == "has");
        if (m_operator == "==" || m_operator == "!=")
            return Equals(value) == (m_operator == "==");
        const std::partial_ordering order = Compare(value);
        // "<=" passes on its first character when less and on its last when equal. Unordered
        // values, such as text against a number, satisfy none of the four.
        return (m_operator.starts_with('<') ? order < 0 : order > 0) || (m_operator.ends_with('=') && order == 0);
    }

    std::string Actual() const {
        const json value = Read();
        // By now "changed" has been rewritten to "==", so the mark is what tells the two apart.
        // With a mark of 100 and a value of 130, this says "changed by +30".
        if (m_mark && value.is_number())
            return fmt::format("{} changed by {:+}", Strings::Join(m_path, "."), value.get<double>() - *m_mark);
        return fmt::format("{} {}", Strings::Join(m_path, "."),
                           value.is_discarded() ? "does not exist" : "is " + Dump(value).substr(0, kQuotedLength));
    }

private:
    json Read() const { return ReadStatus(m_path); }

    void AimAtMarkPlusChange() {
        // A leading plus is cut off before parsing; a minus stays, as part of the number.
        const auto change = Strings::ParseDouble(m_wanted.substr(m_wanted.starts_with('+') ? 1 : 0));
        if (!change || !s_marks.contains(m_path))
            Fail("\"changed\" takes a number, and needs an earlier \"mark\"");
        m_mark = s_marks.at(m_path);
        m_operator = "==";
        // With coins marked at 100, "changed +30" becomes "== 130". The target is fixed here, so a
        // later mark does not move it.
        m_wanted = fmt::format("{}", *m_mark + *change);
    }

    std::partial_ordering Compare(const json& value) const {
        const auto wanted = Strings::ParseDouble(m_wanted);
        if (!wanted || !value.is_number())
            return std::partial_ordering::unordered;
        // The game's fractions are single precision, in which a script's 0.1 is not the double 0.1.
        if (value.is_number_float())
            return value.get<float>() <=> static_cast<float>(*wanted);
        // Whole numbers are not narrowed: as a float, 16777217 would equal 16777216.
        return value.get<double>() <=> *wanted;
    }

    // Numbers are compared by value, so "3.0" matches 3. Anything else must match its whole text,
    // such as true.
    bool Equals(const json& value) const { return value.is_number() ? Compare(value) == 0 : TextOf(value) == m_wanted; }

    // A record is searched by key, a list by entry, and a single value for a part of its text.
    bool Has(const json& value) const {
        if (value.is_object())
            return value.contains(m_wanted);
        if (!value.is_array())
            return Strings::Contains(TextOf(value), m_wanted);
        return std::any_of(value.begin(), value.end(), [this](const json& entry) {
            // Under "texts" a part of an entry is enough; in other lists an entry must be equal or
            // pass PathEndsIn.
            if (m_path.back() == "texts")
                return Strings::Contains(TextOf(entry), m_wanted);
            return Equals(entry) || (entry.is_string() && PathEndsIn(TextOf(entry), m_wanted));
        });
    }

    // The constructor takes words from the arguments in the order of these members, since C++
    // initialises in order of declaration. Moving one would mix up path, operator and value.
    std::vector<std::string> m_path;
    std::string m_operator;
    std::string m_wanted;
    std::optional<double> m_mark;
};

void Expect(Driver&, Arguments& arguments) {
    if (const Condition condition(arguments); !condition.Holds())
        Fail("{}", condition.Actual());
}

void WaitForStatus(Driver& driver, Arguments& arguments) {
    // Taken out first, because the condition claims all the arguments that remain.
    const double seconds = arguments.TakeWithin(kDefaultPatienceSeconds);
    const Condition condition(arguments);
    if (!driver.WaitUntil([&] { return condition.Holds(); }, seconds))
        Fail("after {} s, {}", seconds, condition.Actual());
}

void Mark(Driver&, Arguments& arguments) {
    const std::string names = arguments.IsEmpty() ? "coins gems tokens" : arguments.Rest();
    for (const std::string& name : Strings::Split(names, ' ')) {
        const std::vector<std::string> path = Strings::Split(name, '.');
        const json value = ReadStatus(path);
        // Also catches a path that leads nowhere. Names before the bad one have been marked by
        // then.
        if (!value.is_number())
            Fail("{} is not a number", name);
        s_marks[path] = value.get<double>();
    }
}

void Print(Driver& driver, Arguments& arguments) {
    json status = json::object();
    // Noted before the loop uses up the arguments.
    const bool whole = arguments.IsEmpty();
    while (!arguments.IsEmpty()) {
        const std::string name = arguments.Word();
        if (!Registry::StatusFields().contains(name))
            Fail("the status has no \"{}\"", name);
        // A null holds the place of each wanted field until the loop below fills it in, so naming
        // a field twice does no harm.
        status[name] = nullptr;
    }
    for (const auto& [name, field] : Registry::StatusFields())
        if (whole || status.contains(name))
            status[name] = field();
    fmt::print("{}\n", Dump(status));
    std::fflush(stdout);
    // Printing the sounds also empties the driver's list of those heard; printing only other
    // fields leaves it alone.
    if (status.contains("sounds"))
        driver.soundsHeard.clear();
}

} // namespace

REGISTER_COMMAND("expect", Expect);
REGISTER_COMMAND("until", WaitForStatus);
REGISTER_COMMAND("mark", Mark);
REGISTER_COMMAND("print", Print);
