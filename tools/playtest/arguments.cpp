/*
 * Splits a script line into words once, in the constructor, and then hands them out through
 * m_next. Number, Integer, Seconds, Switch and Rest are built on Word, so a missing argument fails
 * in one place. Take and TakeWithin are the optional forms, and leave the words alone when they do
 * not match.
 */
#include "arguments.h"

#include "engine/base/strings.h"

Arguments::Arguments(std::string_view line) {
    line = Strings::Trim(line);
    if (line.starts_with('#'))
        return;
    for (; !line.empty(); line = Strings::Trim(line)) {
        const bool quoted = line.starts_with('"');
        line.remove_prefix(quoted ? 1 : 0);
        const std::size_t end = line.find_first_of(quoted ? "\"" : " \t");
        if (quoted && end == std::string_view::npos)
            Fail("a quote is not closed");
        // When no blank follows, end is npos and the word runs to the end of the line. The line
        // tap "Play now" # soon gives two words, tap and Play now.
        const std::string_view word = line.substr(0, end);
        if (!quoted && word == "#")
            return;
        m_words.emplace_back(word);
        // Drops the closing quote along with the word.
        line.remove_prefix(word.size() + (quoted ? 1 : 0));
    }
}

bool Arguments::NextIsNumber() const {
    return !IsEmpty() && Strings::ParseDouble(m_words[m_next]);
}

std::string Arguments::Word() {
    if (IsEmpty())
        Fail("an argument is missing");
    return m_words[m_next++];
}

double Arguments::Number() {
    const std::string word = Word();
    if (const auto number = Strings::ParseDouble(word))
        return *number;
    Fail("\"{}\" is not a number", word);
}

int Arguments::Integer() {
    const std::string word = Word();
    if (const auto number = Strings::ParseInt(word))
        return *number;
    Fail("\"{}\" is not a whole number", word);
}

double Arguments::Seconds() {
    const double seconds = Number();
    if (seconds < 0)
        Fail("{} is not a length of time", seconds);
    return seconds;
}

bool Arguments::Switch() {
    const std::string word = Word();
    if (word != "on" && word != "off")
        Fail("\"{}\" is neither on nor off", word);
    return word == "on";
}

std::string Arguments::Rest() {
    std::string text = Word();
    while (!IsEmpty())
        text += " " + Word();
    return text;
}

bool Arguments::Take(std::string_view words) {
    const std::vector<std::string> wanted = Strings::Split(words, ' ');
    if (std::ssize(wanted) > Count() || !std::equal(wanted.begin(), wanted.end(), m_words.begin() + m_next))
        return false;
    m_next += wanted.size();
    return true;
}

double Arguments::TakeWithin(double fallbackSeconds) {
    // Two words must still be left, so that words already taken are not removed. It cuts from the
    // end, so it has to run before Rest.
    if (Count() < 2 || m_words[m_words.size() - 2] != "within")
        return fallbackSeconds;
    const double seconds = Arguments(m_words.back()).Seconds();
    m_words.resize(m_words.size() - 2);
    return seconds;
}
