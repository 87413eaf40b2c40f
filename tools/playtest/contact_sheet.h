#pragma once

#include "engine/render/rendering.h"

#include <string>
#include <vector>

class AnimatorController;

/// Labelled pictures of models in a grid, each taken on a stage of its own that the game's cameras never see.
class ContactSheet {
public:
    struct View {
        float turn = 25;  ///< Degrees; at 0 the model's +Z side faces the camera.
        float pitch = 22; ///< The game looks down 55 degrees.
        int cellPixels = 256;
    };
    struct Subject {
        std::string label;
        Ref<Model> model;
        Ref<Material> material;
        Ref<Model> held; ///< In the right hand.
        Ref<AnimatorController> clips;
        int clip = -1;
        float seconds = 0;
    };

    explicit ContactSheet(View view) : m_view(view) {}

    void Add(const Subject& subject);
    Picture Compose(int columns) const;
    int Count() const { return static_cast<int>(m_cells.size()); }

private:
    View m_view;
    std::vector<Picture> m_cells;
};
