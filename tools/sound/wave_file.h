#pragma once

#include <filesystem>
#include <fstream>
#include <span>

/// Writes stereo samples to a wave file, as floating-point numbers, so that it shows what a device would cut off.
class WaveFile {
public:
    /// Creates its folder too. Throws when the file cannot be written.
    explicit WaveFile(const std::filesystem::path& path);
    ~WaveFile();
    WaveFile(const WaveFile&) = delete;
    WaveFile& operator=(const WaveFile&) = delete;

    void Add(std::span<const float> samples);

private:
    void WriteHeader();

    std::ofstream m_file;
    std::uint32_t m_bytes = 0;
};
