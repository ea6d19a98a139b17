// Functions that compare, raise and renumber the depths of panels and widgets. Those with a greater depth cover the
// others.
#pragma once

#include <vector>

#include "stage/objects/SceneObject.h"

namespace hc {

class Panel;
class Widget;

// Returns whether `a` is drawn before `b`, so that `b` covers `a`.
bool IsLower(const Panel& a, const Panel& b);
bool IsLower(const Widget& a, const Widget& b);

// Adds `adjustment` to the depths of the object's panel and all panels below it. If the object has no panel, this
// function changes the depths of all widgets at and below the object instead.
void AdjustDepth(SceneObject& object, int adjustment);
// Raises the object by 1000, then renumbers all depths. The object then covers all others, except those that were more
// than 1000 above it.
void BringForward(SceneObject& object);

// Renumbers depths from 0 without gaps. Widgets that share a depth continue to share one.
void NormalizeDepths(std::vector<Widget*> widgets);
// Renumbers all panels, inactive ones too, so that a hidden panel returns to its place. Depths below 0 (under all
// screens) and from 10,000 (above all screens) stay as they are.
void NormalizePanelDepths();
// Renumbers the active widgets of one panel.
void NormalizeWidgetDepths(const Panel& panel);

}  // namespace hc
