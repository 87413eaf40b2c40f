/*
 * Maps each string key to a file of its own and passes its text through optional encryption on the
 * way. Writes are queued with the file layer, so the methods that look into the folder or delete
 * from it first wait for the queue. Encode and Decode are mirror images: both rely on the same
 * header and tag sizes, and on a store with the same encryption setting and password at either
 * end.
 */
#include "engine/platform/save_store.h"

#include "engine/platform/files.h"

#include <algorithm>
#include <array>
#include <climits>
#include <fmt/format.h>
#include <memory>
#include <openssl/evp.h>
#include <openssl/rand.h>
#include <openssl/sha.h>

namespace fs = std::filesystem;

namespace {

// An encrypted file is the magic, a random nonce, the AES-256-GCM cipher text and its tag.
constexpr std::string_view kMagic = "HFS1";
// StartCipher sets no nonce length, so this must stay the 12 bytes that OpenSSL assumes for GCM.
constexpr size_t kNonceSize = 12;
constexpr size_t kTagSize = 16;
// 4 + 12 = 16 bytes, so the shortest encrypted file, that of an empty text, has 32.
constexpr size_t kHeaderSize = kMagic.size() + kNonceSize;
constexpr std::string_view kExtension = ".sav";

using Cipher = std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)>;

unsigned char* Bytes(char* text) {
    return reinterpret_cast<unsigned char*>(text);
}

const unsigned char* Bytes(std::string_view text) {
    return reinterpret_cast<const unsigned char*>(text.data());
}

// OpenSSL reports success as 1 and failure as 0 or less, so whatever is not 1 counts as failed.
void Check(int result) {
    if (result != 1)
        throw SaveStoreError("The cipher failed");
}

// Hashing gives the 32 bytes that AES-256 needs from a password of whatever length.
Cipher StartCipher(std::string_view password, const char* nonce, bool encrypt) {
    // The password ships with the game, so stretching it would slow every save and stop nobody.
    std::array<unsigned char, SHA256_DIGEST_LENGTH> key{};
    SHA256(Bytes(password), password.size(), key.data());
    Cipher cipher(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
    // A context that could not be allocated makes this 0, so Check throws before it is used.
    Check(cipher &&
          EVP_CipherInit_ex(cipher.get(), EVP_aes_256_gcm(), nullptr, key.data(), Bytes({nonce, kNonceSize}), encrypt));
    return cipher;
}

/// False when decrypting and the tag does not match.
bool RunCipher(const Cipher& cipher, std::string_view input, char* output) {
    int length = 0;
    // OpenSSL takes the length as an int, so longer input is refused, not cut. GCM writes as many
    // bytes as it reads, so the output needs no room for padding.
    Check(input.size() <= INT_MAX &&
          EVP_CipherUpdate(cipher.get(), Bytes(output), &length, Bytes(input), int(input.size())));
    // When decrypting, the tag is compared only here, after the output has been filled. On false
    // the caller must throw that output away.
    return EVP_CipherFinal_ex(cipher.get(), Bytes(output) + length, &length) == 1;
}

} // namespace

SaveStore::SaveStore(Settings settings) : m_settings(std::move(settings)) {}

fs::path SaveStore::Folder() const {
    return Files::DataFolder() / Files::kSaveFolders.at(size_t(m_settings.location));
}

fs::path SaveStore::PathOf(std::string_view key) const {
    return Folder() / Files::EscapeKey(key).append(kExtension);
}

bool SaveStore::Has(std::string_view key) const {
    Files::AwaitWrites();
    std::error_code ignored;
    // With an error code, a path that cannot be examined counts as absent instead of throwing.
    return fs::exists(PathOf(key), ignored);
}

std::optional<std::string> SaveStore::Read(std::string_view key) const {
    const auto bytes = Files::Read(PathOf(key));
    if (!bytes)
        return std::nullopt;
    try {
        return Decode(*bytes);
    } catch (const SaveStoreError& error) {
        throw SaveStoreError(fmt::format("Cannot read {}: {}", PathOf(key).string(), error.what()));
    }
}

void SaveStore::Write(std::string_view key, std::string_view json) const {
    Files::WriteSoon(PathOf(key), Encode(json));
}

void SaveStore::Remove(std::string_view key) const {
    // A write still in the queue would otherwise bring the file back after its removal.
    Files::AwaitWrites();
    Files::Remove(PathOf(key));
}

std::vector<std::string> SaveStore::Keys() const {
    Files::AwaitWrites();
    std::vector<std::string> keys;
    std::error_code noFolderYet;
    // A folder that cannot be opened yields no entries. The test of the extension also leaves out
    // the files that KeepAside made.
    for (const auto& entry : fs::directory_iterator(Folder(), noFolderYet))
        if (entry.path().extension() == kExtension)
            if (auto key = Files::UnescapeKey(entry.path().stem().string()))
                keys.push_back(std::move(*key));
    std::ranges::sort(keys);
    return keys;
}

std::optional<fs::path> SaveStore::KeepAside(std::string_view key) const {
    if (!Has(key))
        return std::nullopt;
    std::error_code error;
    fs::path side;
    // The first pass always runs, as there is no name to test yet. If ".unreadable-1" is taken,
    // the second tries ".unreadable-2".
    for (int copy = 1; copy == 1 || fs::exists(side, error); ++copy)
        side = PathOf(key).replace_extension(fmt::format(".unreadable-{}", copy));
    Files::Rename(PathOf(key), side);
    return side;
}

std::string SaveStore::Encode(std::string_view json) const {
    if (m_settings.encryption == Encryption::None)
        return std::string(json);
    std::string bytes(kMagic);
    // 100 bytes of text make 16 + 100 + 16 = 132. The full size is set before pointers into the
    // string are taken, because growing it later could move it.
    bytes.resize(kHeaderSize + json.size() + kTagSize);
    char* nonce = &bytes[kMagic.size()];
    // GCM loses its protection when a nonce repeats under the same key, so each encoding draws a
    // new one.
    Check(RAND_bytes(Bytes(nonce), kNonceSize));
    const Cipher cipher = StartCipher(m_settings.encryptionKey, nonce, true);
    Check(RunCipher(cipher, json, &bytes[kHeaderSize]));
    // The tag exists only once RunCipher has finished.
    Check(EVP_CIPHER_CTX_ctrl(cipher.get(), EVP_CTRL_GCM_GET_TAG, kTagSize, &bytes[kHeaderSize + json.size()]));
    return bytes;
}

std::string SaveStore::Decode(std::string_view bytes) const {
    if (m_settings.encryption == Encryption::None)
        return std::string(bytes);
    // The length test also keeps the subtraction below from wrapping round.
    if (bytes.size() < kHeaderSize + kTagSize || !bytes.starts_with(kMagic))
        throw SaveStoreError("it is not an encrypted save");
    std::string json(bytes.size() - kHeaderSize - kTagSize, '\0');
    std::string tag(bytes.substr(bytes.size() - kTagSize));
    const Cipher cipher = StartCipher(m_settings.encryptionKey, &bytes[kMagic.size()], false);
    // The expected tag has to be set before RunCipher finishes, which is when it is compared.
    Check(EVP_CIPHER_CTX_ctrl(cipher.get(), EVP_CTRL_GCM_SET_TAG, kTagSize, tag.data()));
    if (!RunCipher(cipher, bytes.substr(kHeaderSize, json.size()), json.data()))
        throw SaveStoreError("it is damaged, or was written with another key");
    return json;
}
