// Practice matches. GameMatch_Practise is a drill or a tutorial. The practice's id selects a PractiseBehaviour, which
// begins the phases of the match, places the players and decides the rules. The clocks are off, unless a step of a
// tutorial starts them. In GameMatch_FreePractice a player is alone with a ball.
#pragma once

#include "base/Ref.h"
#include "client/session/match/ResultHelperEx.h"
#include "matchcore/engine/GameMatch.h"

namespace hc {

class PractiseBehaviour;
class SceneObject;
struct PractiseData;
struct PractiseKind;

class GameMatch_Practise : public GameMatch, public IPractiseResult {
public:
    static constexpr uint32_t kTutorial = 20001;
    static constexpr uint32_t kSkillGuide = 20002;

    using GameMatch::GameMatch;
    // Throws MissingError if the practice has no row in the table Practice.txt, or no behaviour.
    void Init() override;
    void OnDestroy() override;

    const PractiseData* practise() const { return m_practise; }
    PractiseBehaviour* practise_behaviour() const;
    uint32_t num_complete() const override;

    std::unique_ptr<AISystem> CreateAISystem(Player* player) override;
    void OnGameBegin(const core::GameBeginResp& resp) override;
    void GameUpdate(IM::Number dt) override;
    void ResetPlayerPos() override;
    void SwitchMainrole(Player* target) override;
    void GameOver() override { over = true; }

    bool OffersOnlyRealRebounds() const override { return true; }
    bool TimmingOnStarting() override { return false; }
    bool EnableCheckBall() override { return false; }
    bool EnableGoalState() override;
    bool EnableSwitchRole() override;
    bool IsCommandValid(Command command) override;
    IM::PrecNumber AdjustShootRate(Player* shooter, IM::PrecNumber rate) override;
    IM::Vector3 AdjustBlockPresetPosition(Player* blocker) override;
    IM::Number AdjustBlockRate(Player* shooter, Player* blocker, IM::Number rate) override;
    IM::Number AdjustCrossRate(Player* crosser, Player* defender, IM::Number rate) override;
    const ShootSolution* GetShootSolution(UBasket* basket, core::Area area, Player* shooter, IM::PrecNumber rate,
                                          ShootSolutionType type) override;

private:
    void FormTeams();

    const PractiseData* m_practise = nullptr;
    const PractiseKind* m_kind = nullptr;
    Ref<SceneObject> _goUpdater;
    Ref<PractiseBehaviour> m_behaviour;
};

class GameMatch_FreePractice : public GameMatch {
public:
    using GameMatch::GameMatch;

    void OnGameBegin(const core::GameBeginResp& resp) override;
    void ResetPlayerPos() override;
    bool TimmingOnStarting() override { return false; }
    bool EnableGoalState() override { return false; }
    bool EnableSwitchRole() override { return false; }

    Player* mainRole = nullptr;
};

}  // namespace hc
