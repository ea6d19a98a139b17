// The game's tables that the platform needs. The stand-ins load their own copies, because the client's ConfigManager
// belongs to another thread, and ends with the client.
#pragma once

#include <filesystem>
#include <optional>

#include "client/account/FashionShopConfig.h"
#include "client/halltables/AdConfig.h"
#include "client/halltables/AwardPackDataConfig.h"
#include "client/halltables/CareerConfig.h"
#include "client/halltables/FunctionConditionConfig.h"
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
#include "matchcore/config/MatchMsgConfig.h"
#include "matchcore/config/NPCDataConfig.h"

namespace hc::standin {

struct Tables {
    // Throws Error if the folder doesn't have the game's tables. Logs an error if RoleBase lacks a player of RoleShop.
    explicit Tables(const std::filesystem::path& folder);

    // Parses a setting of the form "goods:count&goods:count".
    Amounts GoodsOfSetting(std::string_view key) const;
    // Returns the price of raising a role from this quality to the next; nullopt for the highest quality.
    std::optional<Amounts> QualityUpgradePrice(uint32_t quality) const;

    CommonConfig common;
    BaseDataConfig roles;
    NPCDataConfig computers;
    GameModeConfig modes;
    MatchMsgConfig quickMessages;
    FunctionConditionConfig features;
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
