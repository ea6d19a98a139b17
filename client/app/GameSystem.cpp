#include "client/app/GameSystem.h"

#include "client/app/EngineFramework.h"
#include "client/common/QualityManager.h"
#include "client/common/ServerTime.h"
#include "client/common/TagDef.h"
#include "client/common/Texts.h"
#include "client/hud/input/InputReader.h"
#include "client/platform/voice/HollinVoice.h"
#include "client/practice/guide/GuideSystem.h"
#include "client/resources/bundles/CDynamicLoader.h"
#include "client/script/LuaComponent.h"
#include "client/script/LuaMgr.h"
#include "client/script/LuaScriptMgr.h"
#include "client/session/Client.h"
#include "client/session/NetworkManager.h"
#include "client/ui/NativePopups.h"
#include "client/views/MatchView.h"
#include "matchcore/config/ConfigManager.h"
#include "stage/objects/World.h"
#include "stage/play/Preferences.h"
#include "stage/sound/AudioListener.h"
#include "stage/touch/UICamera.h"
#include "stage/widgets/Panel.h"

namespace hc {

namespace {

constexpr int kAboveAll = 12;  // sorting order; questions about a lost connection have 11 (Prompts.cpp)

// Notifies the scripts of a loaded scene. Script errors are ignored, since they must not affect the client.
void TellScriptsOfScene(int level) {
    try {
        CallScript("OnLevelWasLoaded", level);
        if (LuaScriptMgr* const host = LuaScriptMgr::Instance()) host->OnLevelLoaded(level);
    } catch (const ScriptError&) {
    }
}

}  // namespace

GameSystem::GameSystem() = default;
GameSystem::~GameSystem() = default;

void GameSystem::Start() {
    mClient = std::make_unique<Client>();
    mNetworkManager = std::make_unique<NetworkManager>();

    QualityManager::FPS();

    LuaMgr::Instance().Init();

    AudioListener::set_volume(static_cast<float>(Preferences::Instance().GetInt("Audio", 1)));

    // Loads these tables synchronously, because the login screen needs their texts and settings immediately.
    ConfigManager::Instance().LoadGroup(EnumConfigGroup::Pre);
    ConfigManager::Instance().ParseGroupSync(EnumConfigGroup::Pre);
}

// Quits the game if the player presses Escape, or a phone's back key, a second time while the tip is shown. While he
// types, the key has no effect, just as a phone's keyboard keeps the back key to itself.
void GameSystem::ReadBackKey(const StageTime& time) {
    const TouchInput& input = TouchInput::Instance();
    if (!input.WasPressed(Key::Escape) || input.wantsText) return;
    if (time.realNow < m_quitTipEnd) {
        World::Instance().wantsToQuit = true;
        return;
    }
    m_quitTipEnd = time.realNow + TipWithTween::kSeconds;
    const LuaComponent* const tip = CommonFunction::ShowTip(CommonFunction::GetConstString("QUIT_AGAIN"));
    if (!tip) return;
    tip->object().tag = Tag(TagDef::CrossScene);  // otherwise a match that begins would remove it
    if (Panel* const panel = tip->object().GetComponent<Panel>()) panel->sortingOrder = kAboveAll;
}

void GameSystem::Update(const StageTime& time) {
    ServerTime::Instance().Advance(time.realDelta);
    ReadBackKey(time);

    // Reads the input first, so that it is sent in this frame.
    if (UICamera* const widgets = UICamera::Current()) widgets->Dispatch();
    ReadMatchInput(mClient->mCurMatch(), MatchView::Current());

    // Handles messages from the servers.
    mNetworkManager->Update(time.realSeconds());

    // Simulates the match's next steps, and updates the match's views, the screens and the sound.
    mClient->Update();

    // Unloads bundles that are no longer used.
    Loader::CDynamicLoader::Instance().OnUpdate();

    // Updates all chunks (QXChunk.h), which include the scripts' objects.
    QXChunk::sUpdate(time.seconds());

    // Does nothing, since we don't have this voice service (HollinVoice.h).
    HollinVoiceMgr::Instance().Update();
}

void GameSystem::LateUpdate(const StageTime& time) {
    // Updates the match's views.
    mClient->LateUpdate();

    // Updates the guides that lead a new player through the hall.
    if (mClient->bStartGuide) GuideSystem::Instance().Update();

    // Runs the late update of all chunks.
    QXChunk::sLateUpdate(time.seconds());
}

void GameSystem::FixedUpdate(const StageTime& time) {
    QXChunk::sFixUpdate(time.seconds());
}

void GameSystem::OnLevelWasLoaded(int level) {
    mClient->OnLevelWasLoaded(level);
    TellScriptsOfScene(level);
}

void GameSystem::Exit() {
    mClient->Exit();
    mNetworkManager->Exit();
    if (mEngineFramework) mEngineFramework->Destroy();
}

void GameSystem::Destroy() {
    mClient.reset();
    mNetworkManager.reset();
}

}  // namespace hc
