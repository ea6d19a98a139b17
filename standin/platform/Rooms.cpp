#include "standin/platform/Rooms.h"

#include <algorithm>

#include "base/Find.h"
#include "base/ParseNumber.h"
#include "base/Text.h"
#include "schema/KeyValues.h"
#include "standin/Tables.h"
#include "standin/platform/Matches.h"
#include "standin/platform/RequestHandlers.h"

namespace hc::standin {

namespace {

using namespace std::chrono_literals;
using enum msg::MsgID;
using enum msg::ErrorID;
using enum msg::RoomActionType;
using Stage = Room::Stage;

constexpr std::chrono::seconds kChoiceTime = 20s, kPreparationTime = 2s;
constexpr auto kTimeToReturn = 10s;
constexpr auto kLongestSearch = 18s;
constexpr auto kPauseAfterQuestion = 30s;
constexpr uint32_t kFinalChoice = 1;  // flag of a final choice; without it, the player only looks at a role

void SettleRoomMatch(RequestContext& context, const Outcome& outcome, msg::ExitGameResp& answer) {
    const char* const awards = outcome.hasWon ? "gMatchWinGoods" : "gMatchLoseGoods";
    if (outcome.counts) answer.awards = ToList(context.tables.GoodsOfSetting(awards));
    // All other modes take about a third of the time, and so earn a third.
    if (answer.match_type != msg::MatchType::MT_NORMAL) {
        for (msg::KeyValueData& award : answer.awards) award.value /= 3;
    }
    if (answer.league_type == msg::LeagueType::LT_QUALIFYING) {
        SettleRanked(context, outcome, answer);
    } else {
        answer.custom_room.emplace();
    }
}

// Returns a message about another player's action in the room.
msg::RoomActionResp ActionNews(msg::RoomActionType type, const Room& room, const Account& actor,
                               const std::optional<msg::RoomPostionAction>& seats = {}) {
    return {.user_info = UserInfoOf(actor),
            .type = type,
            .room_id = room.id,
            .match_type = room.type,
            .league_type = room.league,
            .pos_action = seats};
}

// Returns the member whose seat the request names.
Room::Member& RivalOf(Room& room, const msg::RoomActionReq& request) {
    const std::string id = request.pos_action ? request.pos_action->dest_acc_id : "";
    return OrRefuse(room.Find(ParseOr<PlayerId>(id)), NOT_FIND_PLAYER);
}

// Copies the match type and the league type from a request to its response.
template <class To, class From>
void CopyKind(To& to, const From& from) {
    to.match_type = from.match_type;
    to.league_type = from.league_type;
}

}  // namespace

Rooms::Rooms(Platform& platform, Matches& matches) : m_platform(platform), m_matches(matches) {
    platform.Answer(CreateRoomReqID, CreateRoomRespID, this, &Rooms::Create);
    platform.Answer(JoinRoomReqID, JoinRoomRespID, this, &Rooms::Join);
    platform.Answer(ExitRoomReqID, ExitRoomRespID, this, &Rooms::Exit);
    platform.Answer(RoomActionReqID, RoomActionRespID, this, &Rooms::Act);
    platform.Answer(StartMatchReqID, StartMatchRespID, this, &Rooms::Start);
    platform.Answer(CancelMatchReqID, CancelMatchRespID, this, &Rooms::Cancel);
    platform.Handle<msg::GetRoomInfo>(GetRoomInfoID, std::bind_front(&Rooms::TellHisRoom, this));
    platform.Handle<msg::MatchingConfirmed>(MatchingConfirmedID, std::bind_front(&Rooms::Confirm, this));
    platform.Handle<msg::SelectFightRole>(SelectFightRoleID, std::bind_front(&Rooms::Choose, this));
    m_subscriptions.push_back(platform.onLeft.Add(std::bind_front(&Rooms::OnLeft, this)));
    m_subscriptions.push_back(platform.onEntered.Add(std::bind_front(&Rooms::OnEntered, this)));
}

Room* Rooms::RoomOf(PlayerId player) {
    return FindIf(m_rooms, [&](Room& room) { return room.Find(player) != nullptr; });
}

Room& Rooms::RoomAt(Stage stage, PlayerId player) {
    Room* room = RoomOf(player);
    if (!room || room->stage != stage) throw Refusal(OP_INVALID_WITHSTATE);
    return *room;
}

template <class T>
void Rooms::TellAll(const Room& room, msg::MsgID id, const T& message, PlayerId except) {
    for (const Room::Member& member : room.members) {
        if (member.player != except) m_platform.Tell(member.player, id, message);
    }
}

// ---- gathering

void Rooms::Create(RequestContext& context, const msg::CreateRoomReq& request, msg::CreateRoomResp& answer) {
    CopyKind(answer, request);
    answer.acc_id = context.account.info.acc_id_str;
    const PlayerId player = context.account.id();
    Room* const old = RoomToLeave(player);
    if (request.league_type == msg::LeagueType::LT_CAREER) {
        StartSection(context, m_matches, request.career.value_or(msg::CareerMatchReq()));
    } else if (request.league_type == msg::LeagueType::LT_PRACTISE) {
        StartDrill(context, m_matches, request.practise.value_or(msg::PractiseMatchReq()));
    } else {
        Room room(m_platform, std::to_string(++m_lastId), request.match_type, request.league_type);
        room.Seat(context.account);
        m_matches.Leave(player);
        answer.room_info = m_rooms.emplace_back(std::move(room)).Info();
    }
    Leave(old, player);
}

// Replaces a room by one for another type of match. Its guests stay, but take new seats. Those whose level is too low
// for the new league leave the room. So do absent ones, if the others take all seats. Its invitations remain valid.
void Rooms::ChangeKind(Room& old, const Account& master, const msg::RoomActionReq& request) {
    if (!old.isMaster(master.id())) throw Refusal(INVALID_OPERATION);
    Room changed(m_platform, old.id, request.match_type, request.league_type);
    std::vector<PlayerId> excluded;
    std::stable_partition(old.members.begin(), old.members.end(),
                          [&](const Room::Member& member) { return !old.IsAbsent(member); });
    for (const Room::Member& member : old.members) {
        const Account account = m_platform.Look(member.player);
        const bool hasSeat = !old.IsAbsent(member) || !changed.isFull();
        const bool mayStay = old.isMaster(member.player) || (hasSeat && changed.IsOpenTo(account));
        mayStay ? changed.Seat(account) : excluded.push_back(member.player);
    }
    for (const PlayerId guest : excluded) {
        m_platform.Tell(guest, DestroyRoomID, msg::DestroyRoom{.result = Code(INVITEE_LEVEL_NOT_ENOUGH)});
    }
    changed.searchBeganAt = old.searchBeganAt;
    Close(old);
    const Room& room = m_rooms.emplace_back(std::move(changed));
    TellAll(room, RoomActionRespID, ActionNews(request.type, room, master), master.id());
}

void Rooms::Close(const Room& room) {
    m_rooms.remove_if([&](const Room& each) { return &each == &room; });
}

void Rooms::Join(RequestContext& context, const msg::JoinRoomReq& request, msg::JoinRoomResp& answer) {
    const PlayerId player = context.account.id();
    CopyKind(answer, request);
    set_mayBeInvitedAgain(player, true);  // even if he accepts in vain, so that his host can mend that
    Room& room = OrRefuse(FindBy(m_rooms, &Room::id, request.room_id), INVITE_OUT_DUE);
    if (room.stage != Stage::gathering) throw Refusal(ALREADY_START_MATCHING);
    if (!room.Find(player)) {
        // The host may have changed the league since he sent the invitation.
        if (!room.IsOpenTo(context.account)) throw Refusal(INVITEE_LEVEL_NOT_ENOUGH);
        Room* const old = RoomToLeave(player);
        room.Seat(context.account);
        Leave(old, player);
        m_matches.Leave(player);
        TellRoom(room, player);
    }
    answer.match_type = room.type;
    answer.league_type = room.league;
    answer.room_info = room.Info();
}

void Rooms::Exit(RequestContext& context, const msg::ExitRoomReq& request, msg::ExitRoomResp& answer) {
    CopyKind(answer, request);
    const PlayerId player = context.account.id();
    answer.acc_id = context.account.info.acc_id_str;
    Room* const room = RoomToLeave(player);
    if (room && room->members.size() > 1) set_mayBeInvitedAgain(player, false);
    Leave(room, player);
}

void Rooms::Act(RequestContext& context, const msg::RoomActionReq& request, msg::RoomActionResp& answer) {
    CopyKind(answer, request);
    answer.type = request.type;
    Room& room = RoomAt(Stage::gathering, context.account.id());
    answer.room_id = room.id;
    switch (request.type) {
        case RAT_INVITE:
            return Invite(room, context.account, request);
        case RAT_CHANGE_ROOM:
            return ChangeKind(room, context.account, request);
        case RAT_CHANGE_POS:
            return ChangePlaces(room, context.account, request);
        case RAT_CANCEL_CHANGE_POS:
            return CancelChange(room, context.account, request);
        case RAT_READY:  // a match can start without it
            return;
        default:
            throw Refusal(INVALID_OPERATION);
    }
}

// Moves a player to the other side. If the request names a rival, the two change places, once both have asked for it.
void Rooms::ChangePlaces(Room& room, const Account& account, const msg::RoomActionReq& request) {
    m_platform.CheckRateLimit(account.id());  // every change moves the seats on the others' screens
    if (!request.pos_action) throw Refusal(INVALID_OPERATION);
    Room::Member& member = *room.Find(account.id());
    if (request.pos_action->dest_acc_id.empty()) {
        const bool goesHome = request.pos_action->dest_side == static_cast<uint32_t>(msg::TeamType::TT_HOME);
        if (member.isHome != goesHome) room.ChangeSide(member);
        return TellRoom(room);
    }
    Room::Member& rival = RivalOf(room, request);
    if (rival.isHome == member.isHome) throw Refusal(OP_INVALID_WITHSTATE);
    const bool isAgreed = rival.wantsSeatOf == member.player;
    if (isAgreed) {
        room.Exchange(member, rival);
        TellRoom(room);
    } else {
        CheckPause(m_seatRequests, member.player, rival.player);
        member.wantsSeatOf = rival.player;
    }
    m_platform.Tell(rival.player, RoomActionRespID,
                    ActionNews(isAgreed ? RAT_NOTIFY_CONFIRM_CHANGE_POS : RAT_NOTIFY_CHANGE_POS, room, account,
                               request.pos_action));
}

// Ends a player's wish to change places with another, or the other's wish to do so with him.
void Rooms::CancelChange(Room& room, const Account& account, const msg::RoomActionReq& request) {
    Room::Member& member = *room.Find(account.id());
    Room::Member& rival = RivalOf(room, request);
    if (member.wantsSeatOf != rival.player && rival.wantsSeatOf != member.player) throw Refusal(OP_INVALID_WITHSTATE);
    member.wantsSeatOf = rival.wantsSeatOf = 0;
    m_platform.Tell(rival.player, RoomActionRespID,
                    ActionNews(RAT_NOTIFY_CANCEL_CHANGE_POS, room, account, request.pos_action));
}

void Rooms::Invite(const Room& room, const Account& inviter, const msg::RoomActionReq& request) {
    const PlayerId guest = FindOnlinePlayer(m_platform, request.user_info);
    // A player who is alone in his own room can still be invited, because two players who want to meet may each have
    // opened a room.
    const Room* const his = RoomOf(guest);
    if (his && (his == &room || his->members.size() > 1 || his->stage != Stage::gathering))
        throw Refusal(FRIEND_IN_ROOM);
    if (m_matches.IsPlaying(guest)) throw Refusal(FRIEND_IN_MATCH);
    m_platform.CheckRateLimit(inviter.id());
    CheckPause(m_invitations, inviter.id(), guest);
    msg::RoomActionResp invitation = ActionNews(RAT_NOTIFY_INVITE, room, inviter);
    invitation.invite_source = request.invite_source;
    m_platform.Tell(guest, RoomActionRespID, invitation);
}

// Records an invitation, or a request to change places. Throws a Refusal if the same player was asked by the same one
// within the last 30 s. He may have declined, and nobody should pester him.
void Rooms::CheckPause(Questions& earlier, PlayerId from, PlayerId to) {
    const Clock::Duration now = Clock::Now();
    std::erase_if(earlier, [&](const auto& entry) { return now - entry.second.askedAt > kPauseAfterQuestion; });
    const auto [question, isNew] = earlier.try_emplace(std::pair(from, to));
    if (!isNew && !question->second.mayRepeat) throw Refusal(INVITE_LIMIT);
    question->second = {now};
}

// Whoever accepts an invitation, or loses his connection, hasn't declined, and may need another one. So all who have
// invited him can do so once more at once, unless he has left others on purpose since. An older client may open a room
// of its own after a lost connection, so that doesn't count.
void Rooms::set_mayBeInvitedAgain(PlayerId guest, bool mayBe) {
    for (auto& [players, invitation] : m_invitations) {
        if (players.second == guest) invitation.mayRepeat = mayBe;
    }
}

// Returns the player's room, or nullptr. Throws a Refusal once roles are being chosen, since nobody can leave then.
Room* Rooms::RoomToLeave(PlayerId player) {
    Decline(player);
    Room* room = RoomOf(player);
    if (room && room->stage >= Stage::choosing) throw Refusal(ALREADY_GAMING);
    return room;
}

// Takes a player out of his room. If he is the host, the room is closed.
void Rooms::Leave(Room* room, PlayerId player) {
    if (!room) return;
    if (room->isMaster(player)) {
        TellAll(*room, DestroyRoomID, msg::DestroyRoom{.result = Code(MASTER_EXIT)}, player);
        Close(*room);
    } else {
        std::erase_if(room->members, [&](const Room::Member& member) { return member.player == player; });
        TellAll(*room, NotifyRoomUserExitID,
                msg::NotifyRoomUserExit{std::to_string(player), std::to_string(room->members.front().player)});
    }
}

void Rooms::TellRoom(const Room& room, PlayerId except) {
    const msg::RoomInfo info = room.Info();
    const msg::NotifyRoomUser news{
        .master_acc_id = info.master_acc_id, .home_info = info.home_info, .away_info = info.away_info};
    TellAll(room, NotifyRoomUserID, news, except);
}

// Describes the player's room to him, and whether it is searching. A restarted client asks for its room only once the
// hall is loaded, and has missed earlier messages about the search.
void Rooms::TellHisRoom(PlayerId player, const msg::GetRoomInfo&) {
    const Room* const room = RoomOf(player);
    msg::NotifyRoomInfo news;
    if (room) news = {.match_type = room->type, .league_type = room->league, .room_info = room->Info()};
    m_platform.Tell(player, NotifyRoomInfoID, news);
    // Sends nothing if no search is on, because clients ask for their room again whenever a search ends.
    if (room && room->stage == Stage::searching) TellSearch(*room, player);
}

// ---- starting the match

void Rooms::Start(RequestContext& context, const msg::StartMatchReq& request, msg::StartMatchResp& answer) {
    const PlayerId player = context.account.id();
    CopyKind(answer, request);
    const Room* const his = RoomOf(player);
    if (his && (his->stage == Stage::searching || his->stage == Stage::confirming))
        throw Refusal(ALREADY_START_MATCHING);
    Room& room = RoomAt(Stage::gathering, player);
    if (!room.isMaster(player)) throw Refusal(INVALID_OPERATION);
    const bool searches = room.league == msg::LeagueType::LT_QUALIFYING;
    for (const Room::Member& member : std::vector(room.members)) {
        if (!searches && room.IsAbsent(member)) Leave(&room, member.player);
    }
    answer.acc_id = context.account.info.acc_id_str;
    answer.room_id = room.id;
    answer.aver_time = searches ? kSearchTime.count() : 0;
    TellAll(room, StartMatchRespID, answer, player);
    if (!searches) {
        if (room.members.size() > 1) DrawSides(room);
        return BeginChoosing(room);
    }
    room.stage = Stage::searching;
    room.searchBeganAt = Clock::Now();
    room.stageEnd = Clock::Now() + kSearchTime;
}

void Rooms::Cancel(RequestContext& context, const msg::CancelMatchReq& request, msg::CancelMatchResp& answer) {
    CopyKind(answer, request);
    answer.acc_id = context.account.info.acc_id_str;
    if (Decline(context.account.id())) return;
    Room& room = RoomAt(Stage::searching, context.account.id());
    room.stage = Stage::gathering;
    TellAll(room, CancelMatchRespID, answer, context.account.id());
}

// Finds other rooms for a match. If there are guests, who haven't started the search, everybody must confirm it.
void Rooms::EndSearch(Room& room) {
    Room match = room;
    std::vector<Room*> parties = {&room};
    for (Room& other : m_rooms) {
        if (&other != &room && other.isMatchable() && match.Absorb(other)) parties.push_back(&other);
    }
    const bool hasGuests = match.members.size() > parties.size();
    hasGuests ? AskToConfirm(std::move(match), parties) : BeginMatch(match, parties);
}

// Replaces the rooms of all parties by the match.
void Rooms::BeginMatch(const Room& match, const std::vector<Room*>& parties) {
    Room& room = m_rooms.emplace_back(match);
    for (const Room* const party : parties) Close(*party);
    DrawSides(room);
    BeginChoosing(room);
}

// Decides at random which side is the home side, because that side has an advantage: if two players reach a ball in the
// same turn of the match, the home side gets it.
void Rooms::DrawSides(Room& room) {
    if (m_platform.RandomBelow(2) == 0) room.SwapSides();
}

void Rooms::BeginChoosing(Room& room) {
    room.FillWithComputers();
    room.stage = Stage::choosing;
    room.stageEnd = Clock::Now() + kChoiceTime;
    for (const Room::Member& member : room.members) TellChoice(room, member);
}

void Rooms::TellChoice(const Room& room, const Room::Member& member) {
    const msg::RoomInfo info = room.Info();
    msg::NotifyMatchInfo news{.match_type = room.type,
                              .league_type = room.league,
                              .home_info = info.home_info,
                              .away_info = info.away_info,
                              .my_side = member.isHome,
                              .time = kChoiceTime.count(),
                              .game_room_id = room.id};
    news.remain_time = room.secondsLeft();
    const Account account = m_platform.Look(member.player);
    for (const msg::RoleInfo& role : account.extra().roles) news.role_list.push_back(role.id);
    m_platform.Tell(member.player, NotifyMatchInfoID, news);
}

void Rooms::Choose(PlayerId player, const msg::SelectFightRole& request) {
    msg::NotifySelectFightRole news{.acc_id = std::to_string(player), .flag = request.flag, .role_id = request.role_id};
    try {
        Room& room = RoomAt(Stage::choosing, player);
        Room::Member& member = *room.Find(player);
        if (member.hasChosen && member.role == request.role_id) return;  // repeated request, in case the first was lost
        if (member.hasChosen) throw Refusal(OP_INVALID_WITHSTATE);
        Account account = m_platform.Look(player);
        member.role = OrRefuse(account.FindRole(request.role_id), NOT_OWNED_ROLE).id;
        member.hasChosen = request.flag == kFinalChoice;
        news.role_pos = room.PlaceOf(member);
        TellAll(room, NotifySelectFightRoleID, news);
        if (std::ranges::all_of(room.members, &Room::Member::hasChosen)) Prepare(room);
    } catch (const Refusal& refusal) {
        news.result = Code(refusal.code);
        m_platform.Tell(player, NotifySelectFightRoleID, news);
    }
}

// Ends the choice of roles. A player who hasn't decided gets the role that he looked at last.
void Rooms::Prepare(Room& room) {
    room.stage = Stage::preparing;
    room.stageEnd = Clock::Now() + kPreparationTime;
    for (const Room::Member& member : room.members) TellPreparation(room, member);
}

void Rooms::TellPreparation(const Room& room, const Room::Member& member) {
    m_platform.Tell(member.player, NotifyEntryPrePareID,
                    msg::NotifyEntryPrePare{.prepare_time = room.secondsLeft(), .select_role_id = member.role});
}

bool Rooms::hasTimers() const {
    return std::ranges::any_of(m_rooms, [](const Room& room) { return room.stage != Stage::gathering; });
}

// Handles one room per call, because its next stage may remove other rooms.
void Rooms::Update() {
    TakeOutOverdue();
    const auto isDue = [](const Room& room) {
        return room.stageEnd <= Clock::Now() && (room.stage > Stage::searching || room.isMatchable());
    };
    const auto room = std::ranges::find_if(m_rooms, isDue);
    if (room == m_rooms.end()) return;
    if (room->stage == Stage::searching) return EndSearch(*room);
    if (room->stage == Stage::confirming) return EndConfirmation(*ConfirmationOf(room->members.front().player));
    if (room->stage == Stage::choosing) return Prepare(*room);
    const Room ended = std::move(*room);
    m_rooms.erase(room);
    msg::MatchDetailData match = ended.MatchData();
    if (match.scene_id == 0) match.scene_id = NextCourt(ended);
    m_matches.Announce(std::move(match), SettleRoomMatch);
}

// Returns the court after the one where the room's host played last. If the court changed with each match of all
// players, two who start matches in turn would each see only one court.
uint32_t Rooms::NextCourt(const Room& room) {
    const std::string setting = m_platform.tables.common.GetString("gFreePracticeScene");
    const auto courts = Split(setting, '&');
    const PlayerId master = room.members.front().player;
    const auto last = m_lastCourts.find(master);
    // The servers may have restarted since his last match. The account still has the number of his ranked matches.
    const size_t next =
        last != m_lastCourts.end() ? last->second + 1 : m_platform.Look(master).info.qualifying_newer->total_race_times;
    const size_t court = next % courts.size();
    for (const Room::Member& member : room.members) m_lastCourts[member.player] = court;
    return ParseOr<uint32_t>(courts[court]);
}

// ---- players who disconnect and reconnect

void Rooms::OnLeft(PlayerId player) {
    Room* const room = RoomOf(player);
    if (!room || room->stage >= Stage::choosing) return;
    m_lostAt[player] = Clock::Now();
    TellRoom(*room);
}

void Rooms::OnEntered(PlayerId player, bool isSameClient) {
    set_mayBeInvitedAgain(player, true);
    const bool wasAbsent = m_lostAt.erase(player) > 0;
    Room* const room = RoomOf(player);
    if (!room) return;
    if (wasAbsent) TellRoom(*room, player);
    TellSearch(*room, player);
    // A restarted client first loads the hall. Before that, it can't ask the player to confirm a match.
    if (room->stage == Stage::searching) Prolong(*room, isSameClient ? kSearchTime : kTimeToReturn);
    if (room->stage == Stage::choosing) TellChoice(*room, *room->Find(player));
    if (room->stage == Stage::preparing) TellPreparation(*room, *room->Find(player));
    if (room->stage == Stage::confirming) AskAgain(player);  // this may end the room
}

// Tells a player who has returned whether his room is searching. He may have missed that even if he seemed to be there:
// messages are lost before the platform notices that his connection is. Otherwise his client might show a search for
// ever or, if he is the host, begin another one.
void Rooms::TellSearch(const Room& room, PlayerId player) {
    const std::string master = std::to_string(room.members.front().player);
    if (room.stage == Stage::searching) {
        const msg::StartMatchResp news{.acc_id = master, .match_type = room.type, .league_type = room.league};
        m_platform.Tell(player, StartMatchRespID, news);
    } else if (room.stage == Stage::gathering && room.searchBeganAt > 0s) {
        // Not a success: his client would take the next search for the one that has been cancelled.
        const msg::CancelMatchResp news{.acc_id = master,
                                        .match_type = room.type,
                                        .league_type = room.league,
                                        .result = Code(OP_INVALID_WITHSTATE)};
        m_platform.Tell(player, CancelMatchRespID, news);
    }
}

// Lets a search go on for some time, because a player has returned or lost his seat. But a line that breaks again and
// again mustn't prolong it for ever.
void Rooms::Prolong(Room& room, Clock::Duration time) {
    if (Clock::Now() < room.searchBeganAt + kLongestSearch) room.waitsUntil = Clock::Now() + time;
}

// Takes out a player who hasn't come back in time. Handles one per call, because others may lose their room with him.
void Rooms::TakeOutOverdue() {
    const auto lost =
        std::ranges::find_if(m_lostAt, [](const auto& entry) { return Clock::Now() - entry.second > kTimeToReturn; });
    if (lost == m_lostAt.end()) return;
    const PlayerId player = lost->first;
    m_lostAt.erase(lost);
    Decline(player);
    Room* const room = RoomOf(player);
    if (room) Prolong(*room, kSearchTime);
    Leave(room, player);
}

}  // namespace hc::standin
