// Runs each test in a process of its own, several at a time. Every test so starts with clean statics, as the game does,
// and one that crashes or hangs takes no other with it.
//
//     --jobs=N        how many at a time (the number of cores by default)
//     --timeout=S     seconds for each test
//     --verbose       also prints what passing tests wrote
//     --in-process    runs in this process, for a debugger

#include "engine/base/strings.h"

#include <csignal>
#include <cstdio>
#include <fmt/format.h>
#include <fnmatch.h>
#include <gtest/gtest.h>
#include <map>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

namespace {

using Clock = std::chrono::steady_clock;

constexpr int kSkippedStatus = 77;
constexpr double kSlowSeconds = 10;

struct Options {
    std::size_t jobs = std::max(1u, std::thread::hardware_concurrency());
    unsigned timeout = 600;
    bool verbose = false;
    bool inProcess = false;
};

struct RunningTest {
    std::string name;
    std::FILE* output;
    Clock::time_point start;
};

Options ParseOptions(int argc, char** argv) {
    Options options;
    for (const std::string_view argument : std::span(argv + 1, argv + argc)) {
        const int number = std::max(1, Strings::ParseInt(argument.substr(argument.find('=') + 1)).value_or(1));
        if (argument.starts_with("--jobs="))
            options.jobs = number;
        else if (argument.starts_with("--timeout="))
            options.timeout = number;
        options.verbose |= argument == "--verbose";
        options.inProcess |= argument == "--in-process";
    }
    return options;
}

bool MatchesAny(const std::string& name, const std::string& patterns) {
    return std::ranges::any_of(Strings::Split(patterns, ':'), [&name](const std::string& pattern) {
        return fnmatch(pattern.c_str(), name.c_str(), 0) == 0;
    });
}

std::vector<std::string> SelectedTests() {
    const std::string filter = GTEST_FLAG_GET(filter);
    const auto dash = filter.find('-');
    const std::string wanted = dash == 0 ? "*" : filter.substr(0, dash);
    const std::string unwanted = dash == filter.npos ? "" : filter.substr(dash + 1);

    std::vector<std::string> names;
    const testing::UnitTest& all = *testing::UnitTest::GetInstance();
    for (int s = 0; s < all.total_test_suite_count(); ++s) {
        const testing::TestSuite& suite = *all.GetTestSuite(s);
        for (int t = 0; t < suite.total_test_count(); ++t) {
            const std::string name = fmt::format("{}.{}", suite.name(), suite.GetTestInfo(t)->name());
            if (MatchesAny(name, wanted) && !MatchesAny(name, unwanted))
                names.insert(names.end(), std::max(GTEST_FLAG_GET(repeat), 1), name);
        }
    }
    // Play scripts take longest, so they go first.
    std::ranges::stable_partition(names, [](const std::string& name) { return name.starts_with("Play"); });
    return names;
}

/// Ends this process, together with all that it has started, once its time is up or the runner is gone.
void LimitLife(unsigned seconds) {
    setpgid(0, 0);
    std::signal(SIGALRM, [](int) {
        std::signal(SIGALRM, SIG_DFL);
        kill(0, SIGALRM);
    });
    prctl(PR_SET_PDEATHSIG, SIGALRM);
    alarm(seconds);
}

[[noreturn]] void RunInChild(const RunningTest& test, const Options& options) {
    dup2(fileno(test.output), STDOUT_FILENO);
    dup2(fileno(test.output), STDERR_FILENO);
    LimitLife(options.timeout);
    GTEST_FLAG_SET(filter, test.name);
    GTEST_FLAG_SET(repeat, 1); // The runner sees to that, so that each run is a process of its own.
    const int status = RUN_ALL_TESTS();
    std::exit(status == 0 && testing::UnitTest::GetInstance()->successful_test_count() == 0 ? kSkippedStatus : status);
}

void PrintOutput(std::FILE* output) {
    if (std::fseek(output, 0, SEEK_SET) != 0)
        std::perror("Reading a test's output");
    for (int c = std::fgetc(output); c != EOF; c = std::fgetc(output))
        std::putchar(c);
}

int RunSeparately(const Options& options) {
    const std::vector<std::string> names = SelectedTests();
    std::map<pid_t, RunningTest> running;
    std::vector<std::string> failed;
    std::size_t skipped = 0;

    for (auto next = names.begin(); next != names.end() || !running.empty();) {
        if (next != names.end() && running.size() < options.jobs) {
            const RunningTest test{*next++, std::tmpfile(), Clock::now()};
            std::fflush(nullptr);
            const pid_t child = test.output ? fork() : -1;
            if (child < 0)
                throw std::system_error(errno, std::generic_category(), "Cannot start a test");
            if (child == 0)
                RunInChild(test, options);
            running.emplace(child, test);
            continue;
        }

        int status = 0;
        const auto finished = running.extract(wait(&status));
        if (!finished)
            continue;
        const RunningTest& test = finished.mapped();
        const bool wasSkipped = WIFEXITED(status) && WEXITSTATUS(status) == kSkippedStatus;
        skipped += wasSkipped ? 1 : 0;
        if (status != 0 || options.verbose)
            PrintOutput(test.output);
        if (status != 0 && !wasSkipped)
            failed.push_back(test.name +
                             (WIFSIGNALED(status) ? fmt::format(" ({})", strsignal(WTERMSIG(status))) : ""));
        if (const double seconds = std::chrono::duration<double>(Clock::now() - test.start).count();
            seconds > kSlowSeconds)
            fmt::print("{} took {:.0f} s\n", test.name, seconds);
        std::fclose(test.output);
    }

    for (const std::string& name : failed)
        fmt::print("FAILED {}\n", name);
    fmt::print("{} passed, {} failed, {} skipped\n", names.size() - failed.size() - skipped, failed.size(), skipped);
    return failed.empty() && !names.empty() ? 0 : 1;
}

} // namespace

int main(int argc, char** argv) try {
    testing::InitGoogleTest(&argc, argv);
    const Options options = ParseOptions(argc, argv);
    return options.inProcess || GTEST_FLAG_GET(list_tests) ? RUN_ALL_TESTS() : RunSeparately(options);
} catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return EXIT_FAILURE;
}
