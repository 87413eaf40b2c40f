#pragma once

class Driver;

/// A highlight wants a tap, on what it shows or anywhere. False when there is none.
bool TapHighlight(Driver& driver);

/// Does, by touch, the next thing that the tutorial shows, other than starting a level. False when it shows nothing.
bool FollowTutorial(Driver& driver);

/// The game replays its intro until the first level is won. A save that `set tutorial done` has marked skips it.
void CutIntroAfterTutorial();
