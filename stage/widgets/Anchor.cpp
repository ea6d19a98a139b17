#include "stage/widgets/Anchor.h"

#include <cmath>

namespace hc {

void Anchor::Cover(SceneObject& target) {
    left = bottom = {target, 0, 0};
    right = top = {target, 1, 0};
}

const Anchor::Found& Anchor::Find(size_t edge, const Ref<SceneObject>& target) {
    Found& found = m_found[edge];
    if (found.object != target.id()) {
        found.object = target.id();
        found.rectangle = target ? target->GetComponent<Rectangle>() : nullptr;
        found.anchor = target ? target->GetComponent<Anchor>() : nullptr;
    }
    return found;
}

Anchor::Seen Anchor::Look() const {
    Seen seen;
    const SceneObject* const parent = object().parent();
    const std::array<const AnchorEdge*, 4> edges = {&left, &right, &bottom, &top};
    for (size_t i = 0; i < edges.size(); ++i) {
        seen.distances[i] = {edges[i]->relative, edges[i]->offset};
        const SceneObject* const target = edges[i]->target.get();
        if (!target) continue;
        // A parent's own place in the world makes no difference to what stands in it.
        if (target != parent)
            seen.versions[i] = target->transform.version() + (parent ? parent->transform.version() : 0);
        if (const Rectangle* const rectangle = m_found[i].rectangle.get()) seen.rects[i] = rectangle->rect();
    }
    // Whoever moves the widget itself finds it back in its place.
    const Vector3& place = transform().localPosition();
    seen.rects[4] = m_own->rect().Moved({place.x, place.y});
    return seen;
}

void Anchor::Solve() {
    if (m_isSolving) return;
    m_isSolving = true;
    const std::array<const AnchorEdge*, 4> edges = {&left, &right, &bottom, &top};
    for (size_t i = 0; i < edges.size(); ++i) {
        if (Anchor* const anchor = Find(i, edges[i]->target).anchor.get()) anchor->Solve();
    }
    m_isSolving = false;
    if (!m_own) m_own = object().GetComponent<Rectangle>();
    if (!m_own || Look() == m_seen) return;

    const Vector3& at = transform().localPosition();
    const Rect now = m_own->rect().Moved({at.x, at.y});
    const SceneObject* const parent = object().parent();
    // Where an edge comes to stand in the parent's space, if it is held.
    const auto place = [&](size_t i, bool isUpright) -> std::optional<float> {
        const SceneObject* const target = edges[i]->target.get();
        if (!target) return std::nullopt;
        const Rectangle* const rectangle = m_found[i].rectangle.get();
        Rect rect = rectangle ? rectangle->rect() : Rect();
        if (target != parent) rect = MapRect(rect, target->transform, parent ? &parent->transform : nullptr);
        const float low = isUpright ? rect.bottom : rect.left;
        const float high = isUpright ? rect.top : rect.right;
        return std::round(low + (high - low) * edges[i]->relative) + static_cast<float>(edges[i]->offset);
    };
    const auto span = [](std::optional<float> low, std::optional<float> high, float oldLow, float oldHigh) {
        if (!low && !high) return std::pair(oldLow, oldHigh);
        const float length = oldHigh - oldLow;
        const float from = low ? *low : *high - length;
        return std::pair(from, std::max(from, high ? *high : *low + length));
    };
    const auto [newLeft, newRight] = span(place(0, false), place(1, false), now.left, now.right);
    const auto [newBottom, newTop] = span(place(2, true), place(3, true), now.bottom, now.top);
    const Rect wanted = {newLeft, newBottom, newRight, newTop};
    if (wanted != now) m_own->SetRect(wanted);
    m_seen = Look();
}

std::string TypeText<AnchorEdge>::Write(const AnchorEdge& edge) {
    return edge.target ? Format("{0} {1} {2}", edge.target->path(), edge.relative, edge.offset) : std::string();
}

AnchorEdge TypeText<AnchorEdge>::Read(std::string_view text) {
    if (!text.empty()) throw FormatError("An anchor can only be read in a template.");
    return {};
}

// The numbers stand last, since names may hold spaces.
void TypeText<AnchorEdge>::Extra::Read(void* value, std::string_view text, const SceneObject& from) const {
    AnchorEdge& edge = *static_cast<AnchorEdge*>(value);
    edge = {};
    text = Trim(text);
    if (text.empty()) return;
    const size_t second = text.rfind(' ');
    const size_t first = second == text.npos || second == 0 ? text.npos : text.rfind(' ', second - 1);
    if (first == text.npos) throw FormatError(Format("\"{0}\" is no anchor: it takes a path and two numbers.", text));
    edge.target = FindReferred(Trim(text.substr(0, first)), from);
    edge.relative = ParseStrict<float>(text.substr(first + 1, second - first - 1));
    edge.offset = ParseStrict<int>(text.substr(second + 1));
}

}  // namespace hc
