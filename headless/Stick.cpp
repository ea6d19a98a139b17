/*
 * Turns the way from a player to a point into one of the numbered stick directions.
 */
#include "headless/Stick.h"

#include <algorithm>

#include "matchcore/players/Player.h"
#include "matchcore/terms/MatchUtils.h"

namespace hc {

InputDirection StickTowards(const Player& player, const IM::Vector3& point) {
    const IM::Vector3 way = MatchUtils::HorizonalNormalized(point, player.position());
    // Direction 23 becomes 22, since Stick would turn it into 24, which means no movement.
    return Stick(std::min(MatchUtils::AngleToDir(IM::Vector3::FromToAngle(IM::Vector3::forward, way)), 22));
}

}  // namespace hc
