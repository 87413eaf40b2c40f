/*
 * Places the children of an object in a row, a column or a grid. `Members` picks those that take
 * part. A linear layout measures them, shares out the room that is left or lacking, and drives
 * their rectangles one after another; a grid finds its shape and gives them equal cells.
 * `ContentSize` rests on the same measuring, so a fitter or an outer layout can ask for the size
 * before anything is placed.
 */
#include "engine/canvas/layout_group.h"

#include "engine/assets/fields.h"
#include "engine/canvas/rect_transform.h"

REGISTER_COMPONENT(RowLayout, -20000);
REGISTER_COMPONENT(ColumnLayout, -20000);
REGISTER_COMPONENT(GridLayout, -20000);

void LayoutGroup::Describe(Fields& fields) {
    fields.Optional("padding", m_padding);
    fields.Optional("spacing", m_spacing);
    fields.Optional("align", m_alignment);
}

void LayoutGroup::OnDisable() {
    LayoutDriver::OnDisable();
    if (IsEnabled())
        return;
    // A layout that is switched off leaves its children where they stand, for code to move.
    for (RectTransform* member : Members()) {
        // The size is read before the drive is released and set again afterwards, so the child
        // keeps what the layout gave it.
        const Vec2 size = member->Size();
        member->ReleaseDrive();
        member->SetSize(size);
    }
}

void LayoutGroup::SetPadding(const Insets& padding) {
    m_padding = padding;
    Layouts::Invalidate(Owner());
}

void LayoutGroup::SetAlignment(Vec2 alignment) {
    m_alignment.at = alignment;
    // Alignment moves the children but does not enter `ContentSize`, so the layouts above need not
    // run again.
    MarkStale();
}

// Also releases the drive of children that ignore the layout, so merely measuring has that effect.
// The pointers are borrowed from the children.
std::vector<RectTransform*> LayoutGroup::Members() const {
    std::vector<RectTransform*> members;
    for (const Object* child : Owner().ChildSpan()) {
        const auto rect = child->IsActiveSelf() ? child->GetComponent<RectTransform>() : nullptr;
        if (!rect)
            continue;
        if (const auto element = child->GetComponent<LayoutElement>(); element && element->IgnoreLayout())
            rect->ReleaseDrive();
        else
            members.push_back(rect.Get());
    }
    return members;
}

struct LinearLayout::Item {
    RectTransform* rect = nullptr;
    Vec2 size{0};
    Vec2 scale{1};
    float flex = 0;
    bool fillsAcross = false;
    bool yields = false; ///< Its length comes from its content, and gives way in a row that is too short.
};

void LinearLayout::Describe(Fields& fields) {
    LayoutGroup::Describe(fields);
    fields.Optional("honourScale", m_honourScale);
    fields.Optional("reverse", m_reverse);
}

// `width` is the room inside the padding, or 0 for no limit. A side that comes out as zero is
// open, and is taken from the content if there is any.
std::vector<LinearLayout::Item> LinearLayout::Measure(float width) const {
    const int across = 1 - m_axis;
    std::vector<Item> items;
    for (RectTransform* rect : Members()) {
        const auto content = rect->GetComponent<Measurable>();
        const auto fitter = rect->GetComponent<SizeFitter>();
        const auto element = rect->GetComponent<LayoutElement>();
        const glm::bvec2 fitted(fitter && fitter->Fits(0), fitter && fitter->Fits(1));

        // A fitted side starts at zero so that it is measured afresh, not taken from the
        // rectangle.
        Item item{rect, {fitted.x ? 0 : rect->WantedSize(0), fitted.y ? 0 : rect->WantedSize(1)}};
        const glm::bvec2 open = glm::equal(item.size, Vec2(0));
        item.fillsAcross = open[across] && !fitted[across];
        item.yields = content && open[m_axis] && m_axis == 0;
        if (content && glm::any(open)) {
            // A width of its own comes first. In a column, a child that fills across is limited to
            // the column's width, so its height suits that width; in a row, an open width has no
            // limit.
            const float limit = !open.x ? item.size.x : m_axis == 1 && item.fillsAcross ? width : 0;
            // Only the open sides are replaced: a wanted size of (120, 0) with content of (118,
            // 40) gives (120, 40) without padding.
            item.size = glm::mix(item.size, content->ContentSize(limit) + (fitter ? fitter->Padding() : Vec2(0)), open);
        }
        if (element) {
            item.size = glm::max(item.size, element->MinSize());
            item.flex = element->Flex();
        }
        // With nothing else to give it a length, the child takes a share of the spare room.
        if (!content && item.size[m_axis] == 0 && item.flex == 0)
            item.flex = 1;
        // A mirrored child, with a scale of -1, takes up as much room as a plain one.
        if (m_honourScale)
            item.scale = glm::abs(Vec2(rect->Owner().LocalScale()));
        items.push_back(item);
    }
    return items;
}

float LinearLayout::Length(const std::vector<Item>& items) const {
    // Starts one spacing short, because the loop adds one for each item: three items of 50 with a
    // spacing of 10 make 170.
    float length = items.empty() ? 0 : -m_spacing[m_axis];
    for (const Item& item : items)
        length += item.size[m_axis] * item.scale[m_axis] + m_spacing[m_axis];
    return length;
}

Vec2 LinearLayout::ContentSize(float width) const {
    const auto items = Measure(width > 0 ? width - m_padding.Total().x : 0);
    Vec2 size(0);
    for (const Item& item : items)
        size = glm::max(size, item.size * item.scale);
    size[m_axis] = Length(items);
    return size + m_padding.Total();
}

// Spare room goes by flex: 60 over shares of 1 and 2 adds 20 and 40. When room lacks, items that
// yield shrink by their length: 100 and 300 in a room of 300 become 75 and 225.
void LinearLayout::ShareOut(std::vector<Item>& items, float room) const {
    const float spare = room - Length(items);
    const auto weight = [&](const Item& item) { return spare > 0 ? item.flex : item.yields ? item.size[m_axis] : 0; };
    float total = 0;
    for (const Item& item : items)
        total += weight(item);
    // A row without a length only centres its children about a point.
    if (total <= 0 || room <= 0)
        return;
    for (Item& item : items)
        item.size[m_axis] = std::max(item.size[m_axis] + spare * weight(item) / total, 1.0f);
}

void LinearLayout::Rebuild() {
    const Rect room = m_padding.Shrink(Rectangle().LocalRect());
    const int across = 1 - m_axis;
    auto items = Measure(std::max(room.Width(), 0.0f));
    ShareOut(items, room.Size()[m_axis]);
    // Coordinates grow upward, so a column is placed from its last child on.
    if ((m_axis == 1) != m_reverse)
        std::ranges::reverse(items);

    // Measured again after sharing, so alignment acts only on room that is still left. Items that
    // are too long and centred stick out equally at both ends.
    float cursor = room.min[m_axis] + (room.Size()[m_axis] - Length(items)) * m_alignment.at[m_axis];
    for (Item& item : items) {
        if (item.fillsAcross && room.Size()[across] > 0)
            item.size[across] = room.Size()[across];
        const Vec2 seen = item.size * item.scale;
        Vec2 corner = room.min + (room.Size() - seen) * m_alignment.at;
        corner[m_axis] = cursor;
        // Scale works about the pivot, so the unscaled rectangle is shifted to be seen in its
        // place. A size of 100 at scale 0.5 and pivot 0.5 moves by -25: it spans -25 to 75 and is
        // seen from 0 to 50.
        corner += (seen - item.size) * item.rect->Pivot();
        item.rect->Drive({corner, corner + item.size});
        cursor += seen[m_axis] + m_spacing[m_axis];
    }
}

void GridLayout::Describe(Fields& fields) {
    LayoutGroup::Describe(fields);
    fields.Optional("cell", m_cellSize);
    fields.Optional("columns", m_columns);
}

void GridLayout::SetCellSize(Vec2 size) {
    m_cellSize = size;
    Layouts::Invalidate(Owner());
}

void GridLayout::SetColumns(int columns) {
    m_columns = columns;
    Layouts::Invalidate(Owner());
}

glm::ivec2 GridLayout::Shape(float width, int count) const {
    constexpr float kSlack = 0.01f;
    int columns = m_columns > 0 ? m_columns : count;
    // The last column needs no spacing after it, so one is added to the width: 320 with cells of
    // 100 and a spacing of 10 holds 330 / 110 = 3. The slack keeps rounding from losing a column
    // that just fits.
    if (m_columns <= 0 && width > 0)
        columns = Math::FloorToInt((width - m_padding.Total().x + m_spacing.x + kSlack) / (m_cellSize.x + m_spacing.x));
    // At least one column, even for an empty grid or a narrow width, since the next line divides
    // by it. Rows round up: 7 children in 3 columns take 3.
    columns = std::clamp(columns, 1, std::max({count, m_columns, 1}));
    return {columns, (count + columns - 1) / columns};
}

Vec2 GridLayout::ContentSize(float width) const {
    const Vec2 shape = Shape(width, static_cast<int>(Members().size()));
    // An empty grid has no rows; the limit keeps its height from becoming minus one spacing.
    return glm::max(shape * (m_cellSize + m_spacing) - m_spacing, 0.0f) + m_padding.Total();
}

void GridLayout::Rebuild() {
    const auto members = Members();
    const int count = static_cast<int>(members.size());
    const Rect room = m_padding.Shrink(Rectangle().LocalRect());
    // Takes the full width, because `Shape` subtracts the padding itself.
    const glm::ivec2 shape = Shape(Rectangle().Width(), count);
    const Vec2 pitch = m_cellSize + m_spacing;
    const Vec2 origin = room.min + (room.Size() - Vec2(shape) * pitch + m_spacing) * m_alignment.at;
    for (int i = 0; i < count; ++i) {
        // Row 0 is at the top although y grows upward. With 3 columns and 3 rows, child 4 lands in
        // column 1 and one row up from the bottom.
        const Vec2 corner = origin + Vec2(i % shape.x, shape.y - 1 - i / shape.x) * pitch;
        members[i]->Drive({corner, corner + m_cellSize});
    }
}
