#include "engine/assets/annotations.h"

#include <fmt/format.h>

void MinMaxAttribute::Check(const Reader& authored) const {
    const Vec2 range = authored.As<Vec2>();
    if (!(m_minLimit <= range.x && range.x <= range.y && range.y <= m_maxLimit))
        authored.Fail(fmt::format("expected {} to {}, in rising order", m_minLimit, m_maxLimit));
}

void LayerAttribute::Check(const Reader& authored) const {
    constexpr int kLastLayer = 31;
    authored.Integer(0, kLastLayer);
}

void SortingLayerAttribute::Check(const Reader& authored) const {
    authored.Integer(std::numeric_limits<int>::min(), std::numeric_limits<int>::max());
}
