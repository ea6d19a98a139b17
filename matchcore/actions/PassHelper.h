// Chooses the receiver of a pass if the player hasn't chosen one.
#pragma once

namespace hc {

class Player;

struct PassHelper {
    // Returns the team-mate nearest to the direction in which the passer looks, or nullptr. Ignores team-mates in the
    // states eFallGround, eRebound and eBlock, because they can't catch now.
    static Player* ChoosePassTarget(const Player& passer);
};

}  // namespace hc
