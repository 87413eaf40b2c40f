#if __has_feature(address_sanitizer)

// Hundreds of tests boot the whole game, and the sanitizer's own defaults double the cost of that. For a report with
// whole allocation stacks, run the failing test again with ASAN_OPTIONS=malloc_context_size=30.
extern "C" const char* __asan_default_options() {
    return "malloc_context_size=3:quarantine_size_mb=32:detect_stack_use_after_return=1";
}

#endif

#if __has_feature(thread_sanitizer)

// These libraries are not instrumented, so the sanitizer cannot see how their own threads keep out of each other's way.
extern "C" const char* __tsan_default_suppressions() {
    return "race:libcpp-httplib.so\n" // The tests' server.
           "race:swrast_dri.so\n"     // The software rasteriser, with its fences.
           "race:libopenal.so\n";     // Its mixer takes changes without a lock.
}

#endif
