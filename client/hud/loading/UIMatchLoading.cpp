/*
 * Loads a match behind its loading screen and removes the screen when the match runs. Refresh
 * queues four coroutines, and OnUpdate starts each one after the previous has ended. The three
 * that load the match set a state at their start and another at their end, so OnUpdate notices one
 * that stopped halfway and leaves the match. Report passes the progress to the bar, the cards and
 * the server. When the awaited cards have counted to 100, the match's view takes over, and a last
 * coroutine decides when the screen goes.
 */
#include "client/hud/loading/UIMatchLoading.h"

#include <algorithm>

#include "base/Debug.h"
#include "base/Find.h"
#include "base/ParseNumber.h"
#include "client/account/MainPlayer.h"
#include "client/common/CosmeticRandom.h"
#include "client/common/GlobalConst.h"
#include "client/common/Hierarchy.h"
#include "client/common/LanguageConfig.h"
#include "client/common/Texts.h"
#include "client/halltables/QualifyingNewerConfig.h"
#include "client/halltables/RoleGradeConfig.h"
#include "client/hud/HudParts.h"
#include "client/hud/input/UController.h"
#include "client/hud/loading/ChallengeLoadingItem.h"
#include "client/net/Links.h"
#include "client/resources/ResourceLoadManager.h"
#include "client/resources/loader/CLoaderHelper.h"
#include "client/script/LuaScriptMgr.h"
#include "client/session/Client.h"
#include "client/session/login/PlatNetwork.h"
#include "client/session/match/GameMsgSender.h"
#include "client/session/match/MatchMsgCenter.h"
#include "client/session/match/TurnController.h"
#include "client/ui/SceneLoading.h"
#include "client/ui/SceneManager.h"
#include "client/ui/Screens.h"
#include "client/ui/UILoadingOld.h"
#include "client/ui/audio/AudioManager.h"
#include "client/ui/audio/MatchSoundPlayer.h"
#include "client/views/MatchView.h"
#include "client/views/court/SceneDynamicAD.h"
#include "client/views/players/PlayerModel.h"
#include "client/views/players/PlayerNames.h"
#include "client/views/preview/ModelShowItem.h"
#include "matchcore/config/CommonConfig.h"
#include "matchcore/config/ConfigManager.h"
#include "matchcore/config/SceneConfig.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/PlayerManager.h"
#include "matchcore/engine/Team.h"
#include "matchcore/players/Player.h"
#include "schema/msg/MatchEntry.h"
#include "stage/objects/World.h"
#include "stage/play/Scenes.h"
#include "stage/widgets/Depths.h"
#include "stage/widgets/Label.h"
#include "stage/widgets/Sprite.h"
#include "stage/widgets/TextureWidget.h"

namespace hc {

namespace {

using enum core::LeagueType;
using enum ResourceTag;

constexpr size_t kCardsOfSide = 3;

bool ScriptSaysYes(const LuaValues& answer) {
    // An answer with no value, or with more than one, counts as no.
    return answer.size() == 1 && answer[0].isTrue();
}

const Player* FirstHuman(const GameMatch& match) {
    // The home team comes first. The result is null if neither team has a human, so callers must
    // check it.
    const Player* const atHome = match.m_homeTeam->GetFirstRealMember();
    return atHome ? atHome : match.m_awayTeam->GetFirstRealMember();
}

// Returns the text with the rules of a match type; empty if there is none. Also empty for a normal match: players know
// its rules from the tutorial, so the screen shows a random tip instead.
std::string RulesOf(core::MatchType type) {
    const std::string key = "MATCH_RULE_" + EnumText(type);
    const bool hasOwn =
        type != core::MatchType::MT_NORMAL && ConfigManager::GetConfig<LanguageConfig>()->ContainsString(key);
    return hasOwn ? CommonFunction::GetConstString(key) : "";
}

std::vector<msg::FashionSlotProto> WornBy(const Player& player) {
    std::vector<msg::FashionSlotProto> worn;
    for (const core::FashionSlotProto& slot : player.m_roleInfo.fashion_slot_info) {
        // Slots without goods are left out, so the result may be shorter than the player's list,
        // or empty.
        if (slot.goods_id == 0) continue;
        msg::FashionSlotProto& copy = worn.emplace_back();
        copy.id = slot.id;
        copy.goods_id = slot.goods_id;
        copy.fashion_uuid = slot.fashion_uuid;
    }
    return worn;
}

// Returns a ranked score for a computer player, at most four sub-sections above or below `own`, the local player's
// grade.
uint32_t RandomScoreNear(const QualifyingNewerConfig& grades, const QualifyingNewerConfig::Grade& own) {
    // The upper bound of Range is excluded, so this draws -4 to 4. The sum is signed and wide,
    // because a low sub-section minus 4 would wrap round as an unsigned number.
    const int64_t drawn = int64_t{own.sub_section} + CosmeticRandom::Instance().Range(-4, 5);
    // The lowest sub-section is never drawn, unless it is the only one. With sub-sections 1 to 30,
    // a draw of -2 becomes 2 and a draw of 33 becomes 30. In a table with a single sub-section the
    // lower limit exceeds the upper one. std::clamp doesn't allow that; here the upper limit wins.
    const int64_t subSection =
        std::min<int64_t>(std::max<int64_t>(drawn, grades.MinSubSection() + 1), grades.MaxSubSection());
    const QualifyingNewerConfig::Grade* const grade = grades.GetGradeBySubSection(static_cast<uint32_t>(subSection));
    return grade ? grade->score : own.score;
}

}  // namespace

UIMatchLoading::UIMatchLoading() = default;
// Defined here because the unique_ptr to UILoadingOld needs the complete type to delete it.
UIMatchLoading::~UIMatchLoading() = default;

// --- life cycle

void UIMatchLoading::OnCreated() {
    match = Client::Current()->mCurMatch();
    // Without a match nothing is subscribed. Refresh then logs the error and leaves matchView
    // unset, so OnUpdate does nothing.
    if (!match) return;
    // This may still be the number of a scene. LoadScene resolves it before it loads the court.
    scene_name = match->sceneInfo->resourceId;
    // The handler captures this screen, so the subscription is kept in a member and dropped in
    // OnDestroyed.
    m_broadcasts = Links::Instance().platHandler.RegisterHandler(
        msg::MsgID::PVPLoadProgressBroadcastID, [this](const PackPtr& pack) {
            const auto broadcast = pack->Deserialize<msg::PVPLoadProgressBroadcast>();
            HandleLoadProgress(broadcast.acc_id, broadcast.progress);
        });
    // Progress that was made without a connection is reported after the reconnection.
    m_entries = PlatNetwork::Instance().onReconnected.Add([this] { SendProgress(); });
    ShowPart(BasePanel(), "UISelectRole(Clone)", false);
    const core::LeagueType league = match->leagueType();
    const core::MatchType type = match->matchType();
    // The second script function is asked only if the first one doesn't agree.
    showSpeaker = ScriptSaysYes(CallScript("RoomByTypeCtrl.CheckShowSpeaker", league, type)) ||
                  ScriptSaysYes(CallScript("RoomByTypeCtrl.CheckShowNomalSpeaker", league, type,
                                           match->m_homeTeam->GetMemberCount()));
}

void UIMatchLoading::OnStarted() {
    AdjustDepth(object(), 5000);
    AudioManager::Instance().PlaySpecifiedMusic("MatchLoading", 0);
}

void UIMatchLoading::OnDestroyed() {
    // The subscriptions go first, so no message or reconnection reaches a screen that is being
    // taken apart. Clearing the cards' list also drops their subscriptions.
    m_broadcasts = {};
    m_entries = {};
    m_loadingItems.clear();
    // When the whole application ends, there is no need to resume the client or to unload
    // anything.
    if (ClientStatus::Instance().IsApplicationExit) return;
    if (Client* const client = Client::Current()) client->set_pause(false);
    ResourceLoadManager::Instance().UnLoadResource(etUIChallengeLoading, false, false);
    ResourceLoadManager::Instance().UnLoadResource(UIResPath);
}

// --- display

void UIMatchLoading::Refresh(MatchView& view, bool simple) {
    if (!match) return Debug::LogError("GameMatch is Null in Refresh!");
    // OnUpdate idles until this is set. From now on it works through the queue.
    matchView = view;
    // Sets the loading steps first, so that the match is loaded even if a part is missing from this screen's XML
    // template.
    m_loadingQueue = {&UIMatchLoading::BuildModels, &UIMatchLoading::LoadScene, &UIMatchLoading::LoadPlayers,
                      &UIMatchLoading::LoadViews};
    // An error in the display is only logged. The steps are queued already, so the match still
    // loads.
    try {
        // Picks one of the tips 1 to 6, as the upper bound is excluded.
        const std::string tip =
            CommonFunction::GetConstString(Format("STR_LOADING_TIPS_{0}", CosmeticRandom::Instance().Range(1, 7)));
        const std::string rules = simple ? "" : RulesOf(match->matchType());
        ShowTip(rules.empty() ? tip : rules);
        simple ? ShowPlainBar(tip) : ShowCards();
    } catch (const Error& error) {
        Debug::LogError(error.what());
    }
}

void UIMatchLoading::ShowTip(const std::string& tip) {
    constexpr int kMargin = 36;
    const SceneObject& card = PartOf(object(), "Window/Middle/NarrowBase");
    Label& words = PartOf<Label>(card, "Tip");
    words.set_text(tip);
    // The text must be set before its height is read. A text 64 high gets a background of 100.
    if (auto* const ground = card.GetComponent<Sprite>()) ground->set_height(words.height() + kMargin);
}

// Shows the picture of the court, if there is one. Otherwise the template's picture stays.
void UIMatchLoading::ShowCourtPicture() {
    Loader::CLoaderHelper& loader = Loader::CLoaderHelper::Instance();
    const std::string path = "Texture/bg/" + scene_name;
    auto* const ground = GameUtils::GetComponentInChild<TextureWidget>(&object(), "Window/Bg");
    if (!ground || !loader.HasAsset(path)) return;
    // The tag is the one that OnDestroyed unloads, so the picture goes together with the screen.
    if (const auto picture = loader.LoadAsset<Texture>(path, etUIChallengeLoading, false)) ground->set_texture(picture);
}

void UIMatchLoading::ShowCards() {
    ShowCourtPicture();
    // The local player's team is shown on the left, whether it plays at home or away.
    const bool isAtHome = match->m_homeTeam->InTeam(MainPlayer::Instance().AccountID());
    const auto contendersOf = [this](const Team& team) {
        // Works on a copy, so removing players who are no contenders leaves the team itself
        // unchanged.
        std::vector<Player*> players = team.members();
        std::erase_if(players, [this](const Player* player) { return !match->IsContender(*player); });
        return players;
    };
    GenerateCards(contendersOf(isAtHome ? *match->m_homeTeam : *match->m_awayTeam), true);
    GenerateCards(contendersOf(isAtHome ? *match->m_awayTeam : *match->m_homeTeam), false);
    Debug::LogFormat("Refresh team is pvp:{0}", match->isPVP());
    if (match->leagueType() == LT_QUALIFYING) ShowGradeBadges();
    // If the player rejoins a running match, everybody else has already loaded it.
    if (!MainPlayer::Instance().inPvpJoining) return;
    // Cards that this client loads itself start at 0. The others would get no more broadcasts, so
    // they are set to 100 at once.
    for (const LoadingItem& card : m_loadingItems) card.item->set_progress(card.isLoadedHere() ? 0 : 100);
}

void UIMatchLoading::GenerateCards(const std::vector<Player*>& players, bool isMySide) {
    const auto slotAt = [&](size_t number) -> SceneObject& {
        // Slot 2 of the own side is Left/Grid/LeftItem2/ChallengeLeftItem.
        return PartOf(object(), Format("{0}/Grid/{0}Item{1}/Challenge{0}Item", isMySide ? "Left" : "Right", number));
    };
    // Hides all slots first, so those that get no player stay hidden.
    for (size_t number = 1; number <= kCardsOfSide; ++number) slotAt(number).SetActive(false);
    // Each half of the screen has three slots. A single card is in the middle slot; two cards are in the slots that are
    // nearest to the centre of the screen.
    size_t number = players.size() == 1 || (players.size() == 2 && isMySide) ? 2 : 1;
    // In ranked and regular matches without other people, the computer players' cards imitate
    // loading over a network.
    const bool passesForPeople =
        !match->isPVP() && (match->leagueType() == LT_QUALIFYING || match->leagueType() == LT_REGULAR);
    // One player takes slot 2. Two take slots 2 and 3 on the left, but 1 and 2 on the right. Three
    // fill all slots from 1.
    for (Player* player : players) {
        SceneObject& slot = slotAt(number++);
        // The XML template may have deactivated the cell or the whole grid.
        for (SceneObject* shown : {&slot, slot.parent(), slot.parent()->parent()}) shown->SetActive(true);
        auto& card = PartOf<ChallengeLoadingItem>(slot, ".");
        // Both flags must be set before FillCard, since set_ID chooses the position's sprite by
        // side.
        card.bMySide = isMySide;
        card.fake = passesForPeople && !IsOfLocalAccount(*player);
        card.set_progress(0);
        // The handler keeps the index and not a reference to the entry, because the vector may
        // move its entries as it grows.
        const size_t index = m_loadingItems.size();
        m_loadingItems.push_back(
            {card, player, false, card.onProgressOver.Add([this, index] { OnProgressOver(index); })});
        Debug::LogFormat("Generate loading item, {0} {1}", index, player->m_roleInfo.acc_id);
        try {
            FillCard(card, *player);
        } catch (const Error& error) {
            // The card stays in the list although it is incomplete, so its progress still counts
            // and the other cards are still filled.
            Debug::LogError(error.what());
        }
    }
}

void UIMatchLoading::FillCard(ChallengeLoadingItem& card, Player& player) {
    if (!player.isNPC()) {
        card.set_grade(player.m_roleInfo.grade);
    } else if (const Player* const person = FirstHuman(*match)) {
        // A computer player gets a grade near that of the first human. If the match has no human,
        // the template's grade stays.
        card.set_grade(RandomNPCRoleGrade(person->m_roleInfo.grade));
    }
    const std::string name = NameOf(player);
    // The local player's name is set in a colour of its own.
    card.set_name(player.m_name == MainPlayer::Instance().Name() ? Format("[E6BB64]{0}[-]", name) : name);
    card.set_Vip(player.m_vip);
    // Must follow set_name, because set_ID compares the role's name with the name on the card.
    card.set_ID(player.m_id());
}

uint32_t UIMatchLoading::RandomNPCRoleGrade(uint32_t baseGrade) {
    // Draws -2 to 2. The signed sum keeps a low grade from wrapping round: 1 with a draw of -2
    // gives -1, which becomes 0.
    const int64_t drawn = int64_t{baseGrade} + CosmeticRandom::Instance().Range(-2, 3);
    return static_cast<uint32_t>(
        std::clamp<int64_t>(drawn, 0, ConfigManager::GetConfig<RoleGradeConfig>()->GetMaxGrade()));
}

void UIMatchLoading::ShowGradeBadges() {
    const QualifyingNewerConfig& grades = *ConfigManager::GetConfig<QualifyingNewerConfig>();
    const uint32_t myScore = MainPlayer::Instance().QualifyingNewerScore;
    const QualifyingNewerConfig::Grade* const myGrade = grades.GetGrade(myScore);
    // Without a grade of his own there is nothing to compare with, so no card gets a badge.
    if (!myGrade) return;
    for (const LoadingItem& card : m_loadingItems) {
        const core::PlayerData& account = card.player->accountInfo;
        if (match->isPVP()) {
            card.item->ShowDanEffect(account.score, account.is_star == 1);
        } else if (myGrade->section == 1) {
            // In the first section, computer players get no random grade: every card shows the
            // local player's.
            card.item->ShowDanEffect(myScore, false);
        } else if (IsOfLocalAccount(*card.player)) {
            card.item->ShowDanEffect(myScore, account.is_star == 1);
        } else {
            card.item->ShowDanEffect(RandomScoreNear(grades, *myGrade), false);
        }
    }
}

void UIMatchLoading::ShowPlainBar(const std::string& tip) {
    // Leaves only the plain background of the window visible. The two halves with the cards lie
    // outside it and are hidden separately.
    for (SceneObject* part : PartOf(object(), "Window").children()) part->SetActive(part->name == "Bg_Simple");
    ShowPart(object(), "Left", false);
    ShowPart(object(), "Right", false);
    const SceneObject& plain = PartOf(object(), "Window/Bg_Simple");
    ShowPart(plain, "bgTex/Loading_Number", true);
    // From now on this pointer also tells the other methods that the screen shows the plain bar
    // and has no cards.
    m_simpleLoading = std::make_unique<UILoadingOld>();
    m_simpleLoading->Initialize(plain);
    if (m_simpleLoading->_tip1) m_simpleLoading->_tip1->set_text(tip);

    const CommonConfig& common = *ConfigManager::GetConfig<CommonConfig>();
    const std::string picture = match->matchType() == core::MatchType::MT_NEWPLAYER
                                    ? common.GetString("practiceLoadingBg")
                                    : ChooseLoadingBackground(common.GetString("sceneLoadingBg"), LastEntry::Fair);
    // Without a picture, the one from the template stays.
    if (picture.empty()) return Debug::LogError("The setting sceneLoadingBg names no picture with a weight.");
    if (!ShowBackgroundPicture(PartOf<TextureWidget>(plain, "bgTex"), picture)) {
        Debug::LogWarningFormat("Cant find Obj at path :Texture/bg/{0} use defalut texture", picture);
    }
}

// --- loading

void UIMatchLoading::OnUpdate(const StageTime& time) {
    if (!matchView || !m_running.done() || m_curLoadingStep == LoadingStep::eLoadingComplete) return;
    // The routine has ended, but its state still says loading, so it stopped before it could
    // report success. LoadScene does this on purpose when the wrong scene is active. BuildModels
    // sets no state, so it can't end the match.
    if (m_curLoadingStep == LoadingStep::eLoadingScene || m_curLoadingStep == LoadingStep::eLoadingPlayers ||
        m_curLoadingStep == LoadingStep::eLoadingUI) {
        return GiveUp();
    }
    if (!m_loadingQueue.empty()) {
        const Step next = m_loadingQueue.front();
        m_loadingQueue.pop_front();
        // One step at a time: the next one starts only when this routine is done.
        m_running = StartRoutine((this->*next)());
    } else if (std::ranges::none_of(m_loadingItems, [this](const LoadingItem& card) { return IsAwaited(card); })) {
        // The plain bar has no cards, so there the match is complete as soon as the queue is
        // empty.
        OnLoadingComplete();
    }
}

// Builds one model per frame, so that the screen never freezes. If a card has no model, the match's view creates one.
Routine UIMatchLoading::BuildModels() {
    // The loop keeps its place in the list over several frames, so no card may be added or removed
    // while it runs.
    for (const LoadingItem& card : m_loadingItems) {
        try {
            BuildModel(*card.item, *card.player);
        } catch (const Error& error) {
            Debug::LogError(error.what());
        }
        co_await NextFrame();
    }
}

void UIMatchLoading::BuildModel(ChallengeLoadingItem& card, Player& player) {
    ModelShowItem& preview = card.modelItem();
    // The clothes and the account must be set before card.BuildModel() below, which starts the
    // building.
    if (!player.m_roleInfo.fashion_slot_info.empty()) preview.fashion_slot_info = WornBy(player);
    preview.AutoDressUp = IsOfLocalAccount(player);
    preview.AccID = player.m_roleInfo.acc_id;
    card.BuildModel();

    const std::shared_ptr<PlayerModel> model = preview.playerModel();
    if (!model || !model->sceneObject()) return;
    model->OverridePlayer(&player);
    preview.set_ModelRotation({0, card.bMySide ? 150.0f : -117.0f, 0});
    // Makes the model invisible until the match's view sets its size.
    model->sceneObject()->transform.set_localScale(Vector3::zero);
    // The view keeps the model under the player's index, so it can find it when it sets up that
    // player.
    matchView->AddModel(model, player.index);
}

Routine UIMatchLoading::LoadScene() {
    m_curLoadingStep = LoadingStep::eLoadingScene;
    Debug::LogFormat("_LoadSceneImp: {0}", scene_name);
    // Must come before loading, because the name is also compared with the active scene
    // afterwards.
    ResolveSceneName();
    Report(5);
    co_await NextFrame();
    // Frees what is no longer used before the court needs memory.
    ResourceLoadManager::Instance().UnloadUnusedAssetsImmediately();
    co_await NextFrame();

    SceneManager& scenes = SceneManager::Instance();
    const std::shared_ptr<const SceneManager::AsyncOp> load = scenes.LoadSceneAsync(scene_name);
    while (!load->isDone) {
        // Maps the load to 5 to 35 percent of the whole: a progress of 0 gives 5, 0.5 gives 20 and
        // 1 gives 35, where the next report continues.
        Report((load->progress * 0.6f + 0.1f) * 50);
        co_await NextFrame();
    }
    while (ClientStatus::Instance().CurrentSceneState == LoadSceneState::Loading) co_await NextFrame();
    Report(35);
    co_await NextFrame();
    if (Scenes::Instance().active() != scene_name) {
        Debug::LogErrorFormat("UIChallengeLoading. Enter unexpected scene:{0} expected:{1}",
                              Scenes::Instance().active(), scene_name);
        // The state stays at eLoadingScene, which makes OnUpdate give up the match.
        co_return;
    }
    Report(37.5f);
    scenes.OnCourtLoaded();
    co_await NextFrame();

    SceneDynamicADLoadManager::Instance().LoadAD(scene_name);
    scenes.ClearLastSceneRes({etSoundBg, etUIAtlas, etUIPrefab, etUIShortSave, etUISoundClick, etUISoundLua, etDefault,
                              etUIFashionShop, etSoundEffect, etTextureBg},
                             {});
    Report(40);
    co_await NextFrame();
    co_await MatchSoundPlayer::Instance().LoadSound();
    Report(45);
    co_await NextFrame();
    Report(50);
    co_await NextFrame();
    // Without this state, OnUpdate would take the finished routine for a failed one.
    m_curLoadingStep = LoadingStep::eLoadedScene;
    Debug::Log("Loaded scene");
    scenes.SceneLoadedSetting(GlobalConst::SCENE_GAME);
}

// If the name is a number, it is the id of a row in the scene table.
void UIMatchLoading::ResolveSceneName() {
    const std::optional<uint32_t> id = ParseNumber<uint32_t>(scene_name);
    // A name that is not a number is used as it is. A number without a row is logged and stays the
    // name.
    if (!id) return;
    const core::Scene* const scene = ConfigManager::GetConfig<SceneConfig>()->GetConfig(*id);
    if (!scene) return Debug::LogErrorFormat("Can not find scene info: {0}", scene_name);
    scene_name = scene->resourceId;
}

Routine UIMatchLoading::LoadPlayers() {
    m_curLoadingStep = LoadingStep::eLoadingPlayers;
    Debug::Log("Loading character");
    co_await WaitSeconds(wait_character_load);
    const int count = match->playerMgr->GetPlayerCount();
    for (int i = 0; i < count; ++i) {
        match->Notify(&IGameMatchListener::OnPlayerBuilt, match->playerMgr->GetPlayerByIndex(i));
        // Players share the range from 50 to 80. With six players each adds 5, so the reports are
        // 55, 60 and so on up to 80. With no players the loop doesn't run, so nothing is divided
        // by zero.
        Report(50 + 30 / static_cast<float>(count) * static_cast<float>(i + 1));
        co_await NextFrame();
    }
    Report(80);
    co_await NextFrame();
    m_curLoadingStep = LoadingStep::eLoadedPlayers;
    Debug::Log("Load character.");
}

Routine UIMatchLoading::LoadViews() {
    m_curLoadingStep = LoadingStep::eLoadingUI;
    Debug::Log("Loading ui");
    co_await WaitSeconds(wait_ui_load);
    co_await matchView->Preload();
    // Sends the cards on their way to 100. OnUpdate then waits until the awaited ones have counted
    // up to it.
    Report(100);
    co_await NextFrame();
    m_curLoadingStep = LoadingStep::eLoadedUI;
}

// Leaves the match, which can't begin: a loading step has failed, and the log says why.
void UIMatchLoading::GiveUp() {
    // Stops OnUpdate, which does nothing without a view, so the match isn't given up twice.
    matchView = nullptr;
    Client::Current()->set_curClientState(ClientState::none);
    object().Destroy();
    MatchMsgCenter::Instance().GiveUp();
}

// --- progress

bool UIMatchLoading::LoadingItem::isLoadedHere() const {
    // For these players, the progress on the card comes from Report and not from a broadcast.
    return player->isNPC() || IsOfLocalAccount(*player);
}

// Returns whether this client has to wait until a card shows 100%. For other people, the server waits.
bool UIMatchLoading::IsAwaited(const LoadingItem& card) const {
    // In a match between people, a computer player's card isn't awaited, although its progress
    // comes from this client.
    return !card.isCompleted && (!match->isPVP() || IsOfLocalAccount(*card.player));
}

void UIMatchLoading::Report(float percent) {
    if (m_simpleLoading) m_simpleLoading->ShowProgress(percent / 100);
    // Kept in a member so that it can be sent again after a reconnection. The cast cuts 37.5 to
    // 37.
    m_percent = static_cast<uint32_t>(percent);
    SendProgress();
    for (const LoadingItem& card : m_loadingItems) {
        // Other people's cards move only when the server broadcasts their progress.
        if (!match->isPVP() || card.isLoadedHere()) card.item->set_progress(percent);
    }
}

void UIMatchLoading::SendProgress() const {
    if (match->isPVP()) GameMsgSender::SendPVPLoadProgress(m_percent);
}

void UIMatchLoading::HandleLoadProgress(const std::string& acc_id, uint32_t progress) {
    // Report has already set the local player's card. A broadcast that arrives late could set it
    // back to an older value.
    if (acc_id == MainPlayer::Instance().AccountID()) return;
    for (const LoadingItem& card : m_loadingItems) {
        if (card.player->m_roleInfo.acc_id == acc_id)
            card.item->set_progress(static_cast<float>(std::min(progress, 100u)));
    }
}

void UIMatchLoading::OnProgressOver(size_t index) {
    LoadingItem& card = m_loadingItems[index];
    Debug::LogFormat("OnProgressOver, {0} {1} acc_id:{2} progress:{3} isComplete:{4} ,name:{5},isPvp:{6},myAccId:{7}",
                     index, *card.player, card.player->m_roleInfo.acc_id, card.item->progress(), card.isCompleted,
                     card.player->m_name, match->isPVP(), MainPlayer::Instance().AccountID());
    // The number also comes to rest at values on the way. The card is complete only if the
    // progress that was set is 100. The displayed number doesn't decide, since a fake player's may
    // reach 100 early.
    if (IsNearlyEqual(card.item->progress(), 100)) card.isCompleted = true;
}

void UIMatchLoading::OnLoadingComplete() {
    Debug::Log("UIChallengeLoading.OnLoadingComplete");
    // Set first, so that OnUpdate can't get here a second time.
    m_curLoadingStep = LoadingStep::eLoadingComplete;
    // From now on the match shows the players' models, so the cards hide them.
    for (const LoadingItem& card : m_loadingItems) ShowPart(card.item->object(), "Model", false);
    try {
        matchView->OnLoadingComplete();
        onComplete();
    } catch (const Error& error) {
        Debug::LogError(error.what());
        // If the view or a listener fails, the match can't begin, so it is left just as after a
        // failed loading step.
        return GiveUp();
    }
    // The screen stays for now, as the match may still have to wait for others or catch up.
    StartRoutine(RemoveWhenRunning());
    Client::Current()->OnMatchLoaded();
}

Routine UIMatchLoading::RemoveWhenRunning() {
    const char* const tip = MainPlayer::Instance().inPvpJoining ? "MATCH_CATCHES_UP" : "MATCH_WAITS_FOR_OTHERS";
    // A match against the computer has nobody to wait for, so its tip stays.
    if (match->isPVP()) ShowTip(CommonFunction::GetConstString(tip));
    while (!match->running && match->curState() == MatchStateType::eNone) co_await NextFrame();
    // In the first simulation turns of a lesson, players and camera jump to their positions. This screen stays
    // until these turns are over, so the player doesn't see the jump.
    constexpr int32_t kTurnsToSetScene = 2;
    if (m_simpleLoading) SceneLoading::CoverPopups(object());  // a lesson may begin with a popup
    // Turns 0 and 1 stay covered; at turn 2 the wait ends. It also ends when time stands still,
    // since a paused lesson could otherwise keep the screen up for good.
    while (m_simpleLoading && match->curTurnID < kTurnsToSetScene && World::Instance().timeScale > 0) {
        co_await NextFrame();
    }
    bool hidesControls = false;  // true if this screen, and not a lesson, has hidden the controls
    while (TurnController::Instance().playMode() == TurnPlayMode::FastReplay) {
        hidesControls = true;
        // Repeated in every frame of the replay, so the controls stay hidden even if they appear
        // or are shown again meanwhile.
        if (matchView->m_uiController) matchView->m_uiController->set_visible(false);
        // The match has ended before the player could catch up. Removes this screen, because it would cover the result.
        if (MatchMsgCenter::Instance().serverResponsed()) {
            object().Destroy();
            co_return;
        }
        co_await NextFrame();
    }
    Debug::Log("To destroy UIChallengeLoading.");
    // Restores the controls only if the loop above has hidden them. Otherwise a lesson that starts
    // without controls would get them back.
    if (hidesControls && matchView->m_uiController)
        matchView->m_uiController->set_visible(!GlobalConst::GIS_RECORD_VEDIO_HIDE_ALL());
    object().Destroy();
    // Frees in the next frame what only this screen and the hall have used, such as the hall's music.
    ResourceLoadManager::Instance().UnloadUnusedAssetsTagList({}, true, {});
}

}  // namespace hc
