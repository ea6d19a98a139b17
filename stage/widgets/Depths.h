// Who covers whom: tools that raise whole screens and put depths in order.
#pragma once

#include <vector>

#include "stage/objects/SceneObject.h"

namespace hc {

class Panel;
class Widget;

// From low to high, as they are drawn.
bool IsLower(const Panel& a, const Panel& b);
bool IsLower(const Widget& a, const Widget& b);

// Raises a panel, with those below it. What has none of its own stands in another one: there its widgets are raised.
void AdjustDepth(SceneObject& object, int adjustment);
// Raises it by 1000 and numbers all anew: so it covers all others, but for what was put far higher on purpose.
void BringForward(SceneObject& object);

// Numbers from 0 without gaps; those that share a depth go on sharing one.
void NormalizeDepths(std::vector<Widget*> widgets);
// All there are, so that hidden ones come back to their place. Those below zero lie under every screen, those from 10,000
// on above all: they stay.
void NormalizePanelDepths();
void NormalizeWidgetDepths(const Panel& panel);

}  // namespace hc
