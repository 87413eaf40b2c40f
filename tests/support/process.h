#pragma once

#include <string>
#include <string_view>

/// How a program that a test ran came to its end.
struct ProcessResult {
    int status = 0; ///< Its exit status, or 128 plus the signal that ended it.
    std::string output;
    std::string errors;
};

/// Runs a shell command in the build folder, with its programs on the path, and waits for it.
ProcessResult RunShell(const std::string& command, std::string_view input = "");
