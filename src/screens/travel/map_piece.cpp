#include "screens/travel/map_piece.h"

#include "core/levels/q_level_manager.h"
#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "engine/canvas/image.h"
#include "world/worlds/world_definition.h"

REGISTER_COMPONENT(MapPiece);

void MapPiece::Describe(Fields& fields) {
    fields.Required("m_node", m_node);
    fields.Required("m_nodePendingSprite", m_nodePendingSprite);
    fields.Required("m_nodeInProgressSprite", m_nodeInProgressSprite);
    fields.Required("m_nodeCompleteSprite", m_nodeCompleteSprite);
    fields.Required("m_mapShadow", m_mapShadow);
    fields.Required("m_mapOutline", m_mapOutline);
    fields.Required("m_lockIcon", m_lockIcon);
    fields.Required("m_flagIcon", m_flagIcon);
    fields.Optional("m_worldIndex", m_worldIndex);
}

void MapPiece::OnEnable() {
    const WorldDefinitionDictionary& worlds = Shortcuts::Get<WorldList>()->WorldDefinitions;
    // A map may show a world that the list does not have yet.
    if (m_worldIndex < 0 || m_worldIndex >= std::ssize(worlds))
        return OnPending();
    const int firstLevel = std::next(worlds.begin(), m_worldIndex)->first;
    const int level = Shortcuts::LevelManager().CurrentLevelIndex();
    if (level < firstLevel)
        OnPending();
    else if (level == firstLevel)
        OnInProgress();
    else
        OnCompleted();
}

void MapPiece::Show(State state, const Sprite& sprite) {
    m_node->SetSprite(sprite);
    m_mapShadow->SetActive(state != State::Completed);
    m_mapOutline->SetActive(state == State::InProgress);
    m_lockIcon->SetActive(state == State::Pending);
    m_flagIcon->SetActive(state == State::Completed);
}
