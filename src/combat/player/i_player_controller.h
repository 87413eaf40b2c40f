#pragma once

/// Whoever owns a character that a `PlayerMovement` moves: the player, or a bot.
class IPlayerController {
public:
    virtual ~IPlayerController() = default;

    virtual bool HasPreventMove() const = 0;
    /// The character had been pushed into the air, and was put back on the floor.
    virtual void OnSnapToGround() = 0;
    /// Nothing freezes a driver.
    virtual bool IsInVehicle() const = 0;
};
