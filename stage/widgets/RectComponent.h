// The base of all components that cover a rectangle: widgets, panels and the UI root. Anchors can attach to these
// components. The alpha of such a component also fades everything below its object.
#pragma once

#include "stage/objects/Component.h"
#include "stage/widgets/Rect.h"

namespace hc {

class RectComponent : public Component {
public:
    // The rectangle in the component's own space.
    virtual Rect rect() const = 0;
    // Fits the component to a rectangle in its parent's space, as if the object had the scale 1. Any other scale then
    // enlarges or shrinks it around its pivot.
    virtual void SetRect(const Rect& inParent) = 0;

    virtual float alpha() const { return 1; }
    // The component's alpha, multiplied by those of all rectangles above it.
    float finalAlpha() const;
};

// Returns the component that gives an object its size: its widget, or else its panel or UI root. nullptr if it has
// none.
RectComponent* RectComponentOf(const SceneObject& object);

// Converts a rectangle from one object's space to another's, or to the world's if `to` is nullptr. Neither object may
// be rotated relative to the other.
Rect MapRect(const Rect& rect, const Transform& from, const Transform* to);

}  // namespace hc
