#pragma once

#include "engine/canvas/sprite.h"
#include "engine/scene/component.h"

class Image;

/// One world on a map of the worlds. Whenever it is enabled, it shows whether that world is still ahead, being entered
/// or behind the player.
class MapPiece : public Component {
public:
    void OnPending() { Show(State::Pending, m_nodePendingSprite); }
    void OnInProgress() { Show(State::InProgress, m_nodeInProgressSprite); }
    void OnCompleted() { Show(State::Completed, m_nodeCompleteSprite); }

private:
    enum class State { Pending, InProgress, Completed };

    void Describe(Fields& fields) override;
    void OnEnable() override;
    void Show(State state, const Sprite& sprite);

    Ref<Image> m_node;
    Sprite m_nodePendingSprite;
    Sprite m_nodeInProgressSprite;
    Sprite m_nodeCompleteSprite;
    Ref<Object> m_mapShadow;
    Ref<Object> m_mapOutline;
    Ref<Object> m_lockIcon;
    Ref<Object> m_flagIcon;
    int m_worldIndex = 1; ///< Its world's place in the `WorldList`.
};
