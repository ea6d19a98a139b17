// A debug overlay on the court's floor. It shows the sectors into which the AI of the computer players divides the
// court.
#pragma once

namespace hc {

class GameScene;

// Draws all sectors in blue, those that a player occupies in red, and those that the AI has marked for debugging in
// white. Also draws the approximate outline of the special area under the basket: see PlayGround::InSpecialArea().
void DrawSectorOverlay(const GameScene& scene);

}  // namespace hc
