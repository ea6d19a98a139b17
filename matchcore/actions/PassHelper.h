// Whom a pass goes to when nobody chose a receiver.
#pragma once

namespace hc {

class Player;

struct PassHelper {
    // The team-mate nearest to where the passer looks, among those who are free to catch; or none.
    static Player* ChoosePassTarget(const Player& passer);
};

}  // namespace hc
