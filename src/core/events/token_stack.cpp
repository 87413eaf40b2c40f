/*
 * Keeps a list of token identities that acts as a switch, and raises an event when the list stops
 * or starts being empty. A scoped holder adds its token on construction and takes it out on
 * destruction.
 */
#include "core/events/token_stack.h"

#include "engine/base/log.h"
#include "engine/base/strings.h"
#include "engine/scene/component.h"

std::string QuillLib::TokenName(const Referable& token) {
    if (const auto* component = dynamic_cast<const Component*>(&token))
        return component->Owner().Name();
    if (const auto* object = dynamic_cast<const Object*>(&token))
        return object->Name();
    return Strings::TypeName(typeid(token));
}

void TokenStack::AddToken(const Ref<Referable>& token) {
    if (IsHeldBy(token))
        return Log::Error("Stack: Trying to add the same token multiple time{}", TokenName(*token));
    // Listeners run while the list is still empty, so `HasToken` answers false inside this call.
    if (m_tokens.empty())
        OnChanged(true);
    m_tokens.push_back(token.Identity());
}

void TokenStack::RemoveToken(const Ref<Referable>& token) {
    if (std::erase(m_tokens, token.Identity()) == 0)
        return Log::Error("Stack: Trying to remove a token which is not stored {}", TokenName(*token));
    if (m_tokens.empty())
        OnChanged(false);
}

bool TokenStack::IsHeldBy(const Ref<Referable>& token) const {
    return std::ranges::find(m_tokens, token.Identity()) != m_tokens.end();
}

ScopedToken::ScopedToken(TokenStack& stack, Ref<Referable> token) : m_stack(stack), m_token(token) {
    stack.AddToken(m_token);
}

ScopedToken::~ScopedToken() {
    try {
        // A token that was taken out early is passed over without an error in the log. Destructors
        // are noexcept by default, so an exception that got out of here would end the program.
        if (m_stack && m_stack->IsHeldBy(m_token))
            m_stack->RemoveToken(m_token);
    } catch (...) {
        Log::Exception("Giving back a token");
    }
}
