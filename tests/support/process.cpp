#include "support/process.h"

#include "engine/platform/files.h"

#include <cstdlib>
#include <fmt/format.h>
#include <sys/wait.h>

ProcessResult RunShell(const std::string& command, std::string_view input) {
    const std::filesystem::path streams = Files::DataFolder() / "process";
    Files::Write(streams / "in", input);
    setenv("HOLDFAST_STREAMS", streams.c_str(), 1);
    setenv("HOLDFAST_PROGRAMS", Files::ProgramFolder().c_str(), 1);
    setenv("HOLDFAST_TUNING", "frozen", 1);
    const int ending = std::system(fmt::format(R"(cd "$HOLDFAST_PROGRAMS"; PATH="$PWD:$PATH"; )"
                                               R"(cat "$HOLDFAST_STREAMS/in" | ({}) )"
                                               R"(>"$HOLDFAST_STREAMS/out" 2>"$HOLDFAST_STREAMS/errors")",
                                               command)
                                       .c_str());
    return {.status = WIFEXITED(ending) ? WEXITSTATUS(ending) : 128 + WTERMSIG(ending),
            .output = Files::Read(streams / "out").value_or(""),
            .errors = Files::Read(streams / "errors").value_or("")};
}
