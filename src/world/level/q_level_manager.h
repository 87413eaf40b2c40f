#pragma once

#include "engine/scene/component.h"

inline namespace QuillLib {

/// Knows which level the player has reached.
// TODO: levels and their save record; nothing creates or registers this manager yet.
class QLevelManager : public Component {
public:
    int CurrentLevelIndex() const { return m_level; }
    void SetCurrentLevelIndex(int index) { m_level = index; }

private:
    int m_level = 0;
};

} // namespace QuillLib
