#pragma once

#include "screens/end_of_level/coin_offer.h"

inline namespace QuillLib {
class TranslateTMP;
enum class EGameState;
} // namespace QuillLib

/// Offers one fixed multiplier on returning to the lobby, from a defeat too, unless the swinging gauge is in use.
class EndLevelCoinMultiplier : public TimedCoinOffer {
public:
    void ClaimReward();

private:
    void Describe(Fields& fields) override;
    void OnStart() override;
    void OnShow() override;
    void VisibleUpdate() override;

    void OnEnterLobby(EGameState newState, EGameState oldState);
    void OnExitLobby();

    Ref<TranslateTMP> m_getXText;
    bool m_isOwed = false; ///< By this lobby.
};
