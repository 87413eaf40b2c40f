find_package(benchmark REQUIRED)
holdfast_sources(bench_sources tools/bench)
holdfast_program(holdfast_bench game_pch ${bench_sources} tools/bench/main.cpp)
target_link_libraries(holdfast_bench PRIVATE benchmark::benchmark)
# Times mean something only in the release build, where scripts/bench asks for this target.
set_target_properties(holdfast_bench PROPERTIES EXCLUDE_FROM_ALL ON)
