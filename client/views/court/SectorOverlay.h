// A debug view: the sectors by which computer players share the court, drawn over its floor.
#pragma once

namespace hc {

class GameScene;

// Draws all sectors in blue, those that a player holds in red, and those that an AI has named in white; also the
// outline of the area under the basket.
void DrawSectorOverlay(const GameScene& scene);

}  // namespace hc
