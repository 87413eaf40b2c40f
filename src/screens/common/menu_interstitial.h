#pragma once

/// Asks for the interstitial of a menu that opens or closes: never in a fight, nor before `FirstISMinimumLevel`.
void RequestMenuInterstitial();
