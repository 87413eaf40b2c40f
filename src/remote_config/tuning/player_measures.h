#pragma once

// What segmentation and dynamic difficulty both look at.

/// The preference in which the SDK's ad analytics count every rewarded video ever watched.
inline constexpr const char* kLifetimeRewardedVideosKey = "com.daskogames.daskotolva.lifetime_rw_watched";

/// Sets the save's `RVWatched` to the number of videos watched since this was last called, by anyone.
void MeasureRewardedVideos();

/// The level that the player is at, from 1.
int CurrentLevelNumber();
/// Whether an arena or the infinite mode is being played, which is no time to judge the player.
bool IsInAlternateMode();
