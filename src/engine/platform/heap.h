#pragma once

/// A start touches some hundred megabytes for the first time, and faulting them in by small pages takes longer than
/// filling them. This has the allocator keep to one heap of large pages. Call it before any thread is started.
void UseLargePages();
