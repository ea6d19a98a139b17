// The loading screen, from the creation of a match to its first simulation turn. It loads the court, the players and
// the views' objects, one step after the other, and shows the progress on a card for each player, or on one plain bar.
// In a match with other people, each card shows that person's own progress. When this client has loaded everything, it
// asks the server to begin. When the match runs, the screen removes itself.
#pragma once

#include <deque>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "base/EnumNames.h"
#include "base/Event.h"
#include "stage/objects/Component.h"

namespace hc {

class ChallengeLoadingItem;
class GameMatch;
class MatchView;
class Player;
class UILoadingOld;

enum class LoadingStep {
    eInit,
    eLoadingScene,
    eLoadedScene,
    eLoadingPlayers,
    eLoadedPlayers,
    eLoadingUI,
    eLoadedUI,
    eLoadingComplete,
};
HC_ENUM_NAMES(LoadingStep, eInit, eLoadingScene, eLoadedScene, eLoadingPlayers, eLoadedPlayers, eLoadingUI, eLoadedUI,
              eLoadingComplete)

class UIMatchLoading : public Component {
public:
    static constexpr std::string_view UIResPath = "Prefab/GUI/UIChallengeLoading_1";

    UIMatchLoading();
    ~UIMatchLoading() override;

    // Fills the screen for the client's match, and starts to load it. `simple` shows a bar instead of the cards.
    void Refresh(MatchView& view, bool simple);
    // Returns a random grade for a computer player, at most 2 above or below `baseGrade`, the grade of a person in the
    // match.
    static uint32_t RandomNPCRoleGrade(uint32_t baseGrade);

    LoadingStep step() const { return m_curLoadingStep; }
    Event<> onComplete;
    bool showSpeaker = false;

    // Seconds to wait before loading the players, and before loading the views. Set in the XML template.
    float wait_character_load = 0;
    float wait_ui_load = 0;

protected:
    void OnCreated() override;
    void OnStarted() override;
    void OnUpdate(const StageTime& time) override;
    void OnDestroyed() override;

private:
    struct LoadingItem {
        Ref<ChallengeLoadingItem> item;
        Player* player;
        bool isCompleted = false;
        Subscription over;

        bool isLoadedHere() const;  // false: another person's device sends the progress
    };
    using Step = Routine (UIMatchLoading::*)();

    // --- display
    void ShowTip(const std::string& tip);
    void ShowCourtPicture();
    void ShowCards();
    void GenerateCards(const std::vector<Player*>& players, bool isMySide);
    void FillCard(ChallengeLoadingItem& card, Player& player);
    void ShowGradeBadges();
    void ShowPlainBar(const std::string& tip);

    // --- loading
    Routine BuildModels();
    void BuildModel(ChallengeLoadingItem& card, Player& player);
    Routine LoadScene();
    void ResolveSceneName();
    Routine LoadPlayers();
    Routine LoadViews();
    void GiveUp();

    // --- progress
    bool IsAwaited(const LoadingItem& card) const;
    void Report(float percent);
    void SendProgress() const;
    void HandleLoadProgress(const std::string& acc_id, uint32_t progress);
    void OnProgressOver(size_t index);
    void OnLoadingComplete();
    Routine RemoveWhenRunning();

    GameMatch* match = nullptr;
    Ref<MatchView> matchView;
    std::string scene_name;
    std::unique_ptr<UILoadingOld> m_simpleLoading;  // the plain bar; nullptr if the screen shows cards
    std::vector<LoadingItem> m_loadingItems;        // the cards; those of this player's team come first
    std::deque<Step> m_loadingQueue;
    RoutineHandle m_running;
    LoadingStep m_curLoadingStep = LoadingStep::eInit;
    Subscription m_broadcasts;
    Subscription m_entries;
    uint32_t m_percent = 0;
};

}  // namespace hc
