// Whatever takes up a rectangle of the screen: a widget, a panel, the screen itself. Anchors hold on to these, and a
// fading one takes all below it along.
#pragma once

#include "stage/objects/Component.h"
#include "stage/widgets/Rect.h"

namespace hc {

class RectComponent : public Component {
public:
    // In the space of its own object.
    virtual Rect rect() const = 0;
    // Takes up this rectangle of its parent's space; its own scale then works around the pivot.
    virtual void SetRect(const Rect& inParent) = 0;

    virtual float alpha() const { return 1; }
    // With everything above it.
    float finalAlpha() const;
};

// What stands for the object's size: its widget, or else its panel or root. None when it has no such thing.
RectComponent* RectComponentOf(const SceneObject& object);

// A rectangle of one object's space as seen from another; both stand upright. None for the world itself.
Rect MapRect(const Rect& rect, const Transform& from, const Transform* to);

}  // namespace hc
