#include "stage/widgets/WrapContent.h"

#include <cmath>

#include "base/Errors.h"
#include "base/Format.h"
#include "stage/objects/SceneObject.h"
#include "stage/widgets/Panel.h"
#include "stage/widgets/ScrollView.h"

namespace hc {

void WrapContent::OnStarted() {
    m_view = object().GetComponentAbove<ScrollView>();
    if (!m_view) throw MissingError(Format("{0} needs a scroll view above it.", *this));
    m_moved = m_view->panel().onClipMove.Add([this](Panel&) { Wrap(); });
    LayOut();
}

void WrapContent::LayOut() {
    m_children.clear();
    for (SceneObject* child : object().children()) m_children.push_back(child);
    for (size_t i = 0; i < m_children.size(); ++i) {
        const int index = static_cast<int>(i);
        Place(*m_children[i], index, firstRow + index);
    }
}

int WrapContent::RowOf(const SceneObject& child) const {
    const Vector3& at = child.transform.localPosition();
    const float way = m_view->canMoveVertically() ? -at.y : at.x;
    return static_cast<int>(std::lround(way / static_cast<float>(itemSize)));
}

void WrapContent::Place(SceneObject& child, int index, int row) {
    Vector3 at = child.transform.localPosition();
    (m_view->canMoveVertically() ? at.y : at.x) =
        static_cast<float>((m_view->canMoveVertically() ? -row : row) * itemSize);
    child.transform.set_localPosition(at);
    const bool hasEnds = firstRow != lastRow;
    child.SetActive(!hasEnds || (row >= firstRow && row <= lastRow));
    m_view->InvalidateBounds();
    if (child.activeSelf()) onInitializeItem(child, index, row);
}

void WrapContent::Wrap() {
    const auto count = static_cast<int>(m_children.size());
    if (count == 0 || itemSize <= 0) return;
    const Vector2 middle = MapRect(m_view->panel().rect(), m_view->transform(), &transform()).centre();
    const float seen = (m_view->canMoveVertically() ? -middle.y : middle.x) / static_cast<float>(itemSize);
    for (size_t i = 0; i < m_children.size(); ++i) {
        SceneObject* const child = m_children[i].get();
        if (!child) continue;
        // Of the rows that this child can show, takes the one nearest to the centre of the view.
        const int row = RowOf(*child);
        int wanted =
            row + count * static_cast<int>(std::lround((seen - static_cast<float>(row)) / static_cast<float>(count)));
        if (firstRow != lastRow) {
            while (wanted > lastRow) wanted -= count;
            while (wanted < firstRow) wanted += count;
        }
        if (wanted == row) continue;
        Place(*child, static_cast<int>(i), wanted);
    }
}

}  // namespace hc
