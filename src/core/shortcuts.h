#pragma once

#include "core/fwd.h"
#include "core/singleton.h"

// Nothing is handed its managers: they are looked up here, at every use. `Get` gives an empty `Ref` for what is not
// registered, and a named accessor throws.

inline namespace QuillLib {

/// The framework's way into the registry.
struct QuillLibCoreShortcuts {
    template <class T>
    static Ref<T> Get() {
        return Singleton<T>::Instance();
    }
    template <class T>
    static bool IsSingletonSet() {
        return Singleton<T>::Exists();
    }
    template <class T>
    static void InitSingleton(T* instance, bool resetExisting = false) {
        if (resetExisting)
            Singleton<T>::Reset();
        Singleton<T>::Initialise(instance);
    }

    /// The framework's record in the active save slot.
    static QuillLibSaveData& QuillLibData();
};

/// The main object of each framework module.
struct QuillLibShortcuts {
    static GameParameterList& GameParameters() { return *Singleton<GameParameterList>::Instance(); }
    static ::GameStateManager& GameStateManager() { return *Singleton<::GameStateManager>::Instance(); }
    static QLevelManager& LevelManager() { return *Singleton<QLevelManager>::Instance(); }
    /// Coins.
    static Ref<GCurrency> MainCurrency();
    static GInventory& Inventory();
};

} // namespace QuillLib

/// The game's way into the same registry.
struct Shortcuts : QuillLibCoreShortcuts, QuillLibShortcuts {
    /// The game's record in the active save slot.
    static GameSaveData& SaveData();
    /// Gems.
    static Ref<GCurrency> HardCurrency();
    static Ref<GCurrency> WeaponTokenCurrency();
    /// The framework's skin items that the player wears.
    static SkinInventory& PlayerSkins();
};
