/*
 * Places a widget by its attached edges, and touches it only if something has changed since the
 * last check. Solve compares the edges, then the targets, then the widget's own rectangle with the
 * copies kept from before. If any of them differs, Place computes a new rectangle in the parent's
 * space and sets it. Targets that have anchors are laid out before their rectangles are read, so a
 * chain settles in one frame. The TypeText functions convert an edge to and from template text.
 */
#include "stage/widgets/Anchor.h"

#include <cmath>
#include <utility>

#include "stage/objects/World.h"

namespace hc {

void Anchor::Cover(SceneObject& target) {
    left = bottom = {target, 0, 0};
    right = top = {target, 1, 0};
}

void Anchor::OnLayout() {
    // An anchor that targets this object may have solved it already in this frame.
    if (m_frame != World::Instance().time().frame) Solve();
}

void Anchor::Solve() {
    if (m_isSolving) return;
    m_isSolving = true;
    // Set before the targets are visited. If anchors form a cycle, OnLayout on this one then finds
    // the current frame and returns.
    m_frame = World::Instance().time().frame;
    bool isNew = UpdateEdges();
    // Must run even if the edges are new, because UpdateEdges leaves rebuilt targets with an empty
    // rectangle, which only this call fills.
    isNew |= UpdateTargets();
    m_isSolving = false;
    if (!m_rectComponent) m_rectComponent = RectComponentOf(object());
    if (!m_rectComponent || m_targets.empty()) return;
    // Also stores the rectangle from which Place takes the sides that aren't attached.
    isNew |= UpdateOwnRect();
    if (!isNew) return;
    Place();
    // Records the result, so that the anchor's own move doesn't count as a change at the next
    // check.
    UpdateOwnRect();
}

// An empty m_targets forces a rebuild. OnEnabled relies on this to have the anchor solved afresh.
bool Anchor::UpdateEdges() {
    bool isNew = m_targets.empty();
    for (size_t i = 0; i < kEdges; ++i) {
        const AnchorEdge& edge = *edges()[i];
        AnchorEdge& known = m_edges[i];
        isNew |=
            edge.target.id() != known.target.id() || edge.relative != known.relative || edge.offset != known.offset;
        known = edge;
    }
    if (!isNew) return false;
    m_targets.clear();
    for (size_t i = 0; i < kEdges; ++i) {
        SceneObject* const object = m_edges[i].target.get();
        // Finds the target's index, or ends at m_targets.size(). With left and right on the
        // parent, bottom on another object and top unattached, the indices are 0, 0, 1 and 2. The
        // 2 is out of range, but PlaceOf returns before it reads the index of an unattached edge.
        m_targetOf[i] = 0;
        while (m_targetOf[i] < m_targets.size() && m_targets[m_targetOf[i]].object.get() != object) ++m_targetOf[i];
        if (!object || m_targetOf[i] < m_targets.size()) continue;
        m_targets.push_back({object, RectComponentOf(*object), object->GetComponent<Anchor>(), false, 0, {}});
    }
    return true;
}

bool Anchor::UpdateTargets() {
    const SceneObject* const parent = object().parent();
    bool isNew = false;
    for (Target& target : m_targets) {
        const SceneObject* const now = target.object.get();
        if (!now) continue;
        if (Anchor* const anchor = target.anchor.get()) anchor->OnLayout();
        // If the target is the parent, its movement doesn't matter, because this object moves with its parent.
        const bool isParent = now == parent;
        // The parent's version is included because the target's place is needed in the parent's
        // space, which changes when either of them moves.
        const uint32_t version = isParent ? 0 : now->transform.version() + (parent ? parent->transform.version() : 0);
        const RectComponent* const rectangle = target.rectangle.get();
        const Rect rect = rectangle ? rectangle->rect() : Rect();
        isNew |= isParent != target.isParent || version != target.version || rect != target.rect;
        target.isParent = isParent;
        target.version = version;
        target.rect = rect;
    }
    return isNew;
}

// Returns whether the widget was moved or resized since the last call. The anchor then puts it back.
bool Anchor::UpdateOwnRect() {
    const Vector3& at = transform().localPosition();
    const Rect rect = m_rectComponent->rect().Moved({at.x, at.y});
    return std::exchange(m_ownRect, rect) != rect;
}

// Returns an edge's coordinate in the parent's space, or nullopt if it isn't attached.
std::optional<float> Anchor::PlaceOf(size_t edge) const {
    const AnchorEdge& held = m_edges[edge];
    if (!held.target) return std::nullopt;
    const Target& target = m_targets[m_targetOf[edge]];
    const SceneObject* const parent = object().parent();
    const Rect rect = target.isParent
                          ? target.rect
                          : MapRect(target.rect, held.target->transform, parent ? &parent->transform : nullptr);
    // Follows the order of edges(): left, right, bottom, top.
    const bool isVertical = edge >= 2;
    const float low = isVertical ? rect.bottom : rect.left;
    const float high = isVertical ? rect.top : rect.right;
    // Rounds before it adds the whole offset, so the edge lies on a whole unit: from 0 to 101 with
    // 0.5 and 8, 50.5 becomes 51 and the result 59.
    return std::round(low + (high - low) * held.relative) + static_cast<float>(held.offset);
}

void Anchor::Place() {
    // With one side attached, the old length is kept: 100 to 160 with only the high side at 300
    // becomes 240 to 300. With both, the length follows, but never falls below 0: low 50 and high
    // 30 give 50 to 50.
    const auto span = [](std::optional<float> low, std::optional<float> high, float oldLow, float oldHigh) {
        if (!low && !high) return std::pair(oldLow, oldHigh);
        const float length = oldHigh - oldLow;
        const float from = low ? *low : *high - length;
        return std::pair(from, std::max(from, high ? *high : *low + length));
    };
    const auto [newLeft, newRight] = span(PlaceOf(0), PlaceOf(1), m_ownRect.left, m_ownRect.right);
    const auto [newBottom, newTop] = span(PlaceOf(2), PlaceOf(3), m_ownRect.bottom, m_ownRect.top);
    const Rect wanted = {newLeft, newBottom, newRight, newTop};
    if (wanted != m_ownRect) m_rectComponent->SetRect(wanted);
}

std::string TypeText<AnchorEdge>::Write(const AnchorEdge& edge) {
    return edge.target ? Format("{0} {1} {2}", edge.target->path(), edge.relative, edge.offset) : std::string();
}

AnchorEdge TypeText<AnchorEdge>::Read(std::string_view text) {
    if (!text.empty()) throw FormatError("An anchor can only be set in a template.");
    return {};
}

// Parses from the end, since the path may contain spaces.
void TypeText<AnchorEdge>::Extra::Read(void* value, std::string_view text, const SceneObject& from) const {
    AnchorEdge& edge = *static_cast<AnchorEdge*>(value);
    edge = {};
    text = Trim(text);
    if (text.empty()) return;
    // In "../My Name 0.5 -8", the last space precedes the offset and the one before it precedes
    // the position, which leaves "../My Name" as the path.
    const size_t second = text.rfind(' ');
    const size_t first = second == text.npos || second == 0 ? text.npos : text.rfind(' ', second - 1);
    if (first == text.npos)
        throw FormatError(Format("\"{0}\" isn't an anchor, which has a path and two numbers.", text));
    edge.target = FindReferred(Trim(text.substr(0, first)), from);
    edge.relative = ParseStrict<float>(text.substr(first + 1, second - first - 1));
    edge.offset = ParseStrict<int>(text.substr(second + 1));
}

}  // namespace hc
