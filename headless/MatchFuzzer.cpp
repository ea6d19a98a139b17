#include "headless/MatchFuzzer.h"

#include <algorithm>
#include <array>
#include <random>

#include "base/Errors.h"
#include "base/Format.h"
#include "headless/Stick.h"
#include "matchcore/config/BaseDataConfig.h"
#include "matchcore/config/ConfigManager.h"
#include "matchcore/config/GameModeConfig.h"
#include "matchcore/config/GoalShowConfig.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/GameTime.h"
#include "matchcore/engine/PlayerManager.h"
#include "matchcore/engine/PlayerStatistics.h"
#include "matchcore/engine/Team.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/players/Player.h"
#include "matchcore/players/PlayerStateMachine.h"

namespace hc {

namespace {

using Driver = MatchSetup::Side::Driver;

// Random numbers that aren't taken from the match's own generator.
class RandomGenerator {
public:
    explicit RandomGenerator(uint32_t seed) : m_engine(seed) {}
    // Returns a number from 0 to count - 1.
    int Draw(int count) { return static_cast<int>(m_engine() % static_cast<uint32_t>(count)); }

private:
    std::mt19937 m_engine;
};

// A simulated person. He presses random buttons, and keeps each input for up to 20 turns. Sometimes he runs after a
// loose ball, because otherwise nobody would have the ball for most of the match.
class Hands {
public:
    TurnInput Next(RandomGenerator& random, const Player* player, const UBasketball* ball) {
        if (m_turns-- > 0) return m_input;
        m_turns = random.Draw(20);
        m_input.dir = InputDirection{random.Draw(static_cast<int>(InputDirection::Max))};
        m_input.cmd = random.Draw(2) == 0 ? Command::None : Command{random.Draw(33)};
        const bool isChasing = random.Draw(2) == 0 && player && !player->m_bWithBall();
        if (isChasing && ball && !ball->m_owner()) m_input.dir = StickTowards(*player, ball->position());
        return m_input;
    }

private:
    TurnInput m_input;
    int m_turns = 0;
};

// Checks a match after each turn: whether it can go on, and whether its state is possible.
class Watch {
public:
    // A match is stuck if nothing changes for ten seconds, or for 120 turns if that is longer. Simulated persons change
    // their input only every ten turns or so, and need several inputs to get out of a situation.
    Watch(const GameMatch& match, uint32_t turnLength)
        : m_match(match), m_patience(std::max(static_cast<int>(10'000 / turnLength), 120)) {}

    // Returns what is wrong, or an empty text.
    std::string Look() {
        for (const Player* player : *m_match.playerMgr) {
            const UBasketball* ball = player->m_ball();
            if (ball && ball->m_owner() != player)
                return Format("Player {0} and another player hold the ball at the same time", *player);
        }
        const std::string fault = LookAtSides();
        return fault.empty() ? LookForHalt() : fault;
    }

private:
    struct Pose {
        IM::Vector3 position;
        IM::Vector3 forward;
        PlayerStateType state{};
        int turns = 0;  // number of turns without a change
    };

    // Returns an error text if a team has the ball but is defending, or if a side's score isn't the sum of its players'
    // points. Otherwise returns an empty text.
    std::string LookAtSides() const {
        using enum core::MatchType;
        const core::MatchType type = m_match.matchType();
        if (type != MT_NORMAL && type != MT_1V1PLUS && type != MT_BULLFIGHT) return {};
        const GameTime& time = *m_match.m_gameTime;
        const UBasketball* ball = m_match.mCurScene->mBall();
        const Player* holder = ball ? ball->m_owner() : nullptr;
        const bool isPlayed = m_match.curState() == MatchStateType::ePlaying && !time.m_bTimeUp && !time.m_b24TimeUp;
        if (isPlayed && holder && holder->m_team->m_role != MatchRole::eOffense) {
            return Format("Player {0} holds the ball, but his team is defending", *holder);
        }
        for (const auto& [team, score] : {std::pair(m_match.m_homeTeam.get(), m_match.m_homeScore()),
                                          std::pair(m_match.m_awayTeam.get(), m_match.m_awayScore())}) {
            uint32_t sum = 0;
            for (const Player* player : *team) sum += player->mStatistics->total_score();
            if (static_cast<int32_t>(sum) != score) {
                return Format("The score of {0} is {1}, but its players have scored {2}", team->m_side, score, sum);
            }
        }
        return {};
    }

    std::string LookForHalt() {
        if (m_match.curState() != MatchStateType::ePlaying) {
            m_idle = {};
            m_outOfReach = 0;
            return {};
        }
        for (const Player* player : *m_match.playerMgr) {
            if (IsFrozen(*player)) {
                return Format("Player {0} is stuck in state {1}", *player, player->m_StateMachine->curStateType());
            }
        }
        const UBasketball* ball = m_match.mCurScene->mBall();
        m_outOfReach = !ball || ball->m_owner() || CanBeTaken(*ball) ? 0 : m_outOfReach + 1;
        if (m_outOfReach > m_patience)
            return Format("Nobody can reach the ball, which is in state {0}", ball->m_ballState());
        return {};
    }

    // Returns whether a player has stood still for too long. Random inputs always move a person's player, unless he
    // holds his position in the post. A computer player may stand still while he waits or defends. Two players who push
    // each other in the post have 50 % more time.
    bool IsFrozen(const Player& player) {
        Pose& pose = m_idle[static_cast<size_t>(player.index)];
        const PlayerStateType state = player.m_StateMachine->curStateType();
        const bool isWaiting = player.operMode() == PlayerOperMode::AI
                                   ? state == PlayerStateType::eStand || state == PlayerStateType::eDefense
                                   : state == PlayerStateType::eBackToBack;
        if (isWaiting || pose.position != player.position() || pose.forward != player.forward() ||
            pose.state != state) {
            pose = {player.position(), player.forward(), state};
        }
        const bool isLeaning = state == PlayerStateType::eBackCompete || state == PlayerStateType::eBackBlock;
        return ++pose.turns > (isLeaning ? m_patience * 3 / 2 : m_patience);
    }

    static bool CanBeTaken(const UBasketball& ball) {
        constexpr IM::Number kReach = IM::Number::FromInt(3);
        const bool isLoose = ball.m_ballState() == BallState::eLoseBall || ball.m_ballState() == BallState::eRebound;
        return isLoose && ball.m_pickable && !ball.m_picker && ball.position().y < kReach;
    }

    const GameMatch& m_match;
    const int m_patience;  // turns
    std::array<Pose, Player::MAX_PLAYERS> m_idle;
    int m_outOfReach = 0;
};

// Returns a game mode by its number, starting again after the last. Leaves out the type that only the client can play.
const GameMode* ModeFor(uint32_t number) {
    std::vector<const GameMode*> modes;
    for (const auto& [id, mode] : ConfigManager::GetConfig<GameModeConfig>()->modes) {
        if (mode.matchType != core::MatchType::MT_GAMEGUIDE1ON1) modes.push_back(&mode);
    }
    return modes.empty() ? nullptr : modes[number % modes.size()];
}

}  // namespace

MatchFuzzer::MatchFuzzer(uint32_t seed) {
    RandomGenerator random(seed);
    std::vector<uint32_t> roles;
    for (const auto& [id, role] : ConfigManager::GetConfig<BaseDataConfig>()->roleBaseDatas) roles.push_back(id);
    if (roles.empty()) throw Error("There are no players: the table RoleBase is missing or empty.");
    m_setup.seed = seed;
    m_setup.seconds = static_cast<uint32_t>(30 + random.Draw(150));
    m_setup.turnLength = static_cast<uint32_t>(33 + random.Draw(118));
    m_setup.isPvP = random.Draw(2) == 0;
    m_setup.shotClock = random.Draw(2) == 0 ? 20 : 0;
    int size = 1 + random.Draw(3);
    // Even seeds play the game modes one after the other, odd seeds a match without one.
    const GameMode* mode = seed % 2 == 0 ? ModeFor(seed / 2) : nullptr;
    if (mode) {
        m_setup.gameMode = mode->ID;
        m_setup.seconds = std::max(mode->time, 300u);  // a bull fight may last 300 seconds, even if its mode has less
        m_setup.isPvP = mode->mappedNPC.empty();
        size = static_cast<int>(1 + mode->GetNpcNum());
    } else if (m_setup.isPvP) {
        m_setup.league = core::LeagueType::LT_REGULAR;  // where a draw leads to overtime
        m_setup.overtimeLimit = 60;                     // seconds, since these players may never score
        if (random.Draw(4) == 0) m_setup.type = core::MatchType::MT_1V1PLUS;
    }
    for (MatchSetup::Side* side : {&m_setup.home, &m_setup.away}) {
        side->driver = random.Draw(2) == 0 ? Driver::Persons : Driver::OnePerson;
        for (const auto& [id, show] : ConfigManager::GetConfig<GoalShowConfig>()->goalShowDatas) {
            side->goalShows.push_back(id);
        }
        for (int i = 0; i < size; ++i) {
            side->roles.push_back(roles[static_cast<size_t>(random.Draw(static_cast<int>(roles.size())))]);
        }
    }
    if (mode && !m_setup.isPvP) {
        m_setup.home.driver = Driver::OnePerson;
        m_setup.away.roles.clear();  // the game mode supplies the opponents
    }
}

void MatchFuzzer::Play() {
    PlayOnce();
    Replay();
}

void MatchFuzzer::PlayOnce() {
    HeadlessMatch game(m_setup);
    GameMatch& match = game.match();
    Watch watch(match, m_setup.turnLength);
    RandomGenerator random(m_setup.seed);
    const core::MatchDetailData data = m_setup.MatchData();
    std::vector<Hands> hands(data.role_players.size());
    const bool isOver = game.PlayToEnd([&]() -> std::span<const TurnInput> {
        if (m_faults.empty()) {
            const std::string fault = watch.Look();
            if (!fault.empty()) m_faults.push_back(Format("Turn {0}: {1}.", game.turns(), fault));
        }
        std::vector<TurnInput>& inputs = m_inputs.emplace_back();
        for (size_t i = 0; i < hands.size(); ++i) {
            const Player* player = match.GetMainRole(data.role_players[i].acc_id);
            inputs.push_back(hands[i].Next(random, player, match.mCurScene->mBall()));
        }
        return inputs;
    });
    if (!isOver) m_faults.push_back("The match never ends.");
    if (isOver && m_faults.empty()) LookAtEnd(game);
    if (game.exceptions() > 0) m_faults.push_back(Format("Turns that threw an exception: {0}.", game.exceptions()));
    m_digest = game.digest();
}

// Checks that the match stays over and keeps its score, even if buttons are pressed.
void MatchFuzzer::LookAtEnd(HeadlessMatch& game) {
    constexpr uint32_t kMilliseconds = 10'000;
    const GameMatch& match = game.match();
    const auto result = [&match] { return std::pair(match.m_homeScore(), match.m_awayScore()); };
    const auto atEnd = result();
    const bool mayBeDrawn = m_setup.overtimeLimit == 0 || match.m_gameTime->m_bOverTime;
    if (match.IsDraw() && !mayBeDrawn) m_faults.push_back("The match ends in a draw, without overtime.");
    RandomGenerator random(m_setup.seed);
    for (uint32_t turn = 0; turn < kMilliseconds / m_setup.turnLength; ++turn) {
        std::vector<TurnInput> inputs(m_inputs.front().size());
        for (TurnInput& input : inputs) input = {InputDirection{random.Draw(26)}, Command{random.Draw(33)}};
        game.PlayTurn(m_inputs.emplace_back(std::move(inputs)));
    }
    if (!game.isOver() || result() != atEnd) m_faults.push_back("The match continues after its end.");
}

void MatchFuzzer::Replay() {
    HeadlessMatch game(m_setup);
    for (const std::vector<TurnInput>& inputs : m_inputs) game.PlayTurn(inputs);
    if (game.digest() != m_digest) m_faults.push_back("A replay of the match gives another result.");
}

}  // namespace hc
