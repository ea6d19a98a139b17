/*
 * Positions child objects in equal cells, or in rows and columns fitted to their sizes. LayOut()
 * collects the children, hands them to the derived class's Place(), then informs the scroll view
 * above and the listeners. Both layouts are computed around the pivot, with y falling from the top
 * row to the bottom one. Grid also remembers which children it placed, so that switching it on
 * again doesn't move cells needlessly.
 */
#include "stage/widgets/Grid.h"

#include <algorithm>

#include "stage/objects/SceneObject.h"
#include "stage/widgets/Bounds.h"
#include "stage/widgets/ScrollView.h"

namespace hc {

namespace {

void MoveTo(SceneObject& child, float x, float y) {
    child.transform.set_localPosition({x, y, child.transform.localPosition().z});
}

}  // namespace

void ChildLayout::LayOut() {
    // Cleared first, so that a LayOutLater() call from Place() or a listener stays in force for
    // the next Refresh().
    m_isDirty = false;
    Place(Children());
    if (ScrollView* const view = object().GetComponentAbove<ScrollView>()) view->InvalidateBounds();
    onLayOut();
}

std::vector<SceneObject*> ChildLayout::Children() const {
    std::vector<SceneObject*> children = object().children();
    if (hidesInactive) std::erase_if(children, [](const SceneObject* child) { return !child->activeSelf(); });
    return children;
}

void Grid::AddChild(SceneObject& child) {
    child.SetParent(&object());
    LayOutLater();
}

void Grid::OnEnabled() {
    const std::vector<SceneObject*> children = Children();
    // Compares the objects and their order, not their positions.
    if (!std::ranges::equal(children, m_placed, {}, {}, &Ref<SceneObject>::get)) LayOutLater();
}

Vector2 Grid::PlaceOf(int index) const {
    return PlaceAmong(index, reservedCells > 0 ? reservedCells : static_cast<int>(Children().size()));
}

// The pivot refers to the centres of the cells: with TopLeft, the first cell's centre lies at the object.
Vector2 Grid::PlaceAmong(int index, int count) const {
    // Example with cellsPerLine 3 and 8 cells: index 7 gives column 1 and row 2, in 3 columns and
    // 3 rows. Vertical swaps these to column 2 and row 1.
    const bool isOneLine = cellsPerLine <= 0;
    int column = isOneLine ? index : index % cellsPerLine, row = isOneLine ? 0 : index / cellsPerLine;
    int columns = isOneLine ? count : std::min(cellsPerLine, count);
    int rows = isOneLine ? 1 : (count + cellsPerLine - 1) / cellsPerLine;
    if (arrangement == Arrangement::Vertical) {
        std::swap(column, row);
        std::swap(columns, rows);
    }
    const Vector2 point = PivotPoint(pivot);
    // With 3 columns of width 200 and a point.x of 0.5, the columns lie at -200, 0 and 200. Row 0
    // is at the top.
    return {(static_cast<float>(column) - point.x * static_cast<float>(columns - 1)) * cellWidth,
            ((1 - point.y) * static_cast<float>(rows - 1) - static_cast<float>(row)) * cellHeight};
}

// Returns the rectangle from the centre of the first reserved cell to the centre of the last one. The outer halves
// of these two cells aren't included. If the cells exist, the scroll view adds their whole area anyway.
std::optional<Rect> Grid::Reserved() const {
    if (reservedCells <= 0) return {};
    const Vector2 first = PlaceOf(0), last = PlaceOf(reservedCells - 1);
    return Rect{first.x, last.y, last.x, first.y};
}

void Grid::Place(const std::vector<SceneObject*>& children) {
    m_placed.assign(children.begin(), children.end());
    // Must be the same count as in PlaceOf(), so that a place asked for there matches the one
    // given here.
    const int count = reservedCells > 0 ? reservedCells : static_cast<int>(children.size());
    for (size_t i = 0; i < children.size(); ++i) {
        const Vector2 place = PlaceAmong(static_cast<int>(i), count);
        MoveTo(*children[i], place.x, place.y);
    }
}

// Columns are as wide as their widest child, and lines as high as their highest.
void Table::Place(const std::vector<SceneObject*>& children) {
    // At least 1, because an empty table would otherwise divide by zero below.
    const size_t perLine = columns > 0 ? static_cast<size_t>(columns) : std::max<size_t>(children.size(), 1);
    std::vector<Rect> bounds;  // relative to each child's position
    std::vector<float> widths(std::min(perLine, children.size())), heights((children.size() + perLine - 1) / perLine);
    for (size_t i = 0; i < children.size(); ++i) {
        const Vector3& at = children[i]->transform.localPosition();
        // A child without bounds counts as a point at its position and takes up only the padding.
        const Rect whole = BoundsBelow(*children[i], transform()).value_or(Rect{at.x, at.y, at.x, at.y});
        bounds.push_back(whole.Moved({-at.x, -at.y}));
        widths[i % perLine] = std::max(widths[i % perLine], whole.width() + 2 * padding.x);
        heights[i / perLine] = std::max(heights[i / perLine], whole.height() + 2 * padding.y);
    }
    const auto sum = [](const std::vector<float>& sizes) {
        float all = 0;
        for (const float size : sizes) all += size;
        return all;
    };
    const Vector2 point = PivotPoint(pivot);
    const float left = -point.x * sum(widths);
    float top = (1 - point.y) * sum(heights);
    if (growsUp) top = sum(heights) - point.y * sum(heights);
    for (size_t line = 0; line < heights.size(); ++line) {
        // With growsUp, the rows are placed from the top in reverse, so that the first ends up
        // lowest: of 3 rows, 2, 1, 0.
        const size_t shown = growsUp ? heights.size() - 1 - line : line;
        float x = left;
        for (size_t i = shown * perLine; i < std::min((shown + 1) * perLine, children.size()); ++i) {
            const Rect& own = bounds[i];
            const float middle = top - heights[shown] / 2;
            // `own` is relative to the child's position. If own.left is -50, x is 0 and padding.x
            // is 10, the child goes to 60 and its left edge to 10. Vertically, its centre goes to
            // the middle of the row.
            MoveTo(*children[i], x + padding.x - own.left, middle - own.centre().y);
            x += widths[i % perLine];
        }
        top -= heights[shown];
    }
}

}  // namespace hc
