// Block storm: a computer player attacks the basket with ball after ball, and a person under the basket may only run
// and block. Every shot that he doesn't block goes in. The person is rated with up to three stars, and wins if his
// score is enough for the first.
#pragma once

#include "matchcore/engine/modes/GameMatch_Storm.h"
#include "matchcore/terms/PlayerListeners.h"

namespace hc {

class GameMatch_BlockStorm : public GameMatch_Storm, public IActionEventListener {
public:
    using GameMatch_Storm::GameMatch_Storm;

    // Throws if the tables lack positions for the attacker, or the game mode lacks scores for blocks.
    void Init() override;
    std::unique_ptr<AISystem> CreateAISystem(Player* player) override;
    void OnGameBegin(const core::GameBeginResp& resp) override;
    void ResetPlayerPos() override;
    void GameUpdate(IM::Number deltaTime) override;
    void ConstrainMovementOnBegin(IM::Number fCurTime) override { GameMatch::ConstrainMovementOnBegin(fCurTime); }
    bool NeedsRoomToFinish() const override { return false; }
    IM::PrecNumber AdjustShootRate(Player*, IM::PrecNumber) override { return IM::PrecNumber::one; }

    void OnEvent(AnimEvent animEvent, Player* sender, const AnimEventContext& context) override;

    Player* mainRole() const { return homePlayer; }  // who blocks
    Player* npc() const { return awayPlayer; }       // who attacks
    bool isAttackOver() const { return timerRefresh && !timerRefresh->stop; }

    uint32_t myCombo = 0;  // blocks in a row
    int32_t oneStarScore = 0;
    int32_t twoStarScore = 0;
    int32_t threeStarScore = 0;

protected:
    bool IsPlayCommand(Command command) const override { return command == Command::Rush || command == Command::Block; }
    UBasketball* CreateBall() override;
    Player* attacker() const override { return npc(); }

private:
    void ResetNPC(const IM::Transform& trans);
    void OnShootOver();
    void OnDunk();
    void OnHitGround();
    void OnGrab(const UBasketball& ball);
    void OnRefresh();

    std::unique_ptr<MatchTimer> timerRefresh;  // runs from the end of one attack to the next
    bool blocked = false;                      // whether the current attack was blocked
    IM::Number specialBallRate;
    int32_t normalBallScore = 0;
    int32_t specialBallScore = 0;
    IM::Number npcAttackInterval;
};

}  // namespace hc
