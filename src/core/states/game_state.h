/*
 * Names the game's states and counts them for arrays indexed by state.
 */
#pragma once

inline namespace QuillLib {

enum class EGameState { LOADING, LOBBY, INGAME, VICTORY, GAMEOVER };

// GAMEOVER has to stay last: 4 + 1 gives 5.
inline constexpr int kGameStateCount = static_cast<int>(EGameState::GAMEOVER) + 1;

} // namespace QuillLib
