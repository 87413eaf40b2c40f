#pragma once

#include "engine/base/ref.h"

#include <set>
#include <string>

class Driver;

/// Notes the popups that come up while it lives, by name, and any guide's highlight as "Guide".
class ScreenWatch : public Referable {
public:
    explicit ScreenWatch(Driver& driver);

    const std::set<std::string>& Seen() const { return m_seen; }

private:
    void NoteFrame();

    std::set<std::string> m_seen;
};
