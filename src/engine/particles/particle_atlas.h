#pragma once

#include "engine/particles/particle_effect.h"

#include <map>

class Texture;

/// The one texture of all flat particles, so that they can share a draw. A cell is filled when it is first asked for.
///
/// An icon's cell is premultiplied colour. A look's cell holds, in its four channels: the distance to its edge (a half
/// on the edge, 1 at its deepest), which keeps it sharp at any size and lets it erode; its shading; its soft halo; and
/// how white it burns.
class ParticleAtlas {
public:
    ParticleAtlas();

    const Ref<Texture>& GetTexture() const { return m_texture; }
    /// The texture coordinates of the emitter's icon or look.
    Rect CellOf(const ParticleEmitter& emitter);

private:
    Ref<Texture> m_texture;
    std::map<char32_t, Rect> m_cells; ///< By icon, or by look: no icon has so low a code.
};
