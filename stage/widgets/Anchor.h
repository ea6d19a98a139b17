// Attaches the edges of a widget, or of a panel's clip region, to other objects. Each edge names a target, a position
// on it from 0 (left, bottom) to 1 (right, top), and an offset to the right or up in units:
//
//     <Anchor left=".. 0 20" bottom=".. 0 20"/>            in its parent's lower left corner, 20 units from both edges
//     <Anchor left=".. 0 0" right="../Name 0 -8"/>         from its parent's left edge to 8 units left of Name
//
// One edge alone moves the widget; two opposite edges also set its size. A target without a rectangle counts as a
// point. A panel that doesn't clip counts as the whole screen, so widgets can be anchored to their screen's panel.
// Anchors are solved in the layout step, targets first, and only when something has moved.
#pragma once

#include <array>
#include <optional>
#include <vector>

#include "stage/objects/References.h"
#include "stage/widgets/RectComponent.h"

namespace hc {

struct AnchorEdge {
    Ref<SceneObject> target;
    float relative = 0;
    int offset = 0;
};

class Anchor : public Component {
public:
    AnchorEdge left, right, bottom, top;

    // Applies the anchor now, instead of in the layout step. Anchors of its targets are applied first.
    void Solve();
    // Attaches all four edges to those of `target`, without offsets.
    void Cover(SceneObject& target);

protected:
    void OnLayout() override;
    void OnEnabled() override { m_targets.clear(); }

private:
    // The target of one or more edges, and its state at the last check.
    struct Target {
        Ref<SceneObject> object;
        Ref<RectComponent> rectangle;
        Ref<Anchor> anchor;
        bool isParent;
        uint32_t version;
        Rect rect;
    };
    static constexpr size_t kEdges = 4;

    std::array<const AnchorEdge*, kEdges> edges() const { return {&left, &right, &bottom, &top}; }
    // These compare the edges, the targets and the widget itself with their state at the last check, and return whether
    // anything has changed.
    bool UpdateEdges();
    bool UpdateTargets();
    bool UpdateOwnRect();
    std::optional<float> PlaceOf(size_t edge) const;
    void Place();

    std::array<AnchorEdge, kEdges> m_edges;      // the edges as they were at the last check
    std::array<size_t, kEdges> m_targetOf = {};  // each edge's index in m_targets
    std::vector<Target> m_targets;               // without duplicates; most anchors have only one
    Ref<RectComponent> m_rectComponent;
    Rect m_ownRect;  // in the parent's space
    uint64_t m_frame = 0;
    bool m_isSolving = false;  // stops the recursion if anchors depend on each other in a cycle
};

// An XML template writes an edge as the target's path, the position on the target, and the offset: ".. 0 20".
template <>
struct TypeText<AnchorEdge> {
    static std::string Write(const AnchorEdge& edge);
    static AnchorEdge Read(std::string_view text);  // only for an empty text; Extra::Read reads all others

    struct Extra : ReferenceType {
        void Read(void* value, std::string_view text, const SceneObject& from) const override;
        void Repoint(void* value, const CopyMap& copies) const override {
            RepointRef(static_cast<AnchorEdge*>(value)->target, copies);
        }
    };
    static inline const Extra extra;
};

}  // namespace hc
