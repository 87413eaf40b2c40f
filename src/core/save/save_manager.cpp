/*
 * Keeps the player's progress as JSON in a key-value store, with a slot key and a backup key for
 * each save name. Construction works out which name to use and loads it: the slot first, then its
 * backup, then fresh data. A load refreshes the backup, while SaveGame writes only the slot, so
 * the backup stays as it was at the last load. Writes log their failures instead of throwing.
 */
#include "core/save/save_manager.h"

#include "engine/assets/serial.h"
#include "engine/base/log.h"

REGISTER_SETTINGS(SaveSettings, "save");

namespace {

constexpr const char* kCurrentSlotKey = "CurrentSlot";
// Outranks CurrentSlot until a load removes it.
constexpr const char* kNextSlotKey = "NextSlotToLoad";
constexpr const char* kDefaultSlot = "default";

std::string SlotKey(std::string_view name) {
    return std::string(SaveManager::SLOT_PREFIX).append(name);
}

std::string BackupKey(std::string_view name) {
    return std::string(SaveManager::BACKUP_PREFIX).append(name);
}

} // namespace

void SaveSettings::Describe(Fields& fields) {
    fields.Optional("m_encryptionType", m_encryptionType);
    fields.Optional("m_saveLocation", m_saveLocation);
    fields.Optional("m_encryptionKey", m_encryptionKey);
}

SaveManager& SaveManager::Instance() {
    if (!s_instance)
        s_instance = CreateForRun<SaveManager>(*QuillLibCoreShortcuts::Get<SaveSettings>());
    return *s_instance;
}

SaveManager::SaveManager(const SaveSettings& settings) : m_store(settings.StoreSettings()) {
    LoadSaveSlot(GetCurrentSlot());
}

void SaveManager::SaveGame() {
    if (!m_isSaving)
        return;
    // Comes before ToJson, so that what it changes in the slot is part of this save.
    OnBeforeSave();
    Write(SlotKey(m_currentSaveSlotName), m_slot->ToJson());
}

// While saving is off, this replaces only the data in memory.
void SaveManager::ResetData() {
    Activate(SaveSlotData::CreateFresh());
    SaveGame();
}

void SaveManager::LoadSaveSlot(std::string saveName) {
    m_currentSaveSlotName = std::move(saveName);
    const bool wasChosen = m_store.Has(kNextSlotKey);
    Write(kCurrentSlotKey, Serial::ToJson(m_currentSaveSlotName));
    // In this order, so that a crash between the two still leads the next start to this slot.
    if (wasChosen)
        Log::Guard(kNextSlotKey, [this] { m_store.Remove(kNextSlotKey); });

    const std::string slotKey = SlotKey(m_currentSaveSlotName);
    const std::string backupKey = BackupKey(m_currentSaveSlotName);
    std::exception_ptr slotError;
    std::exception_ptr backupError;
    auto slot = ReadSlot(slotKey, slotError);
    // A missing slot leads here as well as an unreadable one. On a first start both reads give
    // null without an error, and nothing is logged.
    if (!slot)
        slot = ReadSlot(backupKey, backupError);
    if (backupError)
        Log::Exception(backupKey, backupError);
    if (slotError)
        Log::Exception(slotKey, slotError);

    Activate(slot ? std::move(slot) : SaveSlotData::CreateFresh());
    // Writes what was just activated, so the backup holds data that could be read, or fresh data.
    Write(backupKey, m_slot->ToJson());
    OnSaveLoaded();
}

std::string SaveManager::GetCurrentSlot() const {
    if (auto next = ReadName(kNextSlotKey))
        return *next;
    return ReadName(kCurrentSlotKey).value_or(kDefaultSlot);
}

std::vector<std::string> SaveManager::GetAllSaveSlots() const {
    std::vector<std::string> names;
    try {
        for (const std::string& key : m_store.Keys()) {
            if (key.starts_with(SLOT_PREFIX))
                names.push_back(key.substr(SLOT_PREFIX.size()));
        }
    } catch (const std::exception&) {
        // The list only fills a debug page, which is better short than missing.
    }
    return names;
}

// Replaces a slot of the same name, and does not switch to the new one.
void SaveManager::AddSlot(std::string_view name) {
    Write(SlotKey(name), SaveSlotData::CreateFresh()->ToJson());
}

void SaveManager::RemoveSlot(std::string_view name) {
    if (name == GetCurrentSlot())
        throw std::invalid_argument("Can't remove active slot");
    DeleteSlot(name);
}

void SaveManager::RemoveAllData() {
    // Going by keys also catches a backup without a slot, which the load would otherwise bring back.
    for (const std::string& key : m_store.Keys()) {
        if (key.starts_with(SLOT_PREFIX) || key.starts_with(BACKUP_PREFIX))
            m_store.Remove(key);
    }
    // With its slot and backup gone, the default name loads as fresh data. The load also drops a
    // pending choice of slot.
    LoadSaveSlot(kDefaultSlot);
}

void SaveManager::SetSlotToLoadOnNextBoot(std::string_view name) {
    Write(kNextSlotKey, Serial::ToJson(std::string(name)));
}

// Null without an error means that nothing is stored. With an error, the key is also remembered,
// so that Write keeps the old content before replacing it.
std::shared_ptr<SaveSlotData> SaveManager::ReadSlot(const std::string& key, std::exception_ptr& error) {
    try {
        const std::optional<std::string> json = m_store.Read(key);
        return json ? SaveSlotData::FromJson(*json) : nullptr;
    } catch (const std::exception&) {
        error = std::current_exception();
        m_unreadableKeys.insert(key);
        return nullptr;
    }
}

std::optional<std::string> SaveManager::ReadName(std::string_view key) const {
    std::optional<std::string> name;
    const bool readable = Log::Guard(key, [&] {
        if (const std::optional<std::string> json = m_store.Read(key))
            Serial::FromJson(*json, name, key);
    });
    // A name that fails to parse counts as absent, and GetCurrentSlot moves on to its next choice.
    return readable ? name : std::nullopt;
}

void SaveManager::Write(const std::string& key, std::string_view json) {
    Log::Guard("Saving " + key, [&] {
        if (m_unreadableKeys.contains(key)) {
            // If this throws, the key stays marked and the write is skipped, so the unreadable
            // content is not overwritten and the next save tries again.
            m_store.KeepAside(key);
            m_unreadableKeys.erase(key);
        }
        m_store.Write(key, json);
    });
}

void SaveManager::DeleteSlot(std::string_view name) {
    // The backup goes first: a stop between the two leaves a whole slot, not a backup that a later
    // load would revive.
    m_store.Remove(BackupKey(name));
    m_store.Remove(SlotKey(name));
}

void SaveManager::Activate(std::shared_ptr<QuillLib::SaveSlotData> slot) {
    // Keeps the replaced slot alive, so references into its data stay valid after a reset or a
    // load.
    if (m_slot)
        m_retiredSlots.push_back(std::move(m_slot));
    m_slot = std::move(slot);
}
