// The spectators in the stands behind the basket. They have no bones, so they can be drawn as instances.
#pragma once

namespace hc {

class SceneObject;

void AddCrowd(SceneObject& page);

}  // namespace hc
