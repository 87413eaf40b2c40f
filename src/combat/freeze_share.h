#pragma once

/// How frozen a character is, from 0 to 1, at which it stands still. Any number is taken to the nearer end, since
/// remote tuning may say 50 for a half, and more than 1 would turn a speed round.
class FreezeShare {
public:
    constexpr FreezeShare(float share = 0) : m_share(share > 0 ? std::min(share, 1.0f) : 0) {}
    constexpr operator float() const { return m_share; }

private:
    float m_share;
};
