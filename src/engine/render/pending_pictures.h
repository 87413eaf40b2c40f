#pragma once

#include "engine/render/draw_list.h"

class RenderTexture;

/// What has been drawn into render textures but not yet given to the driver. A picture that is drawn over before
/// anything could see it is dropped, so a run that never shows a frame keeps only the latest of each.
class PendingPictures {
public:
    void Add(const Ref<RenderTexture>& target, DrawList list);
    /// Answers with the number of draw calls it made.
    int Flush();
    std::size_t Count() const { return m_pictures.size(); }

private:
    struct Pending {
        Ref<RenderTexture> target;
        DrawList list;
    };

    std::vector<Pending> m_pictures;
};
