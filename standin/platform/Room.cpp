/*
 * Keeps the seats of one match on two sides of equal size, and turns them into room messages and
 * match data. The constructor fixes the size of a side and the game mode; after that, seating and
 * changes of side work on `members`, with FreeSeats() as the measure. Computers are in a list of
 * their own, which FreeSeats() and SwapSides() ignore, so FillWithComputers() has to run once,
 * when the sides are final. Rooms sets the stage from outside; here it only decides whether a
 * member without a connection counts as absent.
 */
#include "standin/platform/Room.h"

#include <algorithm>

#include "base/Find.h"
#include "base/ParseNumber.h"
#include "standin/Tables.h"
#include "standin/platform/Matches.h"

namespace hc::standin {

namespace {

using enum msg::ErrorID;

// Returns a game mode for a match between players, or nullptr. Modes with computer opponents are excluded, because
// their opponents would be added to the players.
const GameMode* ModeBetweenPersons(const Tables& tables, msg::MatchType type, msg::LeagueType league) {
    for (const auto& [id, mode] : tables.modes.modes) {
        if (static_cast<msg::MatchType>(mode.matchType) == type &&
            static_cast<msg::LeagueType>(mode.leagueType) == league && mode.mappedNPC.empty() &&
            mode.GetNpcNum() == 0) {
            return &mode;
        }
    }
    return nullptr;
}

// The role must be in one of the two tables, because the second lookup isn't checked.
// RankedRivals() therefore drops numbers that have no computer player.
const std::string& NameOf(const Tables& tables, uint32_t role) {
    const RoleBaseData* const base = tables.roles.roleBaseDatas.Find(role);
    return base ? base->nameKey : tables.computers.NPCDatas.Find(role)->name;
}

}  // namespace

msg::UserInfo UserInfoOf(const Account& account) {
    const msg::PlayerInfo& info = account.info;
    msg::UserInfo user{.acc_id = info.acc_id_str, .name = info.name, .icon = info.icon, .level = info.level};
    user.score = info.qualifying_newer_score;
    user.main_role_id = info.captain;
    return user;
}

Room::Room(Platform& platform, std::string roomId, msg::MatchType matchType, msg::LeagueType leagueType)
    : id(std::move(roomId))
    , type(matchType)
    , league(leagueType)
    , m_platform(platform)
    , m_sideSize(type == msg::MatchType::MT_NORMAL ? 3 : 1) {
    if (league != msg::LeagueType::LT_ROOM && league != msg::LeagueType::LT_QUALIFYING) throw Refusal(GAME_NOT_OPEN);
    // Without a mode, MatchData() leaves the scene at 0, and Rooms::Update() then picks a court.
    if (type == msg::MatchType::MT_NORMAL) return;
    m_mode = &OrRefuse(ModeBetweenPersons(platform.tables, type, league), GAME_NOT_OPEN);
}

// Returns 0 if the stage should have ended already, because this machine has slept.
uint32_t Room::secondsLeft() const {
    const auto left = std::chrono::ceil<std::chrono::seconds>(stageEnd - Clock::Now());
    // With 1.2 s left, this returns 2. Three seconds too late, it returns 0; without the limit,
    // the negative number would become a huge unsigned one.
    return static_cast<uint32_t>(std::max(left.count(), std::chrono::seconds::rep{}));
}

// ---- seats

size_t Room::FreeSeats(bool isHome) const {
    // Absent members still take up their seats. Seat(), ChangeSide() and Absorb() check for space
    // before they add to a side, which keeps this difference from falling below 0.
    return m_sideSize - static_cast<size_t>(std::ranges::count(members, isHome, &Member::isHome));
}

bool Room::isNextAtHome() const {
    // A ranked party stays together at home, so that Absorb() can put rivals on the other side.
    // Elsewhere a tie goes to the home side, so players who join an empty room are seated home,
    // away, home and so on.
    return league == msg::LeagueType::LT_QUALIFYING || FreeSeats(true) >= FreeSeats(false);
}

void Room::Seat(const Account& account) {
    if (account.info.captain == 0) throw Refusal(NOT_ENOUGH_ROLES);
    if (isFull()) throw Refusal(ROOM_FULL);
    // The captain is a preliminary role, which the player keeps unless he selects another one in
    // Rooms::Choose().
    members.push_back({.player = account.id(), .isHome = isNextAtHome(), .role = account.info.captain});
}

bool Room::IsOpenTo(const Account& account) const {
    return league != msg::LeagueType::LT_QUALIFYING ||
           account.info.level >= m_platform.tables.features.GetUnlockLevel("UIQualifyingNewer");
}

void Room::ChangeSide(Member& member) {
    if (league == msg::LeagueType::LT_QUALIFYING) throw Refusal(INVALID_OPERATION);
    if (FreeSeats(!member.isHome) == 0) {
        const auto isAbsentRival = [&](const Member& other) {
            return other.isHome != member.isHome && IsAbsent(other);
        };
        // An exchange leaves the number of players on each side unchanged, so it works even though
        // the other side is full.
        return Exchange(member, OrRefuse(FindIf(members, isAbsentRival), ROOM_FULL));
    }
    member.isHome = !member.isHome;
    member.wantsSeatOf = 0;
}

// Both must be on different sides, or the sides would lose their balance. ChangeSide() and
// Rooms::ChangePlaces() make sure of that.
void Room::Exchange(Member& one, Member& other) {
    for (Member* member : {&one, &other}) {
        member->isHome = !member->isHome;
        member->wantsSeatOf = 0;
    }
}

void Room::SwapSides() {
    for (Member& member : members) member.isHome = !member.isHome;
}

bool Room::Absorb(const Room& party) {
    // The whole party goes to the side with more free seats, or away on a tie. If it doesn't fit
    // there, it fits nowhere. Its members are added at the end, so the host remains the first.
    const bool isHome = FreeSeats(true) > FreeSeats(false);
    if (party.type != type || party.league != league || party.members.size() > FreeSeats(isHome)) return false;
    for (const Member& member : party.members) members.push_back({member.player, isHome, member.role});
    return true;
}

void Room::FillWithComputers() {
    std::vector<uint32_t> roles = m_platform.tables.roles.GetRoleIdList(Clock::UnixSeconds());
    for (const Member& member : members) {
        // The last role is left in the list, because each draw below needs something to choose
        // from.
        if (roles.size() > 1) std::erase(roles, member.role);  // no computer should play the same role as a person
    }
    std::vector<uint32_t> rivals = league == msg::LeagueType::LT_QUALIFYING ? RankedRivals() : std::vector<uint32_t>();
    for (const bool isHome : {true, false}) {
        // Ranked rivals are used only for a side without any person; a partly filled side gets
        // ordinary roles. `choice` is a reference, so a role drawn for the home side is also gone
        // for the away side.
        std::vector<uint32_t>& choice = FreeSeats(isHome) == m_sideSize && !rivals.empty() ? rivals : roles;
        for (size_t left = FreeSeats(isHome); left > 0; --left) {
            const auto drawn = choice.begin() + m_platform.RandomBelow(choice.size());
            // A computer has no account: its `player` is a number counted from 1, which AddSide()
            // sends as npc_id.
            m_computers.push_back({.player = m_computers.size() + 1, .isHome = isHome, .role = *drawn});
            // The last entry stays and may repeat: if two roles are left for three seats, the
            // third computer plays the same one as the second.
            if (choice.size() > 1) choice.erase(drawn);
        }
    }
}

// Returns the computer players whom a ranked team meets if it has no human rivals: those of the easy, normal or hard
// practice match. The highest grade in the team decides which.
std::vector<uint32_t> Room::RankedRivals() const {
    const Tables& tables = m_platform.tables;
    uint32_t score = 0;
    for (const Member& member : members)
        score = std::max(score, m_platform.Look(member.player).info.qualifying_newer_score);
    const QualifyingNewerConfig::Grade* const grade = tables.ranks.GetGrade(score);
    std::vector<uint32_t> rivals;
    const auto add = [&](uint32_t npc) {
        // Each computer player is listed once, so that one who appears in several modes isn't
        // drawn more often.
        if (tables.computers.NPCDatas.Contains(npc) && std::ranges::count(rivals, npc) == 0) rivals.push_back(npc);
    };
    for (const auto& [number, mode] : tables.modes.modes) {
        // Without a grade, no mode passes, and the empty result makes FillWithComputers() use
        // ordinary roles.
        if (!grade || static_cast<uint32_t>(mode.level) != grade->enemy_ai ||
            mode.matchType != core::MatchType::MT_NORMAL || mode.leagueType != core::LeagueType::LT_PRACTISE)
            continue;
        for (const auto& [position, npc] : mode.mappedNPC) add(npc);
        for (const auto& group : mode.unmappedNPC) std::ranges::for_each(group.value_or(std::vector<uint32_t>()), add);
    }
    return rivals;
}

Room::Member* Room::Find(PlayerId player) {
    return FindBy(members, &Member::player, player);
}

bool Room::IsAbsent(const Member& member) const {
    // This relies on the order of the stages. From the confirmation on, a member without a
    // connection counts as present and keeps his seat.
    return stage <= Stage::searching && !m_platform.IsOnline(member.player);
}

bool Room::isMatchable() const {
    return stage == Stage::searching && waitsUntil <= Clock::Now() &&
           std::ranges::none_of(members, std::bind_front(&Room::IsAbsent, this));
}

uint32_t Room::PlaceOf(const Member& member) const {
    const auto isMate = [&](const Member& other) { return other.isHome == member.isHome; };
    // Counts the mates stored before him: for home, away, home, the third member gets place 1. The
    // range ends at his address, so `member` must be an element of `members`, not a copy.
    return static_cast<uint32_t>(std::count_if(members.data(), &member, isMate));
}

// ---- room messages and match data

msg::RoomInfo Room::Info() const {
    return {.id = id,
            .master_acc_id = std::to_string(members.front().player),
            .home_info = SideInfo(true),
            .away_info = SideInfo(false)};
}

std::vector<msg::RoomMemberInfo> Room::SideInfo(bool isHome) const {
    std::vector<msg::RoomMemberInfo> side;
    const auto add = [&](const Member& member) -> msg::RoomMemberInfo& {
        // Absent members are skipped, so those behind them move up. Once nobody counts as absent,
        // these places agree with PlaceOf(). Computers follow the persons.
        const auto place = static_cast<uint32_t>(side.size());
        return side.emplace_back(
            msg::RoomMemberInfo{.pos = place, .state = msg::RoomUserState::RUS_NORMAL, .role_id = member.role});
    };
    for (const Member& member : members) {
        if (member.isHome == isHome && !IsAbsent(member))
            add(member).user_info = UserInfoOf(m_platform.Look(member.player));
    }
    for (const Member& computer : m_computers) {
        if (computer.isHome != isHome) continue;
        msg::RoomMemberInfo& info = add(computer);
        info.npc_flag = 1;
        info.npc_info = msg::NpcInfo{.npc_id = computer.role, .npc_name = NameOf(m_platform.tables, computer.role)};
    }
    return side;
}

msg::MatchDetailData Room::MatchData() const {
    msg::MatchDetailData match{.match_type = type, .league_type = league, .isPvP = 1};
    match.game_mode_id = m_mode ? m_mode->ID : 0;
    match.match_time = m_mode ? m_mode->time : m_platform.options.matchSeconds;
    match.overtime_limit = m_platform.options.overtimeSeconds;
    if (m_mode) match.scene_id = ParseOr<uint32_t>(m_mode->scene);
    // The home side must come first for its indices to begin at 0.
    AddSide(match, true);
    AddSide(match, false);
    return match;
}

// Adds one side to the match data. The indices of its players continue those of the other side.
void Room::AddSide(msg::MatchDetailData& match, bool isHome) const {
    // Counts persons and computers of both sides so far. With three home players at 0 to 2, the
    // away side begins at 3.
    const auto nextIndex = [&] { return static_cast<uint32_t>(match.role_players.size() + match.npc_players.size()); };
    for (const Member& member : members) {
        if (member.isHome != isHome) continue;
        Account account = m_platform.Look(member.player);
        msg::PlayerData person = Matches::PlayerDataOf(account, {member.role}, isHome);
        person.pos = PlaceOf(member);
        // The host is recognized by his address, so the loop must use references to the members.
        person.is_room_master = &member == &members.front();
        person.roles.front().index = nextIndex();
        match.role_players.push_back(std::move(person));
    }
    for (const Member& computer : m_computers) {
        if (computer.isHome != isHome) continue;
        match.npc_players.push_back({.npc_id = static_cast<uint32_t>(computer.player),
                                     .npc_roles = {{.npc_role_id = computer.role, .index = nextIndex()}},
                                     .is_home_field = isHome,
                                     .npc_name = NameOf(m_platform.tables, computer.role)});
    }
}

}  // namespace hc::standin
