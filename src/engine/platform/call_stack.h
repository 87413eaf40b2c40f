#pragma once

#include <string>
#include <vector>

/// The chain of calls at one moment. Taking it is cheap; the names are looked up only when they are asked for.
class CallStack {
public:
    static CallStack Capture();

    /// One function a line, innermost first. Functions that the program does not export by name are left out.
    const std::string& Text() const;

private:
    std::vector<void*> m_addresses;
    mutable std::string m_text;
};
