// For developers: the sectors by which computer players share the court, drawn over its floor.
#pragma once

namespace hc {

class GameScene;

// All of them in blue, those that somebody holds in red, and those that a brain has named in white; and the outline of
// the place under the basket.
void DrawSectorOverlay(const GameScene& scene);

}  // namespace hc
