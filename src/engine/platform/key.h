#pragma once

#include <optional>
#include <string_view>

// clang-format off
#define HOLDFAST_KEYS(KEY) \
    KEY(None) \
    KEY(A) KEY(B) KEY(C) KEY(D) KEY(E) KEY(F) KEY(G) KEY(H) KEY(I) KEY(J) KEY(K) KEY(L) KEY(M) \
    KEY(N) KEY(O) KEY(P) KEY(Q) KEY(R) KEY(S) KEY(T) KEY(U) KEY(V) KEY(W) KEY(X) KEY(Y) KEY(Z) \
    KEY(Digit0) KEY(Digit1) KEY(Digit2) KEY(Digit3) KEY(Digit4) \
    KEY(Digit5) KEY(Digit6) KEY(Digit7) KEY(Digit8) KEY(Digit9) \
    KEY(F1) KEY(F2) KEY(F3) KEY(F4) KEY(F5) KEY(F6) KEY(F7) KEY(F8) KEY(F9) KEY(F10) KEY(F11) KEY(F12) \
    KEY(Space) KEY(Enter) KEY(Escape) KEY(Tab) KEY(Backspace) KEY(Delete) KEY(Insert) KEY(Backquote) \
    KEY(Left) KEY(Right) KEY(Up) KEY(Down) KEY(Home) KEY(End) KEY(PageUp) KEY(PageDown) \
    KEY(Shift) KEY(Control) KEY(Alt)

/// A key of the keyboard. The left and right modifiers count as one.
enum class Key {
#define HOLDFAST_KEY(name) name,
    HOLDFAST_KEYS(HOLDFAST_KEY)
#undef HOLDFAST_KEY
    Count
};
// clang-format on

/// The key of that name, in any letter case.
std::optional<Key> ParseKey(std::string_view name);
