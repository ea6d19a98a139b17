// The rectangle that encloses all widgets at and below an object.
#pragma once

#include <optional>

#include "stage/objects/SceneObject.h"
#include "stage/widgets/Rect.h"

namespace hc {

// Returns the rectangle around all widgets at and below `object`, in the space of `seenFrom`. Returns nullopt if there
// are no widgets. A clipping panel below the object counts with its clip region, not with its content.
std::optional<Rect> BoundsBelow(const SceneObject& object, const Transform& seenFrom,
                                Inactive inactive = Inactive::Skip);

}  // namespace hc
