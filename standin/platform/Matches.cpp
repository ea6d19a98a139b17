#include "standin/platform/Matches.h"

#include <algorithm>
#include <utility>

#include "base/Debug.h"
#include "base/Find.h"
#include "base/ParseNumber.h"
#include "matchcore/config/MatchMsgConfig.h"
#include "schema/msg/Leagues.h"
#include "standin/Tables.h"
#include "standin/platform/RequestHandlers.h"
#include "standin/platform/Scoreboard.h"

namespace hc::standin {

namespace {

using namespace std::chrono_literals;
using enum msg::MsgID;
using enum msg::ErrorID;

constexpr std::chrono::milliseconds kTurnLength = 50ms;
constexpr uint32_t kTurnsPerCheck = 20;
constexpr uint32_t kShotClock = 18;
constexpr auto kLoadingTimeout = 30s;
constexpr auto kTimeToArrive = 10s;
constexpr auto kTimeToComeBack = 2min;
constexpr auto kLongestMatch = 1h;
constexpr auto kLongestPause = 10s;  // between two updates; a longer one means that this machine has slept
constexpr auto kJitter = 500ms;      // a quick message may be repeated this much before its cooldown ends

std::string VersionOf(const msg::GameBeginReq& begin) {
    return begin.client_vsersion;
}

std::string AttributesOf(const msg::GameBeginReq& begin) {
    return Encode(msg::GameBeginReq{.role_attrs = begin.role_attrs});
}

}  // namespace

Matches::Matches(Platform& platform, Relay& relay) : m_platform(platform), m_relay(relay) {
    platform.Handle<msg::GameBeginReq>(GameBeginReqID, std::bind_front(&Matches::OnBeginRequest, this));
    platform.Handle<msg::ExitGameReq>(ExitGameReqID, std::bind_front(&Matches::Exit, this));
    platform.Handle<msg::PVPLoadProgress>(PVPLoadProgressID, [this](PlayerId player, const auto& load) {
        TellAll(player, PVPLoadProgressBroadcastID,
                msg::PVPLoadProgressBroadcast{.acc_id = std::to_string(player), .progress = load.progress});
    });
    platform.Handle<msg::InstructionReq>(InstructionReqID, std::bind_front(&Matches::Call, this));
    m_subscriptions.push_back(platform.onEntered.Add(std::bind_front(&Matches::WelcomeBack, this)));
    m_subscriptions.push_back(platform.onHeartbeat.Add(std::bind_front(&Matches::NoteHeartbeat, this)));
    m_subscriptions.push_back(platform.onLeft.Add(std::bind_front(&Matches::NoteLoss, this)));
}

Matches::Place Matches::PlaceOf(PlayerId player) {
    const auto at = m_latest.find(player);
    if (at == m_latest.end()) return {};
    return {at->second.get(),
            FindIf(at->second->seats, [&](const Seat& seat) { return seat.ticket.player == player; })};
}

template <class T>
void Matches::TellAll(PlayerId sender, msg::MsgID id, const T& message) {
    const Match* match = PlaceOf(sender).match;
    if (!match || match->relayId == 0) return;
    for (const Seat& seat : match->seats) {
        if (!seat.hasLeft) m_platform.Tell(seat.ticket.player, id, message);
    }
}

// Passes a quick message on to the sender's side, to the other side, or to all. Drops it if he repeats it within its
// cooldown. His client doesn't prevent that, because its cooldown ends whenever the ball changes hands.
void Matches::Call(PlayerId player, const msg::InstructionReq& call) {
    m_platform.CheckRateLimit(player);
    const auto [match, sender] = PlaceOf(player);
    if (!match || match->relayId == 0) return;
    if (const auto* row = FindBy(m_platform.tables.quickMessages.matchMsgs, &MatchMsg::id, call.id)) {
        const auto [last, isFirst] = sender->calledAt.emplace(call.id, Clock::Now());
        if (!isFirst && Clock::Now() - last->second < std::chrono::seconds(row->cd) - kJitter) return;
        last->second = Clock::Now();
    }
    const auto meant = static_cast<MatchMsgRecvType>(call.obj);
    for (const Seat& seat : match->seats) {
        const bool isMate = seat.isHome == sender->isHome;
        if (seat.hasLeft || meant == (isMate ? MatchMsgRecvType::oppo : MatchMsgRecvType::self)) continue;
        m_platform.Tell(seat.ticket.player, InstructionBroadcastID,
                        msg::InstructionBroadcast{.id = call.id, .char_id = call.char_id});
    }
}

// ---- the announcement

msg::PlayerData Matches::PlayerDataOf(Account& account, const std::vector<uint32_t>& roles, bool isHome) {
    const msg::PlayerInfo& info = account.info;
    msg::PlayerData person{.acc_id = info.acc_id_str, .name = info.name, .level = info.level, .is_home_field = isHome};
    person.score = info.qualifying_newer_score;
    for (const uint32_t id : roles) {
        const msg::RoleInfo& role = OrRefuse(account.FindRole(id), NOT_OWNED_ROLE);
        person.roles.push_back({.id = id,
                                .skill_slot_info = role.skill_slot_info,
                                .fashion_slot_info = role.fashion_slot_info,
                                .index = static_cast<uint32_t>(person.roles.size()),
                                .acc_id = info.acc_id_str,
                                .is_show_fashion = role.is_show_fashion,
                                .grade = role.grade,
                                .goal_show_slot_info = role.goal_show_slot_info,
                                .ext_attrs = role.ext_attrs});
        for (const msg::FashionSlotProto& slot : role.fashion_slot_info) {
            if (FindBy(person.fashion_items, &msg::GoodsProto::id, slot.goods_id)) continue;
            if (const auto* worn = account.FindItem(slot.goods_id)) person.fashion_items.push_back(*worn);
        }
    }
    return person;
}

void Matches::Announce(msg::MatchDetailData data, Settle settle, std::optional<msg::MatchDiffDetailData> more) {
    data.random_seed = 1 + m_platform.RandomBelow(INT32_MAX - 1);
    data.room_id = std::to_string(++m_count);
    data.update_interval = kTurnLength.count();
    data.count24_time = kShotClock;
    data.enable_trace = data.isPvP;
    const auto match = std::make_shared<Match>(Match{std::move(data), std::move(more), std::move(settle)});

    std::vector<Ticket> tickets;
    for (const msg::PlayerData& person : match->data.role_players) {
        const Ticket& ticket =
            tickets.emplace_back(Ticket{ParseOr<PlayerId>(person.acc_id), Secrets::Token(), Secrets::Key()});
        match->seats.push_back({.ticket = ticket, .isHome = person.is_home_field == 1});
        Leave(ticket.player);
        m_latest[ticket.player] = match;
    }
    if (match->data.isPvP) {
        match->relayId = m_relay.Open(tickets, kTurnLength);
        m_relayed.push_back(match);
    }
    for (const Seat& seat : match->seats) SendAnnouncement(*match, seat, false);
}

void Matches::SendAnnouncement(const Match& match, const Seat& seat, bool isRejoin) {
    msg::NotifyGameStart start{.rejoin = isRejoin,
                               .match_data = match.data,
                               .diff_data = match.more,
                               .acc_id = std::to_string(seat.ticket.player),
                               .session_id = seat.ticket.session,
                               .relay_id = match.relayId != 0 ? match.relayId : Platform::kServerId,
                               .secret_key = seat.ticket.key};
    if (match.data.isPvP) start.end_point_list = {relayEndpoint};
    m_platform.Tell(seat.ticket.player, NotifyGameStartID, start);
}

// Announces the match again to a player who returns, unless he has received its result. If the match is already over,
// his client then reports its result, and gets it as the response. Once the relay has closed the match, his client gets
// the result at once, unless he was in the hall.
//
// A restarted client has no match in which it could show the result. So it isn't called back if the relay has closed,
// if the player was sent the result before, or if the match is over and he had gone to the hall.
void Matches::WelcomeBack(PlayerId player, bool isSameClient) {
    const auto [match, seat] = PlaceOf(player);
    if (!match) return;
    const Clock::Duration now = seat->returnedAt = Clock::Now();
    if (match->report) SettleAll(*match);
    if (!match->data.isPvP || seat->stage == Stage::done) return;
    const bool isClosed = match->relayId == 0;
    if (!isSameClient && std::exchange(seat->isAnswerLost, false)) seat->answeredAt.reset();
    if (!isSameClient && (isClosed || seat->answeredAt || (seat->result && seat->stage == Stage::inHall))) {
        seat->stage = Stage::done;
    } else if (!isClosed) {
        seat->stage = isSameClient && seat->stage != Stage::restarted ? Stage::calledBack : Stage::restarted;
        // The relay stays open until he can have arrived there. A restarted client must also load the match and catch
        // up, or it couldn't show the result.
        const auto timeNeeded = seat->stage == Stage::restarted ? kTimeToComeBack : kTimeToArrive;
        match->lastNeededAt = std::max(match->lastNeededAt, now - kTimeToComeBack + timeNeeded);
        SendAnnouncement(*match, *seat, true);
    } else if (seat->AwaitsEnd()) {
        TellEnd(*match, *seat);
    }
}

// Sends the player the result of a match that the relay has closed. If there is none, the match doesn't count for him.
void Matches::TellEnd(const Match& match, Seat& seat) {
    const msg::ExitGameResp blank{.acc_id = std::to_string(seat.ticket.player),
                                  .match_type = match.data.match_type,
                                  .league_type = match.data.league_type,
                                  .exit_type = msg::ExitMatchType::EMT_BLANK};
    m_platform.Tell(seat.ticket.player, ExitGameRespID, seat.result.value_or(blank));
    seat.answeredAt = Clock::Now();
}

// A client that loses the relay during a match enters the platform again, and is called back. So a player who keeps
// sending heartbeats without that has left the relay on purpose, and gone to the hall. One heartbeat doesn't show that,
// because those that a bad line has delayed arrive all at once.
void Matches::NoteHeartbeat(PlayerId player) {
    const auto [match, seat] = PlaceOf(player);
    if (!match) return;
    const Clock::Duration now = Clock::Now();
    // A client that has reconnected since the answer would soon report the result again if it needed one.
    const auto timeToAsk = seat->answeredAt >= seat->returnedAt ? 1s : kTimeToArrive;
    if (seat->answeredAt && now - std::max(*seat->answeredAt, seat->returnedAt) > timeToAsk) {
        seat->stage = Stage::done;
    } else if (match->relayId != 0 && seat->stage == Stage::inMatch && !IsAtRelay(*match, *seat)) {
        if (!seat->awaySince) seat->awaySince = now;
        if (now - *seat->awaySince > 1s) seat->stage = Stage::inHall;
    }
}

// If the connection ends within a second after the result is sent, the player hasn't received it. For example, his
// report may have been delayed until he had closed the game. Only a restarted client must then be called back as if
// nothing had been sent: any other reports the result again.
void Matches::NoteLoss(PlayerId player) {
    Seat* const seat = PlaceOf(player).seat;
    if (seat) seat->isAnswerLost = seat->answeredAt && Clock::Now() - *seat->answeredAt < 1s;
}

// Returns whether the player is connected to the relay. A connection that was last heard before he returned to the
// platform is dead, although the relay still has it. For example, his new network may block datagrams.
bool Matches::IsAtRelay(const Match& match, const Seat& seat) {
    return m_relay.HasHeard(match.relayId, seat.ticket.player, seat.returnedAt);
}

void Matches::Leave(PlayerId player) {
    const auto at = m_latest.find(player);
    if (at == m_latest.end()) return;
    const std::shared_ptr<Match> match = at->second;
    PlaceOf(player).seat->hasLeft = true;
    m_latest.erase(at);
    BeginIfAllAreReady(*match);  // the others may have waited only for him
}

// Clients connect to the relay before they load the match. So a player who has no connection to the relay after
// kTimeToArrive is in the hall's menus, even if the match still runs. A restarted client needs longer, because it loads
// the hall first. A match against the computer has no relay. Once the player has entered again, he may have left it
// without a connection, or restarted the game.
bool Matches::IsPlaying(PlayerId player) {
    const auto [match, seat] = PlaceOf(player);
    if (!match || seat->answeredAt || seat->stage == Stage::done) return false;
    if (!match->data.isPvP) return seat->returnedAt == Clock::Duration::zero();
    if (match->relayId == 0) return false;
    const auto timeToArrive = seat->stage == Stage::restarted ? kLoadingTimeout : kTimeToArrive;
    return Clock::Now() - std::max(match->announcedAt, seat->returnedAt) < timeToArrive || IsAtRelay(*match, *seat);
}

// ---- starting a match

void Matches::OnBeginRequest(PlayerId player, const msg::GameBeginReq& request) {
    const auto [match, seat] = PlaceOf(player);
    if (!match || match->relayId == 0) return;
    seat->begin = request;
    if (match->hasBegun) {
        TellBegin(*match, *seat);
        if (seat->isRefused) seat->begin.reset();  // a refused client must not count in later comparisons
        return;
    }
    BeginIfAllAreReady(*match);
}

void Matches::BeginIfAllAreReady(Match& match) {
    const auto isReady = [](const Seat& seat) { return seat.begin || seat.hasLeft; };
    if (match.relayId != 0 && !match.hasBegun && std::ranges::all_of(match.seats, isReady)) Begin(match);
}

void Matches::Begin(Match& match) {
    match.hasBegun = true;
    m_relay.Start(match.relayId);
    for (Seat& seat : match.seats) {
        if (seat.begin && !seat.hasLeft) TellBegin(match, seat);
    }
}

// Lets a client begin the match, or refuses it. Clients with different versions, or with different attributes for the
// players, would desync. So a client must agree with more than half of all clients. If there are only two and they
// differ, both are refused. A refused client no longer takes part in the match, and its report doesn't count.
void Matches::TellBegin(const Match& match, Seat& seat) {
    const auto isRight = [&](std::string (*tell)(const msg::GameBeginReq&)) {
        const auto hasLoaded = [](const Seat& each) { return each.begin.has_value(); };
        const auto agrees = [&](const Seat& each) { return each.begin && tell(*each.begin) == tell(*seat.begin); };
        return 2 * std::ranges::count_if(match.seats, agrees) > std::ranges::count_if(match.seats, hasLoaded);
    };
    const msg::ErrorID result = !isRight(VersionOf)      ? MATCH_CLIENT_VERSION_INVALID
                                : !isRight(AttributesOf) ? MATCH_CHECK_DATA_INVALID
                                                         : SUCCESS;
    m_platform.Tell(seat.ticket.player, GameBeginRespID,
                    msg::GameBeginResp{.result = Code(result), .sync_check_interval = kTurnsPerCheck});
    if (result == SUCCESS) return;
    seat.isRefused = true;
    Leave(seat.ticket.player);
}

// ---- results

void Matches::Exit(PlayerId player, const msg::ExitGameReq& report) {
    const auto [match, seat] = PlaceOf(player);
    const std::string session = report.session_id.value_or("");
    msg::ExitGameResp answer{.acc_id = std::to_string(player),
                             .match_type = report.match_type,
                             .league_type = report.league_type,
                             .exit_type = report.exit_type};
    if (report.exit_type == msg::ExitMatchType::EMT_OPTION) {
        Leave(player);
    } else if (session.empty() && report.league_type == msg::LeagueType::LT_PRACTISE) {
        m_platform.Change(player, [&](RequestContext& context) { SettleOwnPractice(context, report, answer); });
    } else if (!seat || !Secrets::AreEqual(session, seat->ticket.session) ||
               (match->data.isPvP && !(match->hasBegun && seat->begin))) {
        answer.result = Code(INVALID_SESSION);
    } else {
        if (!match->report) AcceptReport(*match, report);
        SettleAll(*match);
        if (!seat->result) throw Error("The result can't be saved yet.");
        answer = *seat->result;
        seat->answeredAt = Clock::Now();
        seat->isAnswerLost = false;
    }
    m_platform.Tell(player, ExitGameRespID, answer);
}

void Matches::AcceptReport(Match& match, const msg::ExitGameReq& report) {
    match.report = report;
    for (Seat& seat : match.seats) seat.hasMissedMatch = match.data.isPvP && !seat.begin;
}

void Matches::SettleAll(Match& match) {
    msg::ExitGameResp board{.match_type = match.data.match_type,
                            .league_type = match.data.league_type,
                            .exit_type = msg::ExitMatchType::EMT_END};
    FillScoreboard(board, match.data, *match.report);
    for (Seat& seat : match.seats) {
        if (!seat.result && !seat.isRefused) SettleSeat(match, seat, *match.report, board);
    }
}

// Settles a match whose result nobody has reported. Everybody who had loaded it and then left has lost, because players
// would otherwise close the game to avoid a defeat. A player who has returned, but can't reach the relay, doesn't lose.
// If players of both sides have lost their connections, the network has probably failed. Then they don't lose either.
void Matches::SettleAbandoned(Match& match) {
    const auto isLost = [&](const Seat& seat) {
        return seat.begin && !seat.hasLeft && !m_platform.IsOnline(seat.ticket.player) && !IsAtRelay(match, seat);
    };
    const auto hasLostPlayers = [&](bool isHome) {
        return std::ranges::any_of(match.seats,
                                   [&](const Seat& seat) { return seat.isHome == isHome && isLost(seat); });
    };
    const bool hasNetworkFailed = hasLostPlayers(true) && hasLostPlayers(false);
    for (Seat& seat : match.seats) {
        const bool isCalledBack = seat.stage == Stage::calledBack || seat.stage == Stage::restarted;
        const bool isCutOff = isCalledBack && m_platform.IsOnline(seat.ticket.player);
        const bool hasGone = seat.hasLeft || !IsAtRelay(match, seat);
        if (!seat.begin || seat.isRefused || isCutOff || !hasGone || (hasNetworkFailed && isLost(seat))) continue;
        seat.hasLeft = true;
        SettleSeat(match, seat, {},
                   {.match_type = match.data.match_type,
                    .league_type = match.data.league_type,
                    .exit_type = msg::ExitMatchType::EMT_FEW_END});
    }
}

// Gives a player his result. If his account can't be saved, the next attempt follows when any player of the match
// reports the result or reconnects.
void Matches::SettleSeat(const Match& match, Seat& seat, const msg::ExitGameReq& report, msg::ExitGameResp answer) {
    const PlayerId player = seat.ticket.player;
    const bool isAhead = seat.isHome ? answer.home_score > answer.away_score : answer.away_score > answer.home_score;
    const Outcome outcome{report, isAhead && !seat.hasLeft, IsBest(answer, player), !seat.hasMissedMatch};
    answer.acc_id = std::to_string(player);
    answer.result = Code(outcome.hasWon ? SUCCESS : MATCH_LOSE);
    try {
        m_platform.Change(player, [&](RequestContext& context) {
            match.settle(context, outcome, answer);
            if (seat.hasLeft) answer.awards.clear();
            context.account.Give(answer.awards);
        });
    } catch (const Refusal& refusal) {
        answer.result = Code(refusal.code);
    } catch (const Error& error) {
        return Debug::LogWarningFormat("Stand-in: A match result isn't saved yet. {0}", error.what());
    }
    if (seat.hasLeft && answer.qualifying) {  // the player gets no response with his new rank
        const msg::PlayerInfo info = m_platform.Look(player).info;
        m_platform.Tell(player, RefreshQualifyingNewerInfoID,
                        msg::RefreshQualifyingNewerInfo{info.qualifying_newer, info.qualifying_newer_score});
    }
    seat.result = std::move(answer);
}

// ---- regular updates

void Matches::Update() {
    SkipSleep();
    std::erase_if(m_relayed, [this](const std::shared_ptr<Match>& match) {
        if (!match->hasBegun && Clock::Now() - match->announcedAt > kLoadingTimeout) Begin(*match);
        if (!IsDone(*match)) return false;
        if (!match->report) SettleAbandoned(*match);
        m_relay.Close(std::exchange(match->relayId, 0));
        for (Seat& seat : match->seats) {  // somebody may still play, or try to reach the relay
            const bool isHis = PlaceOf(seat.ticket.player).match == match.get();
            if (isHis && seat.AwaitsEnd()) TellEnd(*match, seat);
        }
        return true;
    });
}

bool Matches::isLoading() const {
    return std::ranges::any_of(m_relayed, [](const auto& match) { return !match->hasBegun; });
}

// If this machine has slept, its players have lost their connections. So that time doesn't count.
void Matches::SkipSleep() {
    const Clock::Duration now = Clock::Now(), pause = now - std::exchange(m_updatedAt, now);
    if (pause <= kLongestPause) return;
    for (const auto& match : m_relayed) {
        match->announcedAt = std::min(match->announcedAt + pause, now);
        match->lastNeededAt = std::min(match->lastNeededAt + pause, now);
    }
}

// Returns whether the relay can close the match, and updates `lastNeededAt`. After the first report, the relay still
// sends turns for up to two minutes, so that clients that are behind can finish the match.
bool Matches::IsDone(Match& match) {
    const Clock::Duration now = Clock::Now();
    for (Seat& seat : match.seats) {
        if (!IsAtRelay(match, seat)) continue;
        if (!match.report) match.lastNeededAt = now;
        if (seat.stage != Stage::done) seat.stage = Stage::inMatch;
        seat.awaySince.reset();
    }
    return now - match.lastNeededAt > kTimeToComeBack || now - match.announcedAt > kLongestMatch ||
           std::ranges::all_of(match.seats, [](const Seat& seat) { return seat.stage == Stage::done || seat.hasLeft; });
}

}  // namespace hc::standin
