// The game's own tables, as far as the platform needs them. They are copies of its own: the client's registry comes and
// goes with the client, and belongs to another thread.
#pragma once

#include <filesystem>
#include <optional>

#include "client/account/FashionShopConfig.h"
#include "client/halltables/AdConfig.h"
#include "client/halltables/AwardPackDataConfig.h"
#include "client/halltables/CareerConfig.h"
#include "client/halltables/GoodsConfig.h"
#include "client/halltables/LotteryConfig.h"
#include "client/halltables/PractiseConfig.h"
#include "client/halltables/QualifyingNewerConfig.h"
#include "client/halltables/RoleLevelConfig.h"
#include "client/halltables/RoleShopConfig.h"
#include "client/halltables/TeamLevelConfig.h"
#include "client/halltables/VipPrivilegeConfig.h"
#include "matchcore/config/BaseDataConfig.h"
#include "matchcore/config/CommonConfig.h"
#include "matchcore/config/GameModeConfig.h"

namespace hc::standin {

struct Tables {
    // Throws Error for a folder without the game's tables.
    explicit Tables(const std::filesystem::path& folder);

    // A setting of the form "goods:count&goods:count".
    Amounts GoodsOfSetting(std::string_view key) const;
    // What it costs to leave that quality for the next; none at the highest.
    std::optional<Amounts> PriceAfterQuality(uint32_t quality) const;

    CommonConfig common;
    BaseDataConfig roles;
    GameModeConfig modes;
    GoodsConfig goods;
    AwardPackDataConfig packs;
    TeamLevelConfig teamLevels;
    RoleLevelConfig roleLevels;
    RoleShopConfig roleShop;
    CareerConfig career;
    PractiseConfig drills;
    PracticePveConfig practiceMatches;
    QualifyingNewerConfig ranks;
    FashionShopConfig fashionShop{&goods};
    LotteryConfig lottery;
    VipPrivilegeConfig vip;
    AdConfig adverts;
};

}  // namespace hc::standin
