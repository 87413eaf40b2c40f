#pragma once

/// Tests run several times slower then, so the longest ones stay away.
constexpr bool kIsSanitized = __has_feature(address_sanitizer) || __has_feature(thread_sanitizer);
