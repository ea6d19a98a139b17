// People on the hall's seats: without bones, so that many are drawn at once.
#pragma once

namespace hc {

class SceneObject;

void AddCrowd(SceneObject& page);

}  // namespace hc
