// The rules that are the same in every match: the shape of the court, how players of each body type move, and where in
// their clips things happen. It also holds a few descriptions of matches.
//
// All files are XML and begin with their root element: in front of it stands neither a declaration nor a comment.
#pragma once

#include <array>
#include <memory>
#include <string_view>

#include "base/OrderedMap.h"
#include "matchcore/config/ConfigBase.h"
#include "matchcore/config/PlayerAnimAttribute.h"
#include "matchcore/fixmath/Vector3.h"
#include "schema/core/Enums.h"

namespace hc {

struct GameMatchData;

// The court, seen from the middle of its centre line: x across, z towards the basket.
struct GroundData {
    IM::Vector2 mHalfSize;
    IM::Number m3PointRadius;
    IM::Number m3PointBaseLine;
    IM::Vector3 mSpecialAreaHalfSize;
    IM::Number m2PointRadius;
    IM::Number mFreeThrowLane;
    IM::Vector3 mCenter;
    IM::Vector3 mBasketPos;
    IM::Vector3 mBoardSize;
};

// How players of one body type move, and the key frames of their clips.
struct PlayerAttributes {
    // Metres a second at which the clips were made.
    IM::Number initWithOutRunSpeed, initWithRunSpeed;
    IM::Number initWithOutRushSpeed, initWithRushSpeed;
    IM::Number initDefenseSpeed;
    IM::Number initBackToBackSpeed;
    IM::Number turningSpeed;
    IM::Number speedPassBall;
    NameMap<AnimFamily> animItemAttrs;  // by family: "Dunk_Near"
};

class GameMatchConfig : public ConfigBase {
public:
    GameMatchConfig();
    ~GameMatchConfig() override;

    GroundData groundData;
    std::array<PlayerAttributes, 2> playerAttributes;  // body types 1 and 2
    std::shared_ptr<const GameMatchData> gameMatchData;
    // Each file of a match begins anew, so the last one stays.
    OrderedMap<core::MatchType, std::shared_ptr<const GameMatchData>> gameMatchDatas;

private:
    void ReadPlayGround(std::string_view text);
    void ReadPlayerAttributes(std::string_view text, PlayerAttributes& attributes);
    void ReadMatch(std::string_view text, bool isCommon);
};

}  // namespace hc
