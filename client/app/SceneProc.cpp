/*
 * Runs when a scene with this component starts, and then watches for a pending team upgrade.
 * Creation ensures that EngineFramework exists; Init() then notes the active scene, on which the
 * sound and the popup depend. The request is the flag showTeamUpgrade of UIManager: it is checked
 * once in Init() and in each later frame until CheckTeamUpgrade() clears it.
 */
#include "client/app/SceneProc.h"

#include "client/account/MainPlayer.h"
#include "client/app/EngineFramework.h"
#include "client/common/ClientStatus.h"
#include "client/common/GlobalConst.h"
#include "client/halltables/TeamLevelConfig.h"
#include "client/script/LuaScriptMgr.h"
#include "client/ui/Screens.h"
#include "client/ui/UIManager.h"
#include "client/ui/audio/AudioManager.h"
#include "matchcore/config/ConfigManager.h"
#include "stage/play/Scenes.h"
#include "stage/widgets/Panel.h"

namespace hc {

namespace {

constexpr int kTeamUpgradeDepth = 100;

// Only the first call starts the login music. When "Startup" is loaded again, the audio is already
// initialised, so just the settings are applied.
void SwitchSoundOn() {
    AudioManager& audio = AudioManager::Instance();
    if (audio.m_bInited) return audio.UpdateByAudioSettings();
    audio.Init();
    audio.PlayTrack("UIBgm/Loginbgm");
}

// Returns whether the hall is only loaded in passing, because the player restarts the match that he has just played.
bool IsRestartingMatch() {
    const LuaTable scene = ScriptTable("Scene");
    const LuaTable params = scene ? scene["params"].table() : LuaTable();
    if (!params) return false;
    // A value that is missing or no boolean counts as false, so boolean() is tested before it is
    // dereferenced.
    const LuaValue reStart = params["reStart"];
    return reStart.boolean() && *reStart.boolean();
}

void ShowTeamUpgrade(UIManager& screens) {
    SceneObject* const popup = CommonFunction::InstantiateObject("Prefab/GUI/TeamUpgradePopup", &screens.BasePanel());
    if (popup) PartOf<Panel>(*popup, ".").depth = kTeamUpgradeDepth;
    // The scripts are told even if the popup couldn't be created, since the red dots don't depend
    // on it.
    for (const char* dot : {"Role", "Squad", "RoleDetail"}) CallScript("UpdateRedDotHandler.MessageHandler", dot);
}

}  // namespace

void SceneProc::OnCreated() {
    // Called only for its side effect of creating the component.
    EngineFramework::Instance();
}

void SceneProc::Init() {
    curScene = Scenes::Instance().active();
    if (curScene == GlobalConst::SCENE_STARTUP) SwitchSoundOn();
    CheckTeamUpgrade();
}

void SceneProc::OnUpdate(const StageTime& time) {
    const UIManager* const screens = UIManager::Current();
    if (ClientStatus::Instance().IsApplicationRestart || !screens || !screens->showTeamUpgrade) return;
    // Shows the team's upgrade only after the player has closed the popup with his awards.
    if (!World::Instance().Find("GoodsAcquirePopup(Clone)")) CheckTeamUpgrade();
}

void SceneProc::CheckTeamUpgrade() const {
    UIManager* const screens = UIManager::Current();
    if (!screens || !screens->showTeamUpgrade || curScene != GlobalConst::SCENE_HALL || IsRestartingMatch()) return;
    // Cleared before the table is asked, so that a level that unlocks nothing isn't looked up
    // again in each frame. The early return above leaves the flag set, so a restarted match only
    // postpones the popup.
    screens->showTeamUpgrade = false;
    if (ConfigManager::GetConfig<TeamLevelConfig>()->GetUnLockdata(MainPlayer::Instance().Level()))
        ShowTeamUpgrade(*screens);
}

}  // namespace hc
