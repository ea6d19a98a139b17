// Rebound storm: a computer player misses shot after shot, and one player of each side fights for the rebounds. Only a
// ball that is caught in the air counts; one that falls to the ground ends both sides' combos.
#pragma once

#include "matchcore/engine/modes/GameMatch_Storm.h"

namespace hc {

class GameMatch_ReboundStorm : public GameMatch_Storm {
public:
    // Three factors that decide at which height a computer player catches a rebound (see
    // AIUtils::GetNPCReboundBallHeight).
    static constexpr IM::Number npcHeightScale = IM::Number::Parts(0, 900);
    static constexpr IM::Number playerHeightScale = IM::Number::Parts(0, 900);
    static constexpr IM::Number ballHeightScale = IM::Number::Parts(0, 900);
    static constexpr IM::Number specialBallRate = IM::Number::Parts(0, 200);
    static constexpr int32_t normalBallScore = 20;
    static constexpr int32_t specialBallScore = 40;

    using GameMatch_Storm::GameMatch_Storm;

    void Init() override;
    std::unique_ptr<AISystem> CreateAISystem(Player* player) override;
    void CheckLineUp() const override;
    void OnGameBegin(const core::GameBeginResp& resp) override;
    void ResetPlayerPos() override;
    IM::PrecNumber AdjustShootRate(Player*, IM::PrecNumber) override { return IM::PrecNumber::zero; }
    void InitBallHolder() override {}
    bool LetsPlayersBump() const override { return true; }
    bool IsContender(const Player& player) const override;

    Player* m_shooter() const { return shooter; }

    uint32_t homeCombo = 0;  // rebounds in a row
    uint32_t awayCombo = 0;

protected:
    bool IsPlayCommand(Command command) const override {
        return command == Command::Boxout || command == Command::Rebound;
    }
    UBasketball* CreateBall() override;
    Player* attacker() const override { return shooter; }
    void FetchBall(Player* player) override;

private:
    void ResetShooter(const IM::Transform& trans);
    void DestroyHandBall(Player& player);
    void OnGrab(const UBasketball& ball);
    void CountRebound(Player& rebounder, uint32_t& combo, uint32_t& otherCombo);
    void OnHitGround(UBasketball* ball);
    void RefreshOnReboundOver();
    void Refresh();

    Player* shooter = nullptr;
};

}  // namespace hc
