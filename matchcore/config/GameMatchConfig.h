// Data that all matches share: the dimensions of the court, and for each body type the speeds of players and the key
// frames of their clips. There are also a few descriptions of matches.
//
// All files are XML. The root element must come first, without a declaration or a comment before it.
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

// The dimensions of the court in metres. The origin is the middle of its centre line; x points across the court, z
// towards the basket.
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
    // Speeds in metres per second; only turningSpeed is in radians per second. The clips for moving were made for these
    // speeds.
    IM::Number initWithOutRunSpeed, initWithRunSpeed;
    IM::Number initWithOutRushSpeed, initWithRushSpeed;
    IM::Number initDefenseSpeed;
    IM::Number initBackToBackSpeed;
    IM::Number turningSpeed;
    IM::Number speedPassBall;
    NameMap<AnimFamily> animItemAttrs;  // by action family, such as "Dunk_Near"
};

class GameMatchConfig : public ConfigBase {
public:
    GameMatchConfig();
    ~GameMatchConfig() override;

    GroundData groundData;
    std::array<PlayerAttributes, 2> playerAttributes;  // body types 1 and 2
    std::shared_ptr<const GameMatchData> gameMatchData;
    // Contains only the match of the last file, because this map is cleared before each file is read.
    OrderedMap<core::MatchType, std::shared_ptr<const GameMatchData>> gameMatchDatas;

private:
    void ReadPlayGround(std::string_view text);
    void ReadPlayerAttributes(std::string_view text, PlayerAttributes& attributes);
    void ReadMatch(std::string_view text, bool isCommon);
};

}  // namespace hc
