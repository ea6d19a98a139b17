// Where players, balls and targets are placed: at the tip-off, at the beginning of an attack, and in each special
// mode. One small file for each set of points.
#pragma once

#include <vector>

#include "matchcore/config/ConfigBase.h"
#include "matchcore/fixmath/Transform.h"

namespace hc {

class MatchPointsConfig : public ConfigBase {
public:
    MatchPointsConfig();

    using Points = std::vector<IM::Transform>;

    struct {
        IM::Transform transform;
    } ThreePTCenter, FreeThrowCenter;
    struct {
        Points defenses_transform, offenses_transform;
    } BeginPos, TipOffPos;
    struct {
        Points npc_transforms;
    } BlockStormPos;
    struct {
        IM::Transform npc_transform, mainRole_transform;
    } GrabPointPos, MassBallPos;
    struct {
        Points balls_transform, zones_transform;
        IM::Transform npc_transform, mainRole_transform;
    } GrabZonePos;
    struct {
        IM::Transform npc1_transform, npc2_transform, mainRole1_transform, mainRole2_transform;
        IM::Transform ball_transform, move1_transform, move2_transform;
    } PractiseMovePos;
    struct {
        Points shoots_transform;
        IM::Transform mainRole_transform, npc_transform;
    } ReboundStormPos;
    struct {
        IM::Transform attacker_transform, defense0_transform, defense1_transform;
    } TwoDefenderPos;
};

}  // namespace hc
