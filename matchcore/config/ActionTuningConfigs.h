// Six small tables that tune single actions of play: the timing bar of a shot, how stamina comes back, when computer
// players jump for a rebound, who can be robbed of the ball, clips that a position or a role plays in place of
// others, and how long two clips blend.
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

// The timing bar of one court position, from the start of the wind-up to the release.
struct ArticleStrength {
    struct Section {
        IM::Number end_time;   // share of the wind-up at which the section ends
        uint32_t section = 0;  // its colour
        IM::Number value;      // added to the rate of a shot released here
        std::string tip_icon;
    };

    core::PositionType position{};
    std::vector<Section> sections;
};

class ArticleStrengthConfig : public ConfigBase {
public:
    ArticleStrengthConfig();
    // None for a position without a bar.
    const ArticleStrength* GetConfig(core::PositionType position) const { return configs.Find(position); }

    OrderedMap<core::PositionType, ArticleStrength> configs;

private:
    void ReadConfigTxt(std::string_view text);
};

class PhRegainConfig : public ConfigBase {
public:
    // Serves while stamina / its maximum is at least value1 and below value2.
    struct PhStage {
        IM::Number stage, value1, value2;
        IM::Number regain;  // stamina a second
    };

    PhRegainConfig();

    OrderedMap<IM::Number, PhStage> stages;  // the first that fits counts

private:
    void ReadConfigTxt(std::string_view text);
};

class ReboundAttrConfig : public ConfigBase {
public:
    struct ReboundAttr {
        IM::Number maxHeight, minHeight;  // of a ball worth jumping for
        IM::Number reboundHeightScale;    // of the highest ball, where the hand meets it
        IM::Number ballHeightScale;       // of a lower ball
    };

    ReboundAttrConfig();
    // None, with an error in the log, for a position without a row.
    const ReboundAttr* GetReboundAttr(core::PositionType position) const;

    OrderedMap<core::PositionType, ReboundAttr> reboundAttrs;

private:
    void ReadConfigTxt(std::string_view text);
};

class StealConfig : public ConfigBase {
public:
    StealConfig();
    // Factor of a steal's rate while the ball's holder is in a state. Zero: he can't be robbed.
    IM::Number GetRatio(PlayerStateType state) const;

    OrderedMap<PlayerStateType, IM::Number> ratios;

private:
    void ReadConfigTxt(std::string_view text);
};

class SpecialActionConfig : public ConfigBase {
public:
    using Actions = NameMap<Name>;  // original clip to special clip

    SpecialActionConfig();
    // None, with an error in the log, for a position without rows.
    const Actions* GetPositionActions(core::PositionType position) const;
    // None for a role without rows.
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
    // Seconds; the usual length for a pair that has no row.
    IM::Number GetLength(Name fromClip, Name toClip) const;

    std::vector<Item> m_configs;  // the first of a pair counts

private:
    void ReadConfig(std::string_view text);
};

}  // namespace hc
