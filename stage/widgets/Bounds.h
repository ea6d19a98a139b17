// How much room the widgets below an object take up.
#pragma once

#include <optional>

#include "stage/objects/SceneObject.h"
#include "stage/widgets/Rect.h"

namespace hc {

// In the space of `seenFrom`; none when there are no widgets. What a panel below clips counts as far as it is open.
std::optional<Rect> BoundsBelow(const SceneObject& object, const Transform& seenFrom,
                                Inactive inactive = Inactive::Skip);

}  // namespace hc
