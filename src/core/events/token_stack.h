#pragma once

#include "engine/base/event.h"

#include <string>
#include <vector>

inline namespace QuillLib {

/// How the log names the owner of a token.
std::string TokenName(const Referable& token);

/// A switch that is on while any owner holds a token in it, so that each party takes back only what it added.
class TokenStack {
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

} // namespace QuillLib
