// Tests events that must occur in whole matches with computer players. In earlier versions they never did, although
// each had its table, code and tests.
#include <gtest/gtest.h>

#include <array>
#include <map>
#include <string>
#include <utility>

#include "headless/HeadlessMatch.h"
#include "headless/Stick.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/PlayerManager.h"
#include "matchcore/engine/Team.h"
#include "matchcore/engine/UBasket.h"
#include "matchcore/fixmath/Quaternion.h"
#include "matchcore/players/Player.h"
#include "matchcore/players/PlayerState.h"
#include "matchcore/players/PlayerStateMachine.h"
#include "matchcore/players/SkillSystem.h"
#include "matchcore/players/Stamina.h"
#include "tests/base/Seed.h"

namespace hc {
namespace {

class WholeGamesTest : public ::testing::Test {
protected:
    // Ten matches, played once for all tests.
    struct Season {
        Season() {
            for (const uint32_t seed : Seeds(10)) Play(seed);
        }

        int screened = 0;
        int shotsPastRivals = 0;  // shots that drift or fade away from a defender
        int dunks = 0;
        int plainShots = 0;             // shots in place of layups and dunks that lacked space
        int turns = 0, tiredTurns = 0;  // summed over all players

    private:
        void Play(uint32_t seed) {
            MatchSetup setup;
            setup.seed = seed;
            setup.home.roles = {1003, 1006, 1009};
            setup.away.roles = {1001, 1005, 1010};
            HeadlessMatch game(setup);
            std::array<PlayerStateType, 6> before{};
            while (!game.isOver()) {
                game.PlayTurn();
                if (game.match().curState() != MatchStateType::ePlaying) continue;
                for (const Player* player : *game.match().playerMgr) {
                    const PlayerState& state = *player->m_StateMachine->m_curState();
                    PlayerStateType& last = before[static_cast<size_t>(player->index)];
                    if (std::exchange(last, state.m_eState) != state.m_eState) Count(state);
                    ++turns;
                    const Stamina& stamina = *player->m_stamina;
                    if (stamina.m_curStamina < stamina.m_maxStamina * IM::Number::Parts(0, 700)) ++tiredTurns;
                }
            }
        }

        void Count(const PlayerState& state) {
            if (state.m_eState == PlayerStateType::eBePickAndRoll) ++screened;
            if (state.m_eState == PlayerStateType::eDunk) ++dunks;
            if (state.m_eState != PlayerStateType::ePrepareToShoot) return;
            const SkillInstance* shot = static_cast<const PlayerState_Skill&>(state).m_curExecSkill;
            if (!shot) return;
            if (shot->skill->id == 3000 || shot->skill->id == 3001) ++shotsPastRivals;
            if (shot->skill->id == 7003) ++plainShots;
        }
    };

    static const Season& season() {
        static const Season played;
        return played;
    }
};

TEST_F(WholeGamesTest, DefendersRunIntoScreens) {
    EXPECT_GT(season().screened, 0);
}

TEST_F(WholeGamesTest, ShootersGetAwayFromTheMenWhoGuardThem) {
    EXPECT_GT(season().shotsPastRivals, 20);
}

TEST_F(WholeGamesTest, DunksAreRarelyReplacedByShotsForLackOfSpace) {
    EXPECT_GT(season().dunks, 5);
    EXPECT_LT(season().plainShots, season().dunks / 4);
}

// Returns the input of a player who only backs in, leans on his defender for a while, and spins to the left.
TurnInput Spin(const Player& player, int& leaning) {
    const IM::Vector3& rim = player.match->mCurScene->mBasket->m_vShootTarget();
    const PlayerStateType state = player.m_StateMachine->curStateType();
    if (!player.m_bWithBall()) return {InputDirection::None, Command::Defense};
    if (state == PlayerStateType::eBackCompete && ++leaning > 20) return {InputDirection::None, Command::None};
    if (state == PlayerStateType::eBackToStand || state == PlayerStateType::eBackTurnRun) {
        leaning = 0;
        const IM::Vector3 left = IM::Quaternion::AngleAxis(-IM::Math::QTR_CIRCLE, IM::Vector3::up) * player.dirToBasket;
        return {StickTowards(player, player.position() + left), Command::None};
    }
    return {StickTowards(player, rim), player.area == core::Area::eFar ? Command::None : Command::BackToBack};
}

// The match updates the home team's players first. It must be possible to beat a computer's defender with a spin out of
// the post from either team.
TEST_F(WholeGamesTest, PostSpinBeatsComputerDefendersForHomeAndAwayTeam) {
    for (const bool isHome : {true, false}) {
        int beaten = 0;
        for (const uint32_t seed : Seeds(5)) {
            MatchSetup setup;
            setup.seed = seed;
            setup.home.roles = setup.away.roles = {1009, 1007, 1012};
            (isHome ? setup.home : setup.away).driver = MatchSetup::Side::Driver::OnePerson;
            HeadlessMatch game(setup);
            GameMatch& match = game.match();
            const Team& computers = isHome ? *match.m_awayTeam : *match.m_homeTeam;
            const std::string account = (isHome ? match.m_homeTeam : match.m_awayTeam)->GetMember(0)->m_roleInfo.acc_id;
            std::map<const Player*, bool> wasCrossed;
            int leaning = 0;
            while (!game.isOver()) {
                const TurnInput input = Spin(*match.GetMainRole(account), leaning);
                game.PlayTurn({&input, 1});
                for (const Player* player : computers) {
                    const bool isCrossed = player->m_StateMachine->IsIn(PlayerStateType::eCrossed);
                    if (!std::exchange(wasCrossed[player], isCrossed) && isCrossed) ++beaten;
                }
            }
        }
        EXPECT_GT(beaten, 5) << (isHome ? "home" : "away");
    }
}

// Counts the turns in which a player is so tired that his stamina bar changes colour.
TEST_F(WholeGamesTest, PlayersGetTired) {
    EXPECT_GT(season().tiredTurns, season().turns / 100);
}

}  // namespace
}  // namespace hc
