// Holds the edges of a widget, or of a panel's clipped region, to those of other things. An edge says where on its
// target it stands, from 0 (left, bottom) to 1 (right, top), and how many units further right or up:
//
//     <Anchor left=".. 0 20" bottom=".. 0 20"/>            in the corner of its parent, whatever the screen
//     <Anchor left=".. 0 0" right="../Name 0 -8"/>         from there to the name, as wide as needed
//
// One edge alone moves the widget; two opposite ones also set its size. A target without a rectangle is a point, and a
// panel that doesn't clip is the whole screen: so a screen's template holds on to its own panel.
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

    // At once, after its targets; whatever was changed since the last layout counts.
    void Solve();
    // Holds all four edges to one target, with no distance.
    void Cover(SceneObject& target);

protected:
    void OnLayout() override;
    void OnEnabled() override { m_targets.clear(); }

private:
    // What an edge holds on to, and how that stood when it was last looked at.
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
    // Each returns whether something is new.
    bool FollowEdges();
    bool FollowTargets();
    bool FollowItself();
    std::optional<float> PlaceOf(size_t edge) const;
    void Place();

    std::array<AnchorEdge, kEdges> m_edges;      // as they were
    std::array<size_t, kEdges> m_targetOf = {};  // places in m_targets
    std::vector<Target> m_targets;               // most anchors have one for all edges
    Ref<RectComponent> m_own;
    Rect m_ownRect;  // in the parent's space
    uint64_t m_frame = 0;
    bool m_isSolving = false;  // a ring of anchors ends here
};

// In templates: the path, the place on the target, the offset.
template <>
struct TypeText<AnchorEdge> {
    static std::string Write(const AnchorEdge& edge);
    static AnchorEdge Read(std::string_view text);  // only an empty one: a path needs its template

    struct Extra : ReferenceType {
        void Read(void* value, std::string_view text, const SceneObject& from) const override;
        void Repoint(void* value, const CopyMap& copies) const override {
            RepointRef(static_cast<AnchorEdge*>(value)->target, copies);
        }
    };
    static inline const Extra extra;
};

}  // namespace hc
