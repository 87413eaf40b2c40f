/*
 * Runs the registered benchmarks with large pages requested first, and ends in failure on an
 * argument that benchmark does not recognize.
 */
#include "engine/platform/heap.h"

#include <benchmark/benchmark.h>

int main(int argc, char** argv) {
    UseLargePages(); // As the game does.
    benchmark::Initialize(&argc, argv);
    if (benchmark::ReportUnrecognizedArguments(argc, argv))
        return EXIT_FAILURE;
    benchmark::RunSpecifiedBenchmarks();
    benchmark::Shutdown();
}
