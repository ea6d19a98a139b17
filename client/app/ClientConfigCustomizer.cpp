/*
 * Connects the configuration manager to the client: it registers the client's tables, supplies the
 * text of each configuration file, and copies common settings into GlobalConst. RegisterConfigs()
 * must come first, because OnComplete() uses the manager that it stores. OnComplete() also needs
 * CommonConfig to be loaded already. Clear() releases both sources from which LoadText() reads.
 */
#include "client/app/ClientConfigCustomizer.h"

#include "base/ParseNumber.h"
#include "base/PlainNumber.h"
#include "base/Text.h"
#include "base/digest/Md5.h"
#include "client/app/ClientTables.h"
#include "client/common/GlobalConst.h"
#include "client/common/Scheduler.h"
#include "client/resources/bundles/StartupBundles.h"
#include "client/resources/loader/CLoaderHelper.h"
#include "matchcore/config/CommonConfig.h"
#include "matchcore/config/ConfigManager.h"
#include "matchcore/engine/RegisterMatchConfigs.h"

namespace hc {

namespace {

// Parses an RGB colour such as "0.9,0.5,0.1". A component that is missing or isn't a number counts as 0.
Colour ReadColour(std::string_view text) {
    const auto parts = Split(text, ',');
    // Checks the index first, so a short text is no error: "0.9,0.5" gives red 0.9, green 0.5 and
    // blue 0. The alpha value is always 1.
    const auto part = [&](size_t i) { return i < parts.size() ? ParseOr<float>(PlainNumber(parts[i])) : 0.0f; };
    return {part(0), part(1), part(2), 1};
}

// Parses the hours at which the challenge opens and closes, such as "12&14". A malformed text is only logged, since an
// exception would skip the settings after it.
void ReadChallengeTimes(const std::string& text) {
    const auto parts = Split(text, '&');
    const auto open = ParseNumber<uint32_t>(parts[0]);
    const auto close = parts.size() > 1 ? ParseNumber<uint32_t>(parts[1]) : std::nullopt;
    if (!open || !close) Debug::LogErrorFormat("gChallengePVPOpenTime2 is not \"open&close\": \"{0}\"", text);
    GlobalConst& global = GlobalConst::Instance();
    // Both hours are set or neither is. "12" alone gives 0 and 0, not 12 and 0, so that no
    // half-valid period remains.
    global.CHALLENGE_OPEN = open && close ? *open : 0;
    global.CHALLENGE_CLOSE = open && close ? *close : 0;
}

}  // namespace

void ClientConfigCustomizer::RegisterConfigs(ConfigManager& manager) {
    mMgr = &manager;
    RegisterClientTables(manager);
}

void ClientConfigCustomizer::StartCoroutine(Routine routine) {
    // Hands the routine over to the shared scheduler. This object keeps no handle with which it
    // could stop the routine.
    Scheduler::Instance().StartRoutine(std::move(routine));
}

ConfigContent ClientConfigCustomizer::LoadText(const std::string& fileName) {
    // A borrowed pointer, which is used only within this call, since Clear() resets its owner.
    // While the bundle exists it is the only source: a file that it lacks isn't looked up in the
    // loader.
    const AssetBundle* const package = StartupBundles::Instance().configBundle.get();
    const Loaded<TextAsset> file =
        package ? package->LoadText(fileName)
                : Loader::CLoaderHelper::Instance().GetConfigByName(fileName, ResourceTag::etConfigRes);
    if (!file) {
        Debug::LogErrorFormat("file is not exist:{0}", fileName);
        // A missing file is reported as empty content and not as an exception, so the caller has
        // to cope with an empty text.
        return {};
    }
    // The digest is taken from exactly the text that is returned, so it changes whenever the text
    // does.
    return {file->text, Md5Text(file->text)};
}

void ClientConfigCustomizer::Clear() {
    Loader::CLoaderHelper::Instance().ClearConfigCache(false, false);
    StartupBundles::Instance().configBundle.reset();
}

void ClientConfigCustomizer::OnComplete() {
    GlobalConst& global = GlobalConst::Instance();
    // Dereferenced without a check, so CommonConfig must be registered and loaded by now.
    const auto& common = *mMgr->TryGetConfig<CommonConfig>();
    global.DIAMOND_ID = common.GetUInt("gDiamondGoodsID");
    global.GOLD_ID = common.GetUInt("gGoldGoodsID");
    global.HONOR_ID = common.GetUInt("gHonorGoodsID");
    global.HP_ID = common.GetUInt("gHpGoodsID");
    global.TEAM_EXP_ID = common.GetUInt("gTeamExpGoodsID");
    global.ROLE_EXP_ID = common.GetUInt("gRoleExpGoodsID");
    global.PRESTIGE_ID = common.GetUInt("gPrestigeGoodsID");
    global.REPUTATION_ID = common.GetUInt("gReputationID");
    for (size_t i = 0; i < global.QUALITY_COLOR.size(); ++i) {
        // The settings count from 1 and the array from 0: element 0 comes from "gQualityColor1".
        global.QUALITY_COLOR[i] = ReadColour(common.GetString(Format("gQualityColor{0}", i + 1)));
    }
    // Only the value 1 turns this on. Any other number counts as off.
    global.IS_GUIDE = common.GetUInt("gEnableGuide") == 1;
    global.IS_DEBUG_START_GUIDE = common.GetUInt("gEnableDebugStartGuide") == 1;
    global.IS_FASHION_OPEN = common.GetUInt("gFashionOpen");
    global.IS_ENABLE_TALKING_DATA = common.GetUInt("gEnableTalkingData") == 1;
    ReadChallengeTimes(common.GetString("gChallengePVPOpenTime2"));
    global.QUALIFYING_TIMES = common.GetUInt("gQualifyingTimes");
    global.GShOOTSEQUENCE = common.GetString("gShootSequence");
    global.GPRACRICECD = common.GetUInt("gPracticeCD");
    global.MAX_QUALITY_NUM = common.GetUInt("gMaxQualityNum");
    global.PVP_VALID_LATENCY = common.GetUInt("gPVPValidLatency");
    global.SHOOTCARD_DIAMOND = common.GetString("gShootCardDiamond");
    ApplyMatchSettings();
}

}  // namespace hc
