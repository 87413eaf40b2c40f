/*
 * These tests write saves and preferences to real files and read them back. Writes end in the
 * background, so a test that looks at the disk itself waits for them first. To make the disk fail
 * or stall, a test puts a special file where the temporary copy is written: a link to /dev/full
 * refuses all data, and a named pipe blocks the writer until someone reads.
 */
#include "engine/base/log.h"
#include "engine/platform/device.h"
#include "engine/platform/files.h"
#include "engine/platform/preferences.h"
#include "engine/platform/save_store.h"
#include "engine/scene/engine.h"

#include <future>
#include <gmock/gmock.h>
#include <sys/stat.h>

namespace fs = std::filesystem;

namespace {

SaveStore Encrypted(std::string key) {
    return SaveStore({.encryption = SaveStore::Encryption::AES, .encryptionKey = std::move(key)});
}

} // namespace

TEST(SaveStore, AnyKeyStaysInsideItsFolderAndIsListedAsWritten) {
    const SaveStore store({});
    // The keys hold path parts, an ending like that of temporary files, and "%41", which must not
    // come back as the "A" it means in percent encoding. They stand in byte order, which is also
    // the order of writing.
    const std::vector<std::string> keys{"", "%41", "..", "../../escape", "/etc/x", "Slot_a b.tmp", "é"};
    for (const std::string& key : keys) {
        store.Write(key, "value of " + key);
        // canonical() fails on a file that does not exist yet.
        Files::AwaitWrites();
        EXPECT_EQ(fs::canonical(store.PathOf(key)).parent_path(), fs::canonical(Files::DataFolder() / "saves"));
    }
    EXPECT_EQ(store.Keys(), keys);
    for (const std::string& key : keys) {
        EXPECT_EQ(store.Read(key), "value of " + key);
        store.Remove(key);
        EXPECT_EQ(store.Read(key), std::nullopt);
    }
}

TEST(SaveStore, EncryptedValuesAreHiddenAndEveryAlterationIsNoticed) {
    const SaveStore store = Encrypted("secret");
    store.Write("slot", R"({"coins":5})");
    EXPECT_EQ(store.Read("slot"), R"({"coins":5})");
    // A wrong key has to raise an error and not return garbage.
    EXPECT_THROW(Encrypted("another").Read("slot"), SaveStoreError);

    const std::string bytes = *Files::Read(store.PathOf("slot"));
    EXPECT_THAT(bytes, testing::Not(testing::HasSubstr("coins")));
    EXPECT_NE(bytes, store.Encode(R"({"coins":5})")) << "a nonce was used twice";
    // One bit is flipped in every byte in turn, and the data is also cut at every length from zero
    // up, so no part of it is left unguarded.
    for (size_t i = 0; i < bytes.size(); ++i) {
        std::string altered = bytes;
        altered[i] ^= 1;
        EXPECT_THROW(store.Decode(altered), SaveStoreError) << i;
        EXPECT_THROW(store.Decode(bytes.substr(0, i)), SaveStoreError) << i;
    }
}

TEST(SaveStore, AFailedWriteLeavesTheOldValue) {
    const SaveStore store({});
    store.Write("slot", "old");
    // The old value must be in place before the link is made, since its own write goes through the
    // same temporary name.
    Files::AwaitWrites();
    fs::create_symlink("/dev/full", store.PathOf("slot").string() + ".tmp");
    store.Write("slot", "new");
    // The new bytes never got past the temporary file, so the old ones still stand. The failure is
    // logged and not thrown.
    EXPECT_EQ(store.Read("slot"), "old");
    EXPECT_EQ(Log::ErrorCount(), 1);
}

TEST(SaveStore, BytesKeptAsideAreNeverReplaced) {
    const SaveStore store({});
    store.Write("slot", "first");
    const auto first = store.KeepAside("slot");
    // The first call took the value out of its slot, so there is nothing left to keep.
    EXPECT_EQ(store.KeepAside("slot"), std::nullopt);
    store.Write("slot", "second");
    // The second value gets a path of its own, as the check of the first one shows.
    EXPECT_EQ(Files::Read(*store.KeepAside("slot")), "second");
    EXPECT_EQ(Files::Read(*first), "first");
    EXPECT_THAT(store.Keys(), testing::IsEmpty());
}

TEST(Preferences, ValuesKeepTheirTypesAcrossARestart) {
    Preferences::SetInt("count", -3);
    Preferences::SetFloat("volume", 2);
    Preferences::SetString("name", "Zoë");
    const std::string id = Device::UniqueId();
    Preferences::Save();
    Preferences::Reload();
    EXPECT_EQ(Preferences::GetInt("count"), -3);
    EXPECT_EQ(Preferences::GetFloat("volume"), 2);
    EXPECT_EQ(Preferences::GetString("name"), "Zoë");
    // The float 2 is a whole number, but it must not turn into an int on the way through the file,
    // so the fallback of 7 is returned.
    EXPECT_EQ(Preferences::GetInt("volume", 7), 7);
    EXPECT_EQ(Device::UniqueId(), id);
}

TEST(Preferences, ASlowDiskHoldsUpNothing) {
    // Whoever opens a pipe to write waits for a reader.
    const fs::path disk = Files::DataFolder() / "preferences.json.tmp";
    // The pipe stands in for the temporary file, so the writer hangs as it opens it.
    ASSERT_EQ(mkfifo(disk.c_str(), 0600), 0);
    Preferences::SetInt("count", 3);
    Preferences::Save();
    // This change comes while the first write is stuck. Neither it nor the second Save may wait.
    Preferences::SetInt("count", 4);
    Preferences::Save();
    // Reading sets the writer free. It delivers 3, the value at the time of the first Save and not
    // the newer one.
    EXPECT_THAT(Files::Read(disk).value(), testing::HasSubstr("\"count\": 3"));
    Preferences::Flush();
    Preferences::Reload();
    EXPECT_EQ(Preferences::GetInt("count"), 4);
}

TEST(Preferences, WhatADiskRefusedIsWrittenOnceItHasRoom) {
    const fs::path disk = Files::DataFolder() / "preferences.json.tmp";
    fs::create_symlink("/dev/full", disk);
    Preferences::SetInt("count", 3);
    Preferences::Flush();
    EXPECT_EQ(Files::Read(Files::DataFolder() / "preferences.json"), std::nullopt);
    // This removes the link and not the device behind it.
    fs::remove(disk);
    // Nothing was set since the failed write, so the values must still count as unsaved for this
    // to write them.
    Preferences::Flush();
    Preferences::Reload();
    EXPECT_EQ(Preferences::GetInt("count"), 3);
}

TEST(Preferences, AWindowThatIsMinimisedHasWrittenWhatChangedDuringAWrite) {
    Engine engine({});
    const fs::path disk = Files::DataFolder() / "preferences.json.tmp";
    ASSERT_EQ(mkfifo(disk.c_str(), 0600), 0);
    Preferences::SetInt("count", 3);
    Preferences::Save();
    Preferences::SetInt("count", 4);
    // The pipe is read on another thread, because NotifyPause waits for the stuck write and would
    // otherwise block the only reader.
    std::future slowDisk = std::async(std::launch::async, [&disk] { return Files::Read(disk); });
    engine.NotifyPause(true);
    EXPECT_THAT(slowDisk.get().value(), testing::HasSubstr("\"count\": 3"));
    const fs::path file = Files::DataFolder() / "preferences.json";
    // If a pipe stood here, the read below would wait for a writer that never comes.
    ASSERT_TRUE(fs::is_regular_file(file));
    // The 4 was never saved by the test, so the pause itself has to start a second write after the
    // first.
    EXPECT_THAT(Files::Read(file).value(), testing::HasSubstr("\"count\": 4"));
}

TEST(Preferences, ADamagedFileCountsAsEmpty) {
    // Text cut short, a list in place of an object, and 100,000 nested lists, which could exhaust
    // the stack of a parser that recurses.
    const std::string deep = "{\"count\":" + std::string(100'000, '[') + std::string(100'000, ']') + "}";
    for (const std::string& text : {std::string("{\"count\":"), std::string("[1]"), deep}) {
        Files::Write(Files::DataFolder() / "preferences.json", text);
        Preferences::Reload();
        EXPECT_EQ(Preferences::GetInt("count", 7), 7);
    }
}

TEST(Device, OpensOnlyWebAndMailAddresses) {
    EXPECT_TRUE(Device::OpenAddress("https://example.com/privacy"));
    EXPECT_FALSE(Device::OpenAddress("file:///bin/sh"));
    // The refused address leaves no trace, so the last one opened is still the first.
    EXPECT_EQ(Device::LastOpenedAddress(), "https://example.com/privacy");
}
