#include "client/app/ClientConfigCustomizer.h"

#include "base/ParseNumber.h"
#include "base/Text.h"
#include "client/app/GlobalConst.h"
#include "headless/Md5.h"
#include "matchcore/config/CommonConfig.h"
#include "matchcore/config/ConfigManager.h"
#include "matchcore/config/MatchConfigs.h"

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

// All of the client's tables are the match engine's so far.
void ClientConfigCustomizer::RegisterConfigs(ConfigManager& manager) {
    mMgr = &manager;
    RegisterMatchConfigs(manager);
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
