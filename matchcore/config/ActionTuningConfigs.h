// Small tables that tune single actions: the timing bar of a shot, how stamina recovers, when computer players jump for
// a rebound, how easily the ball can be stolen, which clips a position or a role plays instead of others, and how long
// two clips blend.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "base/NameMap.h"
#include "base/OrderedMap.h"
#include "matchcore/config/ConfigBase.h"
#include "matchcore/config/CoreConst.h"
#include "matchcore/terms/PlayerStateType.h"
#include "schema/core/Enums.h"

namespace hc {

// The timing bar for the shots of one position, such as centre. It starts just after the wind-up, and runs until the
// ball leaves the hand.
struct ArticleStrength {
    struct Section {
        IM::Number end_time;   // share of the bar's time at which the section ends
        uint32_t section = 0;  // index of the section's colour: 1 red, 2 yellow, 3 green
        IM::Number value;      // added to the success rate of the shot if the button is released in this section
        std::string tip_icon;
    };

    core::PositionType position{};
    std::vector<Section> sections;
};

class ArticleStrengthConfig : public ConfigBase {
public:
    ArticleStrengthConfig();
    // Returns nullptr for a position without a timing bar.
    const ArticleStrength* GetConfig(core::PositionType position) const { return configs.Find(position); }

    OrderedMap<core::PositionType, ArticleStrength> configs;

private:
    void ReadConfigTxt(std::string_view text);
};

class PhRegainConfig : public ConfigBase {
public:
    // The recovery for a range of stamina: from value1 to below value2, both as shares of the maximum.
    struct PhStage {
        IM::Number stage, value1, value2;
        IM::Number regain;  // stamina regained per second
    };

    PhRegainConfig();

    OrderedMap<IM::Number, PhStage> stages;  // the first stage whose range contains the stamina applies

private:
    void ReadConfigTxt(std::string_view text);
};

class ReboundAttrConfig : public ConfigBase {
public:
    struct ReboundAttr {
        IM::Number maxHeight, minHeight;  // metres; computer players don't jump for a ball below minHeight
        IM::Number reboundHeightScale;    // a ball at or above maxHeight is caught at maxHeight times this factor
        IM::Number ballHeightScale;       // a ball below maxHeight is caught at its present height times this factor
    };

    ReboundAttrConfig();
    // Returns nullptr, and logs an error, for a position without a row.
    const ReboundAttr* GetReboundAttr(core::PositionType position) const;

    OrderedMap<core::PositionType, ReboundAttr> reboundAttrs;

private:
    void ReadConfigTxt(std::string_view text);
};

class StealConfig : public ConfigBase {
public:
    StealConfig();
    // Returns the factor for the rate of a steal while the ball holder is in `state`. With 0, no steal can succeed.
    IM::Number GetRatio(PlayerStateType state) const;

    OrderedMap<PlayerStateType, IM::Number> ratios;

private:
    void ReadConfigTxt(std::string_view text);
};

class SpecialActionConfig : public ConfigBase {
public:
    using Actions = NameMap<Name>;  // original clips, each with the clip to play instead

    SpecialActionConfig();
    // Returns nullptr, and logs an error, for a position without rows.
    const Actions* GetPositionActions(core::PositionType position) const;
    // Returns nullptr for a role without rows.
    const Actions* GetRoleActions(uint32_t roleID) const;

    OrderedMap<core::PositionType, Actions> positionAction;
    OrderedMap<uint32_t, Actions> roleAction;

private:
    void ReadPositionAction(std::string_view text);
    void ReadRoleAction(std::string_view text);
};

class AnimationBlendConfig : public ConfigBase {
public:
    struct Item {
        Name fromClip, toClip;
        IM::Number length = CoreConst::CROSS_FADE_LENGTH;
    };

    AnimationBlendConfig();
    // Returns the blend time in seconds. A pair of clips without a row has CROSS_FADE_LENGTH.
    IM::Number GetLength(Name fromClip, Name toClip) const;

    std::vector<Item> m_configs;  // only the first row for a pair of clips counts

private:
    void ReadConfig(std::string_view text);
};

}  // namespace hc
