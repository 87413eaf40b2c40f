#pragma once

#include "engine/canvas/text/rich_text.h"

#include <glm/vec2.hpp>
#include <span>

/// The room that a text has and how it is to use it. An axis of the box that is zero sets no limit.
struct TextBox {
    glm::vec2 size{0};
    glm::vec2 alignment{0.5f}; ///< 0 is left or bottom, 1 right or top.
    float fontSize = 48;
    float minFontSize = 48; ///< The text shrinks this far to fit.
    float lineSpacing = 1;
    bool wrap = true;
};

/// Where each character of a text goes, measured from the bottom left corner of its box.
struct TextLayout {
    struct Placed {
        glm::vec2 pen{0}; ///< On the baseline.
        float advance = 0;
        float em = 0;
        bool isPicture = false;
    };

    /// The side of an inline picture, in ems.
    static constexpr float kPictureSize = 1.1f;

    TextLayout() = default;
    TextLayout(std::span<const StyledChar> text, const TextBox& box);

    std::vector<Placed> characters; ///< One for each of the text's.
    glm::vec2 size{0};
    float fontSize = 0; ///< After shrinking.
    int lineCount = 0;
};
