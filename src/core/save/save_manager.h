#pragma once

#include "core/save/save_slot_data.h"
#include "core/settings_asset.h"
#include "engine/base/guarded_event.h"
#include "engine/platform/save_store.h"

#include <set>

inline namespace QuillLib {

/// Where and how saves are stored.
class SaveSettings : public SettingsAssetSingleton<SaveSettings> {
public:
    SaveStore::Settings StoreSettings() const { return {m_encryptionType, m_encryptionKey, m_saveLocation}; }

private:
    void Describe(Fields& fields) override;

    SaveStore::Encryption m_encryptionType = SaveStore::Encryption::AES;
    SaveStore::Location m_saveLocation = SaveStore::Location::Preferences;
    std::string m_encryptionKey;
};

/// Keeps the active save slot, and administers the stored ones. A slot that cannot be read gives way to its backup and
/// then to a fresh one, but its bytes are kept in a side file. A write that fails is logged and changes nothing.
class SaveManager : public Referable {
public:
    static constexpr std::string_view SLOT_PREFIX = "SaveSlot_";
    static constexpr std::string_view BACKUP_PREFIX = "Backup_";

    static void RunOnStart() { Instance(); }
    /// The first use loads the active slot.
    static SaveManager& Instance();

    explicit SaveManager(const SaveSettings& settings);

    Event<> OnSaveLoaded;
    /// The last moment to book what is on its way from one part of the save to another.
    GuardedEvent<> OnBeforeSave;

    /// References into a slot stay valid for the whole run, also after another has taken its place.
    const std::shared_ptr<QuillLib::SaveSlotData>& SaveSlotData() const { return m_slot; }
    void SaveGame();
    /// Starts over with a fresh record, and saves it.
    void ResetData();
    /// Keeps the stored slot as it is for the rest of the run.
    void StopSaving() { m_isSaving = false; }
    /// Also refreshes the slot's backup.
    void LoadSaveSlot(std::string saveName);

    /// The slot that the next start would load.
    std::string GetCurrentSlot() const;
    const std::string& GetActiveSlot() const { return m_currentSaveSlotName; }
    std::vector<std::string> GetAllSaveSlots() const;
    /// Stores a fresh slot, in place of any of that name, without loading it.
    void AddSlot(std::string_view name);
    void ChangeSlot(std::string name) { LoadSaveSlot(std::move(name)); }
    void AddAndLoadSlot(std::string name) { ChangeSlot(std::move(name)); }
    /// Throws for the slot that the next start would load.
    void RemoveSlot(std::string_view name);
    void RemoveAllData();
    void SetSlotToLoadOnNextBoot(std::string_view name);

private:
    std::shared_ptr<QuillLib::SaveSlotData> ReadSlot(const std::string& key, std::exception_ptr& error);
    std::optional<std::string> ReadName(std::string_view key) const;
    void Write(const std::string& key, std::string_view json);
    void DeleteSlot(std::string_view name);
    void Activate(std::shared_ptr<QuillLib::SaveSlotData> slot);

    static inline Ref<SaveManager> s_instance;

    SaveStore m_store;
    std::string m_currentSaveSlotName;
    bool m_isSaving = true;
    std::shared_ptr<QuillLib::SaveSlotData> m_slot;
    std::vector<std::shared_ptr<QuillLib::SaveSlotData>> m_retiredSlots;
    std::set<std::string> m_unreadableKeys; ///< Not yet kept aside.
};

} // namespace QuillLib
