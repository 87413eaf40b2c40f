holdfast_sources(fuzz_sources tools/fuzz)
add_library(fuzz_readers OBJECT EXCLUDE_FROM_ALL ${fuzz_sources})
target_link_libraries(fuzz_readers PUBLIC holdfast_common)
target_precompile_headers(fuzz_readers REUSE_FROM game_pch)

# Only the fuzz preset instruments the code and links libFuzzer.
if(HOLDFAST_SANITIZE MATCHES "fuzzer-no-link")
    holdfast_program(holdfast_fuzz game_pch $<TARGET_OBJECTS:fuzz_readers>)
    target_link_options(holdfast_fuzz PRIVATE -fsanitize=fuzzer)
endif()
