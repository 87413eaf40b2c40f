#pragma once

#include "engine/base/ref.h"
#include "engine/math/math.h"

class AnimatorController;
class Material;
class Model;
class Reader;
class RenderTexture;
template <class T>
struct Codec;

/// A model as it sits for a still picture.
struct ModelStill {
    /// The first moment of a clip. In data: "people/showcase:Pirate".
    struct Pose {
        Ref<AnimatorController> animations;
        int clip = 0;

        bool operator==(const Pose&) const = default;
    };

    Ref<Model> model;
    Ref<Material> material; ///< "lit" when empty.
    Pose pose;              ///< At rest when empty.
    /// About its own Y first, then about the picture's X and Z. The default faces the viewer, aside and from above.
    Vec3 turn{-12, 155, 0};

    /// A new picture in studio light on a clear ground, cropped to the model, with `pixels` along its longer side.
    Ref<RenderTexture> TakePicture(int pixels) const;
    bool operator==(const ModelStill&) const = default;
};

template <>
struct Codec<ModelStill::Pose> {
    static void Read(ModelStill::Pose& pose, const Reader& reader);
};
