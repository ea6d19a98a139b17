// The screen between the making of a match and its first turn. It loads the court, the players and the views' objects,
// one step after the other, and shows how far that is: on a card for each player, or on one plain bar. Against other
// people the cards show everybody's own progress. When its own are full it asks the server to begin, and when the match
// runs it removes itself.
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

    // Fills the screen for the client's match, and starts to load it. `simple`: a bar in place of the cards.
    void Refresh(MatchView& view, bool simple);
    // A grade for a computer player, near that of the people in the match.
    static uint32_t RandomNPCRoleGrade(uint32_t baseGrade);

    LoadingStep step() const { return m_curLoadingStep; }
    Event<> onComplete;
    bool showSpeaker = false;

    // From the template: seconds.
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

        bool isLoadedHere() const;  // else its progress comes from another person's device
    };
    using Step = Routine (UIMatchLoading::*)();

    // --- the picture
    void ShowTip(const std::string& tip);
    void ShowCards();
    void GenerateCards(const std::vector<Player*>& players, bool isMySide);
    void FillCard(ChallengeLoadingItem& card, Player& player);
    void ShowGradeBadges();
    void ShowPlainBar(const std::string& tip);

    // --- the work
    Routine BuildModels();
    void BuildModel(ChallengeLoadingItem& card, Player& player);
    Routine LoadScene();
    void ResolveSceneName();
    Routine LoadPlayers();
    Routine LoadViews();
    void GiveUp();

    // --- how far it is
    bool IsAwaited(const LoadingItem& card) const;
    void Report(float percent);
    void HandleLoadProgress(const std::string& acc_id, uint32_t progress);
    void OnProgressOver(size_t index);
    void OnLoadingComplete();
    Routine RemoveWhenRunning();

    GameMatch* match = nullptr;
    Ref<MatchView> matchView;
    std::string scene_name;
    std::unique_ptr<UILoadingOld> m_simpleLoading;  // none while there are cards
    std::vector<LoadingItem> m_loadingItems;        // the own side first
    std::deque<Step> m_loadingQueue;
    RoutineHandle m_running;
    LoadingStep m_curLoadingStep = LoadingStep::eInit;
    Subscription m_broadcasts;
};

}  // namespace hc
