#pragma once

#include <clocale>

/// While it lives, this thread reads and writes numbers the C way, whatever another does to the process's locale.
class ScopedNeutralLocale {
public:
    ScopedNeutralLocale() : m_neutral(newlocale(LC_ALL_MASK, "C", nullptr)), m_before(uselocale(m_neutral)) {}
    ScopedNeutralLocale(const ScopedNeutralLocale&) = delete;
    ScopedNeutralLocale& operator=(const ScopedNeutralLocale&) = delete;
    ~ScopedNeutralLocale() {
        uselocale(m_before);
        freelocale(m_neutral);
    }

private:
    locale_t m_neutral;
    locale_t m_before;
};
