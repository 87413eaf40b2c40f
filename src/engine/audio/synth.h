#pragma once

#include <cstdint>
#include <vector>

struct SoundRecipe;

inline constexpr int kSampleRate = 44100;

/// Renders one take of a recipe to mono samples within [-1, 1]. Takes differ in their noise and in the tuning of each
/// layer. All recipes come out about equally loud, so a group's volume alone sets its place in the mix. Pure, and safe
/// on any thread.
std::vector<float> Synthesise(const SoundRecipe& recipe, uint32_t take);
