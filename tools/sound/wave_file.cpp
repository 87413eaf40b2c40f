/*
 * Streams samples to disk behind a 44-byte header that is written twice: first with a data size of
 * zero to hold its place, then again on destruction, when Add has counted the bytes.
 */
#include "wave_file.h"

#include "engine/audio/synth.h"

#include <stdexcept>

WaveFile::WaveFile(const std::filesystem::path& path) {
    if (path.has_parent_path())
        std::filesystem::create_directories(path.parent_path());
    m_file.open(path, std::ios::binary);
    if (!m_file)
        throw std::runtime_error("cannot write " + path.string());
    WriteHeader();
}

WaveFile::~WaveFile() {
    // Both headers have the same length, so the second covers the first exactly and leaves the
    // samples alone.
    m_file.seekp(0);
    WriteHeader();
}

void WaveFile::Add(std::span<const float> samples) {
    m_file.write(reinterpret_cast<const char*>(samples.data()), static_cast<std::streamsize>(samples.size_bytes()));
    m_bytes += static_cast<std::uint32_t>(samples.size_bytes());
}

void WaveFile::WriteHeader() {
    constexpr std::uint32_t kChannels = 2, kFloatFormat = 3, kSampleBytes = sizeof(float);
    const auto number = [this](std::uint32_t value, int bytes) {
        // Lowest byte first, as RIFF wants: 16 in four bytes becomes 16, 0, 0, 0.
        for (int i = 0; i < bytes; ++i)
            m_file.put(static_cast<char>(value >> (8 * i)));
    };
    m_file << "RIFF";
    // The 36 header bytes that follow this field, plus the samples.
    number(36 + m_bytes, 4);
    m_file << "WAVEfmt ";
    number(16, 4);
    number(kFloatFormat, 2);
    number(kChannels, 2);
    number(kSampleRate, 4);
    number(kSampleRate * kChannels * kSampleBytes, 4);
    number(kChannels * kSampleBytes, 2);
    number(8 * kSampleBytes, 2);
    m_file << "data";
    number(m_bytes, 4);
}
