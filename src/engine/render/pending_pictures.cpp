/*
 * Queues recorded pictures and hands them to the pipeline in the order they were added. Add drops
 * a queued picture when its target is drawn again later and no remaining picture in between reads
 * it.
 */
#include "engine/render/pending_pictures.h"

#include "engine/render/gl/gl_pipeline.h"
#include "engine/render/texture.h"

#include <unordered_set>

void PendingPictures::Add(const Ref<RenderTexture>& target, DrawList list) {
    m_pictures.push_back({target, std::move(list)});

    // From the latest back: `replaced` holds the textures whose contents at that point nothing later reads.
    std::unordered_set<const Texture*> replaced;
    // Two pictures of A leave just the later one, but if a picture of B that reads A lies between
    // them, all three stay. A dropped picture skips the loop over its commands, so what it reads
    // no longer counts.
    for (auto picture = m_pictures.rbegin(); picture != m_pictures.rend(); ++picture) {
        if (!picture->target || !replaced.insert(picture->target.Get()).second) {
            picture->target = nullptr;
            continue;
        }
        for (const DrawCommand& command : picture->list.commands)
            for (const MaterialValues::Entry& value : command.state.values)
                if (value.texture != picture->target)
                    replaced.erase(value.texture.Get());
    }
    std::erase_if(m_pictures, [](const Pending& picture) { return !picture.target; });
}

int PendingPictures::Flush() {
    int drawCalls = 0;
    for (const Pending& picture : std::exchange(m_pictures, {}))
        if (picture.target)
            drawCalls += GlPipeline::DrawTexture(picture.list, *picture.target);
    return drawCalls;
}
