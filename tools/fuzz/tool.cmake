# Only the fuzz preset instruments the code and links libFuzzer.
if(HOLDFAST_SANITIZE MATCHES "fuzzer-no-link")
    holdfast_program(holdfast_fuzz game_pch tools/fuzz/fuzz_readers.cpp)
    target_link_options(holdfast_fuzz PRIVATE -fsanitize=fuzzer)
endif()
