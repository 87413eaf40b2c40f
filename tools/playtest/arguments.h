#pragma once

#include <fmt/format.h>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

/// Ends the script: the message is reported with the line that was running.
template <class... Args>
[[noreturn]] void Fail(fmt::format_string<Args...> format, Args&&... args) {
    throw std::runtime_error(fmt::vformat(format, fmt::make_format_args(args...)));
}

/// The words of one script line, which a command takes from left to right. Double quotes join words into one.
/// Taking a word that is missing, or is not what was asked for, fails the script.
class Arguments {
public:
    /// Drops a comment: a line that starts with "#", or the rest of one after a "#" that stands alone.
    explicit Arguments(std::string_view line);

    int Count() const { return static_cast<int>(m_words.size() - m_next); }
    bool IsEmpty() const { return Count() == 0; }
    bool NextIsNumber() const;

    std::string Word();
    double Number();
    int Integer();
    /// A number that is not negative.
    double Seconds();
    /// "on" or "off".
    bool Switch();
    /// All that is left, joined by spaces.
    std::string Rest();
    /// Takes these words, if they come next.
    bool Take(std::string_view words);
    /// Takes a closing "within S", if there is one.
    double TakeWithin(double fallbackSeconds);

private:
    std::vector<std::string> m_words;
    std::size_t m_next = 0;
};
