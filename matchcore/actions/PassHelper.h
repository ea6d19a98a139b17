// Chooses the receiver of a pass if the player hasn't chosen one.
#pragma once

namespace hc {

class Player;

struct PassHelper {
    // Returns the team-mate nearest to the direction in which the passer looks, or nullptr. Players who can't catch
    // now, because they jump or lie on the floor, don't count.
    static Player* ChoosePassTarget(const Player& passer);
};

}  // namespace hc
