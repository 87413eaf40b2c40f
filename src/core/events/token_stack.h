#pragma once

#include "engine/base/event.h"

#include <string>
#include <vector>

inline namespace QuillLib {

/// How the log names the owner of a token.
std::string TokenName(const Referable& token);

/// A switch that is on while any owner holds a token in it, so that each party takes back only what it added.
class TokenStack : public Referable {
public:
    /// Raised before the first token goes in, and after the last has come out.
    Event<bool> OnChanged;

    void AddToken(const Ref<Referable>& token);
    void RemoveToken(const Ref<Referable>& token);
    bool HasToken() const { return !m_tokens.empty(); }
    bool IsHeldBy(const Ref<Referable>& token) const;

private:
    std::vector<RefId> m_tokens;
};

/// Holds a token for as long as it lives, so a routine that dies at a wait gives back what it took. It does not mind
/// if the token has been taken out, or the stack has gone, in the meantime.
///
///     const ScopedToken standStill(player.PreventMove, this);
class [[nodiscard]] ScopedToken {
public:
    ScopedToken(TokenStack& stack, Ref<Referable> token);
    ScopedToken(const ScopedToken&) = delete;
    ScopedToken& operator=(const ScopedToken&) = delete;
    ~ScopedToken();

private:
    Ref<TokenStack> m_stack;
    Ref<Referable> m_token;
};

} // namespace QuillLib
