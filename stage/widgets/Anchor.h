// Holds the edges of a widget, or of a panel's clipped region, to those of other things. An edge says where on its
// target it stands, from 0 (left, bottom) to 1 (right, top), and how many units further right or up:
//
//     <Anchor left=".. 0 20" bottom=".. 0 20"/>            in the corner of its parent, whatever the screen
//     <Anchor left=".. 0 0" right="../Name 0 -8"/>         from there to the name, as wide as needed
//
// One edge alone moves the widget; two opposite ones also set its size. A target without a rectangle is a point.
// Anchors are solved in the layout step, targets first, and only when something has moved.
#pragma once

#include <array>
#include <utility>

#include "stage/objects/References.h"
#include "stage/widgets/Rectangle.h"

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
    void OnLayout() override { Solve(); }
    void OnEnabled() override {
        m_found = {};
        m_seen = {};
    }

private:
    // What the result depends on.
    struct Seen {
        std::array<uint32_t, 4> versions = {};
        std::array<Rect, 5> rects = {};
        std::array<std::pair<float, int>, 4> distances = {};

        friend bool operator==(const Seen&, const Seen&) = default;
    };
    // The components of a target, looked up once.
    struct Found {
        RefId object;
        Ref<Rectangle> rectangle;
        Ref<Anchor> anchor;
    };

    const Found& Find(size_t edge, const Ref<SceneObject>& target);
    Seen Look() const;

    std::array<Found, 4> m_found;
    Ref<Rectangle> m_own;
    Seen m_seen;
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
