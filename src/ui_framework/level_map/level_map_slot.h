#pragma once

#include "engine/scene/component.h"

class Text;

inline namespace QuillLib {

/// One level on a map.
class LevelMapSlot : public Component {
public:
    /// The index counts from 0; the slot shows it from 1.
    void RefreshSlot(int levelIndex);
    bool IsCurrentLevel() const;

private:
    void Describe(Fields& fields) override;

    Ref<Text> m_text;
    int m_levelIndex = 0;
};

} // namespace QuillLib
