#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "remote_config/polytrial/observable.h"
#include "remote_config/sdk_configuration/foundation/json_token.h"

/// The catalogue of the game's remote variables, from `resources/remote_variables.json`. Its defaults hold only for a
/// caller of these accessors; the game itself reads remote values through GameParameterABApplier.
class DVR {
public:
    template <class T>
    using Variable = std::shared_ptr<DaskoGames::Vireo::Observable<T>>;

    /// Every key with its default. A boolean default makes a bool variable; any other, a text variable.
    static const Dasko::Sdk::JsonMap& Catalogue();

    /// The store's variable, made with its default if the store lacks it. Throws for a key not catalogued as that kind.
    static Variable<std::string> Text(std::string_view key);
    static Variable<bool> Bool(std::string_view key);
};
