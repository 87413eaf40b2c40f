#pragma once

#include <cstdint>
#include <vector>

/// The pair adjustments of an OpenType positioning table, which FreeType hands over but does not read.
class KerningTable {
public:
    KerningTable() = default;
    explicit KerningTable(std::vector<uint8_t> positioningTable);

    /// What to add to the advance of glyph `left` before glyph `right`, in font units.
    int Between(unsigned left, unsigned right) const;

private:
    /// A big-endian word; 0 past the end, so a damaged table merely kerns nothing.
    unsigned Word(size_t at) const;
    int CoverageIndex(size_t coverage, unsigned glyph) const;
    unsigned ClassOf(size_t classes, unsigned glyph) const;

    std::vector<uint8_t> m_bytes;
    std::vector<size_t> m_pairTables;
};
