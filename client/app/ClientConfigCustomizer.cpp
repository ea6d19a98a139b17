#include "client/app/ClientConfigCustomizer.h"

#include "base/ParseNumber.h"
#include "base/Text.h"
#include "client/app/GlobalConst.h"
#include "headless/Md5.h"
#include "matchcore/config/AIConfig.h"
#include "matchcore/config/ActionTuningConfigs.h"
#include "matchcore/config/AnimationSampleManager.h"
#include "matchcore/config/AttrDataConfig.h"
#include "matchcore/config/AttrNameConfig.h"
#include "matchcore/config/BGMConfig.h"
#include "matchcore/config/BadgeAttrConfig.h"
#include "matchcore/config/BaseDataConfig.h"
#include "matchcore/config/BodyInfoListConfig.h"
#include "matchcore/config/CommonConfig.h"
#include "matchcore/config/ConfigManager.h"
#include "matchcore/config/DebugConfig.h"
#include "matchcore/config/FashionConfig.h"
#include "matchcore/config/FightingCapacityConfig.h"
#include "matchcore/config/GameMatchConfig.h"
#include "matchcore/config/GameModeConfig.h"
#include "matchcore/config/GoalShowConfig.h"
#include "matchcore/config/HedgingConfig.h"
#include "matchcore/config/KeySettingConfig.h"
#include "matchcore/config/MassBallRefreshConfig.h"
#include "matchcore/config/MatchConfigs.h"
#include "matchcore/config/MatchMsgConfig.h"
#include "matchcore/config/MatchPointsConfig.h"
#include "matchcore/config/MsgCouplingConfig.h"
#include "matchcore/config/NPCDataConfig.h"
#include "matchcore/config/RoleShapeConfig.h"
#include "matchcore/config/SceneConfig.h"
#include "matchcore/config/SceneInfoConfig.h"
#include "matchcore/config/SkillConfig.h"
#include "matchcore/config/TalentConfig.h"
#include "matchcore/flights/ShootSolutionManager.h"

namespace hc {

namespace {

// "0.9,0.5,0.1": what is missing or no number counts as 0.
Colour ReadColour(std::string_view text) {
    const auto parts = Split(text, ',');
    const auto part = [&](size_t i) { return i < parts.size() ? ParseOr<float>(parts[i]) : 0.0f; };
    return {part(0), part(1), part(2), 1};
}

// "12&14": when the challenge opens and closes. A text that doesn't say so must not stop the settings behind it.
void ReadChallengeTimes(const std::string& text) {
    const auto parts = Split(text, '&');
    const auto open = ParseNumber<uint32_t>(parts[0]);
    const auto close = parts.size() > 1 ? ParseNumber<uint32_t>(parts[1]) : std::nullopt;
    if (!open || !close) Debug::LogErrorFormat("gChallengePVPOpenTime2 is not \"open&close\": \"{0}\"", text);
    GlobalConst::CHALLENGE_OPEN = open && close ? *open : 0;
    GlobalConst::CHALLENGE_CLOSE = open && close ? *close : 0;
}

}  // namespace

// The order inside a group is the order of parsing.
void ClientConfigCustomizer::RegisterConfigs(ConfigManager& manager) {
    mMgr = &manager;
    using enum EnumConfigGroup;
    manager.RegisterConfig<CommonConfig>(Pre);
    manager.RegisterConfig<MsgCouplingConfig>(Pre);

    manager.RegisterConfig<RoleShapeConfig>(Common);
    manager.RegisterConfig<NPCDataConfig>(Common);
    manager.RegisterConfig<AttrNameConfig>(Common);
    manager.RegisterConfig<SkillConfig>(Common);
    manager.RegisterConfig<FashionConfig>(Common);
    manager.RegisterConfig<GameModeConfig>(Common);
    manager.RegisterConfig<BaseDataConfig>(Common);

    manager.RegisterConfig<TalentConfig>(Hall);
    manager.RegisterConfig<BadgeAttrConfig>(Hall);
    manager.RegisterConfig<GoalShowConfig>(Hall);
    manager.RegisterConfig<SceneInfoConfig>(Hall);
    manager.RegisterConfig<BGMConfig>(Hall);

    manager.RegisterConfig<SceneConfig>(Match);
    manager.RegisterConfig<PhRegainConfig>(Match);
    manager.RegisterConfig<AttrDataConfig>(Match);
    manager.RegisterConfig<AIConfig>(Match);
    manager.RegisterConfig<StealConfig>(Match);
    manager.RegisterConfig<SpecialActionConfig>(Match);
    manager.RegisterConfig<ArticleStrengthConfig>(Match);
    manager.RegisterConfig<ReboundAttrConfig>(Match);
    manager.RegisterConfig<BodyInfoListConfig>(Match);
    manager.RegisterConfig<DebugConfig>(Match);
    manager.RegisterConfig<FightingCapacityConfig>(Match);
    manager.RegisterConfig<GameMatchConfig>(Match);
    manager.RegisterConfig<HedgingConfig>(Match);
    manager.RegisterConfig<MatchMsgConfig>(Match);
    manager.RegisterConfig<MatchPointsConfig>(Match);
    manager.RegisterConfig<ShootSolutionManager>(Match);
    manager.RegisterConfig<AnimationSampleManager>(Match);
    manager.RegisterConfig<KeySettingConfig>(Match);
    manager.RegisterConfig<MassBallRefreshConfig>(Match);
    manager.RegisterConfig<AnimationBlendConfig>(Match);
}

ConfigContent ClientConfigCustomizer::LoadText(const std::string& fileName) {
    IConfigFiles& files = configBundle ? *configBundle : m_resources;
    std::optional<std::string> content = files.LoadConfig(fileName);
    if (!content) {
        Debug::LogErrorFormat("file is not exist:{0}", fileName);
        return {};
    }
    std::string md5 = Md5Text(*content);
    return {std::move(content), std::move(md5)};
}

void ClientConfigCustomizer::Clear() {
    m_resources.ClearConfigCache();
    configBundle.reset();
}

void ClientConfigCustomizer::OnComplete() {
    const auto& common = *mMgr->TryGetConfig<CommonConfig>();
    GlobalConst::DIAMOND_ID = common.GetUInt("gDiamondGoodsID");
    GlobalConst::GOLD_ID = common.GetUInt("gGoldGoodsID");
    GlobalConst::HONOR_ID = common.GetUInt("gHonorGoodsID");
    GlobalConst::HP_ID = common.GetUInt("gHpGoodsID");
    GlobalConst::TEAM_EXP_ID = common.GetUInt("gTeamExpGoodsID");
    GlobalConst::ROLE_EXP_ID = common.GetUInt("gRoleExpGoodsID");
    GlobalConst::PRESTIGE_ID = common.GetUInt("gPrestigeGoodsID");
    GlobalConst::REPUTATION_ID = common.GetUInt("gReputationID");
    for (size_t i = 0; i < GlobalConst::QUALITY_COLOR.size(); ++i) {
        GlobalConst::QUALITY_COLOR[i] = ReadColour(common.GetString(Format("gQualityColor{0}", i + 1)));
    }
    GlobalConst::IS_GUIDE = common.GetUInt("gEnableGuide") == 1;
    GlobalConst::IS_DEBUG_START_GUIDE = common.GetUInt("gEnableDebugStartGuide") == 1;
    GlobalConst::IS_FASHION_OPEN = common.GetUInt("gFashionOpen");
    GlobalConst::IS_ENABLE_TALKING_DATA = common.GetUInt("gEnableTalkingData") == 1;
    ReadChallengeTimes(common.GetString("gChallengePVPOpenTime2"));
    GlobalConst::QUALIFYING_TIMES = common.GetUInt("gQualifyingTimes");
    GlobalConst::GShOOTSEQUENCE = common.GetString("gShootSequence");
    GlobalConst::GPRACRICECD = common.GetUInt("gPracticeCD");
    GlobalConst::MAX_QUALITY_NUM = common.GetUInt("gMaxQualityNum");
    GlobalConst::PVP_VALID_LATENCY = common.GetUInt("gPVPValidLatency");
    GlobalConst::SHOOTCARD_DIAMOND = common.GetString("gShootCardDiamond");
    ApplyMatchSettings();
}

}  // namespace hc
