/*
 * Plays a match without a client, from a MatchSetup to the final turn. MatchData turns the setup
 * into the data from which the factory creates the match, and PlayTurn then feeds it one turn of
 * input at a time. ChooseGameMode reads the loaded tables and changes the setup, so it has to be
 * called before the HeadlessMatch is constructed.
 */
#include "headless/HeadlessMatch.h"

#include <cstdio>

#include "base/Errors.h"
#include "matchcore/config/ConfigManager.h"
#include "matchcore/config/GameModeConfig.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/GameMatchFactory.h"

namespace hc {

namespace {

// Gives the players of each side the AI profile (AIID) from the setup.
class Factory : public GameMatchFactory {
public:
    // Keeps only a reference, so the setup must outlive the factory.
    explicit Factory(const MatchSetup& setup) : m_setup(setup) {}

protected:
    void PrepareMember(TeamMember& member) override {
        member.AIID = (member.team == TeamSide::eAway ? m_setup.away : m_setup.home).AIID;
    }

private:
    const MatchSetup& m_setup;
};

void AddPersons(core::MatchDetailData& data, const MatchSetup::Side& side, bool isHome) {
    for (const uint32_t role : side.roles) {
        // With OnePerson, only the first role opens an account, and the others join it. Roles 1, 2
        // and 3 thus give one account with three roles, but otherwise three accounts with one role
        // each.
        const bool isSameAccount = side.driver == MatchSetup::Side::Driver::OnePerson && role != side.roles.front();
        if (!isSameAccount) {
            core::PlayerData& account = data.role_players.emplace_back();
            // The new account is already in the list, so numbering starts at 101. It continues
            // across the sides: after three home accounts, the first away account is 104.
            account.acc_id = std::to_string(100 + data.role_players.size());
            account.name = "Player " + account.acc_id;
            account.is_home_field = isHome ? 1 : 0;
            account.pos = static_cast<uint32_t>(data.role_players.size());
        }
        core::PlayerData& account = data.role_players.back();
        core::RoleInfoCore info;
        info.acc_id = account.acc_id;
        info.id = role;
        for (const uint32_t show : side.goalShows) info.goal_show_slot_info.push_back({.goal_show_id = show});
        // Taken before the role is added, so the roles of an account count from 0.
        info.index = static_cast<uint32_t>(account.roles.size());
        account.roles.push_back(std::move(info));
    }
}

// Unlike persons, the computer's players form a single entry for the whole side, whatever the
// number of roles.
void AddComputers(core::MatchDetailData& data, const MatchSetup::Side& side, bool isHome) {
    core::NpcPlayerData& team = data.npc_players.emplace_back();
    team.npc_id = static_cast<uint32_t>(data.npc_players.size());
    team.is_home_field = isHome ? 1 : 0;
    team.npc_name = isHome ? "Home" : "Away";
    for (const uint32_t role : side.roles) {
        team.npc_roles.push_back({.npc_role_id = role, .index = static_cast<uint32_t>(team.npc_roles.size())});
    }
}

}  // namespace

void MatchSetup::ChooseGameMode(MatchLevel level) {
    // A normal match keeps the gameMode it has. So does a match for which no mode fits both the
    // type and the level.
    if (type == core::MatchType::MT_NORMAL) return;
    for (const auto& [id, mode] : ConfigManager::GetConfig<GameModeConfig>()->modes) {
        if (mode.matchType != type || mode.level != level) continue;
        gameMode = id;
        return;
    }
}

core::MatchDetailData MatchSetup::MatchData() const {
    core::MatchDetailData data;
    data.match_type = type;
    data.league_type = league;
    data.random_seed = seed;
    data.match_time = seconds;
    data.count24_time = shotClock;
    data.overtime_limit = overtimeLimit;
    data.scene_id = 1;
    data.game_mode_id = gameMode;
    data.update_interval = turnLength;
    data.isPvP = isPvP ? 1 : 0;
    data.enable_trace = trace ? 1 : 0;
    for (const auto& [side, isHome] : {std::pair(&home, true), std::pair(&away, false)}) {
        // A side without roles gets no entry at all, not even an empty computer team.
        if (side->roles.empty()) continue;
        if (side->driver == Side::Driver::Computer) {
            AddComputers(data, *side, isHome);
        } else {
            AddPersons(data, *side, isHome);
        }
    }
    return data;
}

void ErrorCounter::LogError(std::string_view message) {
    constexpr int kShown = 20;
    // Counts every error but prints only the first 20, so that an error repeated each turn doesn't
    // flood the output.
    if (++errors <= kShown) std::fprintf(stderr, "%.*s\n", static_cast<int>(message.size()), message.data());
}

HeadlessMatch::HeadlessMatch(const MatchSetup& setup) : m_match(Factory(setup).CreateMatch(setup.MatchData())) {
    if (!m_match) throw ArgumentError("The match can't be created.");
    // This limit leaves time for overtime, and for the goals, fouls and shows that stop the clock.
    m_mostTurns = static_cast<int>((setup.seconds * 6 + 300) * 1000 / setup.turnLength);
    // Comes last in the constructor, so that PlayTurn always finds a match that has begun.
    m_match->Begin({});
}

HeadlessMatch::~HeadlessMatch() = default;

void HeadlessMatch::PlayTurn(std::span<const TurnInput> inputs) {
    // Raised before it is used, so the first turn has the ID 1.
    ++m_turns;
    m_turn.turnID = m_turns;
    m_turn.inputs.assign(inputs.begin(), inputs.end());
    // An exception ends only its own turn: it is counted and logged, and the next call goes on
    // with the same match.
    try {
        m_match->Update(&m_turn);
    } catch (const std::exception& error) {
        ++m_exceptions;
        Debug::LogErrorFormat("Turn {0}: {1}", m_turns, error.what());
    }
    // Also done after a turn that threw, so the digest covers each turn played.
    m_digest.Fold(*m_match);
}

bool HeadlessMatch::isOver() const {
    return m_match->curState() == MatchStateType::eOver;
}

// The limit ends the loop even if the match never does. For 60 seconds and a turnLength of 100, it
// is (360 + 300) * 1000 / 100 = 6600 turns. The result is false if the limit came first.
bool HeadlessMatch::PlayToEnd(const std::function<std::span<const TurnInput>()>& persons) {
    while (!isOver() && m_turns < m_mostTurns) PlayTurn(persons ? persons() : std::span<const TurnInput>());
    return isOver();
}

}  // namespace hc
