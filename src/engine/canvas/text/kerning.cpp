/*
 * Finds the pair adjustments in the raw bytes of an OpenType positioning table. The constructor
 * walks the lookup list once and keeps the byte offset of each pair table, so that Between
 * searches only those. Every read goes through Word, which checks the range, so the offsets need
 * no checks of their own.
 */
#include "engine/canvas/text/kerning.h"

#include <bit>

namespace {
constexpr unsigned kPairLookup = 2, kExtensionLookup = 9;
constexpr unsigned kHasAdvance = 4;
} // namespace

KerningTable::KerningTable(std::vector<uint8_t> positioningTable) : m_bytes(std::move(positioningTable)) {
    const size_t lookups = Word(8);
    for (size_t i = 0; i < Word(lookups); ++i) {
        const size_t lookup = lookups + Word(lookups + 2 + 2 * i);
        for (size_t j = 0; j < Word(lookup + 4); ++j) {
            const size_t table = lookup + Word(lookup + 6 + 2 * j);
            // An extension table only points to the real one: its type is at byte 2 and a 32-bit
            // offset from the extension itself at byte 4.
            if (Word(lookup) == kPairLookup)
                m_pairTables.push_back(table);
            else if (Word(lookup) == kExtensionLookup && Word(table + 2) == kPairLookup)
                m_pairTables.push_back(table + (Word(table + 4) << 16 | Word(table + 6)));
        }
    }
}

int KerningTable::Between(unsigned left, unsigned right) const {
    for (const size_t table : m_pairTables) {
        const int covered = CoverageIndex(table + Word(table + 2), left);
        const unsigned leftFormat = Word(table + 4);
        if (covered < 0 || !(leftFormat & kHasAdvance))
            continue;
        // A value record has one word for each bit set in its format. Left format 5 and right
        // format 0 give 4 bytes, with the advance at byte 2, after the one lower field.
        const size_t valueSize = 2 * size_t(std::popcount(leftFormat) + std::popcount(Word(table + 6)));
        const size_t advanceAt = 2 * size_t(std::popcount(leftFormat & (kHasAdvance - 1)));
        const bool byClass = Word(table) == 2;
        if (byClass) {
            const size_t row = ClassOf(table + Word(table + 8), left);
            const size_t column = ClassOf(table + Word(table + 10), right);
            // A class table answers even with 0, and later tables are then not asked. A pair list
            // without the right glyph lets the search go on.
            return int16_t(Word(table + 16 + (row * Word(table + 14) + column) * valueSize + advanceAt));
        }
        const size_t pairs = table + Word(table + 10 + 2 * size_t(covered));
        for (size_t i = 0; i < Word(pairs); ++i) {
            const size_t pair = pairs + 2 + i * (2 + valueSize);
            if (Word(pair) == right)
                return int16_t(Word(pair + 2 + advanceAt));
        }
    }
    return 0;
}

unsigned KerningTable::Word(size_t at) const {
    return at + 1 < m_bytes.size() ? m_bytes[at] << 8 | m_bytes[at + 1] : 0;
}

int KerningTable::CoverageIndex(size_t coverage, unsigned glyph) const {
    const bool inRanges = Word(coverage) == 2;
    for (size_t i = 0; i < Word(coverage + 2); ++i) {
        if (!inRanges && Word(coverage + 4 + 2 * i) == glyph)
            return int(i);
        const size_t range = coverage + 4 + 6 * i;
        // A range from 10 to 20 that starts at index 5 gives glyph 12 the index 7.
        if (inRanges && glyph >= Word(range) && glyph <= Word(range + 2))
            return int(Word(range + 4) + glyph - Word(range));
    }
    return -1;
}

unsigned KerningTable::ClassOf(size_t classes, unsigned glyph) const {
    if (Word(classes) == 1) {
        // A glyph below the first wraps round to a huge index, so one comparison rejects both
        // sides.
        const size_t index = glyph - Word(classes + 2);
        return index < Word(classes + 4) ? Word(classes + 6 + 2 * index) : 0;
    }
    for (size_t i = 0; i < Word(classes + 2); ++i) {
        const size_t range = classes + 4 + 6 * i;
        if (glyph >= Word(range) && glyph <= Word(range + 2))
            return Word(range + 4);
    }
    return 0;
}
