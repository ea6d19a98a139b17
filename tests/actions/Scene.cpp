/*
 * Sets up a small match whose players the test steers, plays chosen actions in it and turns what
 * happened into text that can be compared. The constructor starts play, parks the players and
 * skips the log written so far. Act() queues a button, and nothing happens until Run() hands the
 * queued skills to the players before a turn. Run() also collects new log text and changes of the
 * ball, and Tell() joins this with the statistics. Seeding must come after construction, since the
 * constructor sets its own seed.
 */
#include "tests/actions/Scene.h"

#include <algorithm>

#include "matchcore/actions/CatchHelper.h"
#include "matchcore/config/ConfigManager.h"
#include "matchcore/engine/PlayerStatistics.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/players/PlayerStateMachine.h"

namespace hc {

namespace {

MatchSetup TeamsOf(std::vector<uint32_t> attackers, std::vector<uint32_t> defenders) {
    MatchSetup setup;
    setup.home = {.roles = std::move(attackers), .driver = MatchSetup::Side::Driver::Persons};
    setup.away = {.roles = std::move(defenders), .driver = MatchSetup::Side::Driver::Persons};
    return setup;
}

// The statistics that Tell() lists.
struct Counter {
    const char* name;
    uint32_t core::MatchRoleData::*value;
};
#define COUNTER(name)                     \
    Counter {                             \
#name, &core::MatchRoleData::name \
    }
// Tell() goes through this table from top to bottom, so the order here fixes the order of the
// counters in the tests' expected texts.
constexpr Counter COUNTERS[] = {
    COUNTER(near_shoot),
    COUNTER(near_open_shoot),
    COUNTER(mid_shoot),
    COUNTER(mid_open_shoot),
    COUNTER(far_shoot),
    COUNTER(far_open_shoot),
    COUNTER(layup_near_shoot),
    COUNTER(layup_near_open_shoot),
    COUNTER(layup_mid_shoot),
    COUNTER(layup_mid_open_shoot),
    COUNTER(dunk_near_shoot),
    COUNTER(dunk_near_open_shoot),
    COUNTER(dunk_mid_shoot),
    COUNTER(dunk_mid_open_shoot),
    COUNTER(block_times),
    COUNTER(valid_block_times),
    COUNTER(success_block_times),
    COUNTER(body_throw_catch_times),
    COUNTER(valid_body_throw_catch_times),
    COUNTER(success_body_throw_catch_times),
    COUNTER(rebound_times),
    COUNTER(valid_rebound_times),
    COUNTER(success_rebound_times),
    COUNTER(steal_times),
    COUNTER(valid_steal_times),
    COUNTER(success_steal_times),
    COUNTER(floor_ball),
    COUNTER(cross_times),
    COUNTER(success_cross_times),
    COUNTER(interception),
    COUNTER(pick_and_role_times),
};
#undef COUNTER

// An owner takes precedence over the ball's state, so a change of state while somebody holds the
// ball adds no line to the text.
std::string Describe(const UBasketball& ball) {
    return ball.m_owner() ? Format("held by {0}", ball.m_owner()->index) : std::string(EnumText(ball.m_ballState()));
}

}  // namespace

Scene::Scene(std::vector<uint32_t> attackers, std::vector<uint32_t> defenders)
    : ScriptedMatch(TeamsOf(std::move(attackers), std::move(defenders))) {
    match.m_homeTeam->m_role = MatchRole::eOffense;
    match.m_awayTeam->m_role = MatchRole::eDefense;
    match.AssumeDefenseTarget();
    StartPlaying();
    // Keep the players out of the way until the scene places them.
    for (Player* player : *match.playerMgr) {
        Place(*player, player->index * 3 - 7.5, 1);
        player->m_catchHelper->enabled = true;  // the match enables this when play begins
    }
    Play();
    m_read = log().size();
    *match.m_random = IM::Random(1);
}

void Scene::GiveBall(Player& player) {
    player.GrabBall(&ball(), false);
    player.m_StateMachine->SetState(PlayerStateType::eStand, true);
}

void Scene::PickUpOnTheRun(Player& player) {
    if (ball().m_owner()) ball().m_owner()->DropBall();
    ball().set_initPos(player.position() + IM::Vector3{N(0), N(0.4), N(1)});
    // Scripts belong to players by position, so empty ones fill the places before his: for index
    // 2, two empty scripts and then his own.
    persons.assign(static_cast<size_t>(player.index), Script({}));
    persons.push_back(Script({{100, Stick(0)}}));
    PlayUntil([&] { return player.m_bWithBall() && player.m_StateMachine->IsIn(PlayerStateType::eRun); }, 100);
    persons.clear();
    m_read = log().size();
}

void Scene::TryOnce(Player& player, uint32_t skillId) {
    Act(player, skillId);
    Run(3);
    player.m_StateMachine->SetState(PlayerStateType::eStand, true);
}

void Scene::DropMiss(double x, double z) {
    ball().ReboundingBall({N(x), N(4), N(z)}, {N(0), N(-0.1), N(0)});
}

void Scene::SeedLuck(std::initializer_list<Luck> luck) {
    // A random fraction consists of the generator's lowest bits: 10 bits for a Number, and 20 for a PrecNumber.
    // The seed must suit both, because the engine may draw either.
    const auto isPart = [](int64_t state, int64_t one, Luck wanted) {
        // With 10 bits, `one` is 1024, so a lucky remainder is below 64 and an unlucky one is at
        // least 960.
        return wanted == Lucky ? state % one < one / 16 : state % one >= one / 16 * 15;
    };
    // Tries the seed on a generator of its own, so the search doesn't advance the match's
    // generator. With an empty list, seed 1 passes at once.
    const auto comesOut = [&](int32_t seed) {
        IM::Random random(seed);
        return std::all_of(luck.begin(), luck.end(), [&](Luck wanted) {
            const int64_t state = random.RandomInt();
            return isPart(state, IM::Number::one.raw, wanted) && isPart(state, IM::PrecNumber::one.raw, wanted);
        });
    };
    int32_t seed = 1;
    while (!comesOut(seed)) ++seed;
    *match.m_random = IM::Random(seed);
}

SkillInstance* Scene::SkillOf(const Player& player, uint32_t skillId) {
    const SkillAttr* skill = ConfigManager::GetConfig<SkillConfig>()->GetSkill(skillId);
    for (SkillInstance* own : player.m_skillSystem->GetSkillList(skill->command())) {
        if (own->skill == skill) return own;
    }
    // He doesn't have this skill, so the scene lends it to him. Each one is allocated separately,
    // so pointers in `m_buttons` stay valid when the vector grows.
    return m_lent.emplace_back(std::make_unique<SkillInstance>(*skill, 1)).get();
}

// `turns` must be at least 1, because Run() drops a button when its count is exactly 0. If
// `actionId` is 0, the skill keeps its current action.
void Scene::Act(Player& player, uint32_t skillId, int turns, uint32_t actionId) {
    SkillInstance* skill = SkillOf(player, skillId);
    if (actionId != 0) skill->set_curActionId(actionId);
    m_buttons.push_back({&player, skill, turns});
}

void Scene::Run(int turns) {
    for (; turns > 0; --turns) {
        // The skill is set again before every turn in which its button is held. If a player has
        // two buttons, the one queued later wins.
        for (Button& button : m_buttons) {
            button.player->m_toSkillInstance = button.skill;
            --button.turns;
        }
        std::erase_if(m_buttons, [](const Button& button) { return button.turns == 0; });
        Play();
        m_text += log().substr(m_read);
        m_read = log().size();
        const std::string now = Describe(ball());
        // `m_ball` is empty at first, so the first turn writes a line for the ball even if nothing
        // happens to it.
        if (now != m_ball)
            m_text += Format("{0,5}  {1,-5}  {2,-36}{3,6}\n", match.curGameUpdateID, "ball", now, draws());
        m_ball = now;
    }
}

std::string Scene::Tell() {
    // The expected texts begin with a newline, too. `m_text` isn't cleared, so a later call
    // repeats the whole story.
    std::string text = "\n" + m_text;
    for (const Player* player : *match.playerMgr) {
        std::string counts;
        for (const Counter& counter : COUNTERS) {
            const uint32_t count = player->mStatistics->data.*counter.value;
            if (count != 0) counts += Format(" {0} {1}", counter.name, count);
        }
        if (!counts.empty()) text += Format("{0}:{1}\n", player->index, counts);
    }
    return text;
}

}  // namespace hc
