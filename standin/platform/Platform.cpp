/*
 * Turns the messages of connected players into changes of their accounts. A connection must first
 * pass `Authenticate` and `Enter`; after that, `Serve` finds the handler registered for each
 * message. Handlers that change an account do so through `Change`, which works on a copy and saves
 * it only if it differs. `m_lines` holds the current connection of a player and so decides who is
 * online. Messages from `TellBody` wait in `m_queue` until `Flush`.
 */
#include "standin/platform/Platform.h"

#include <utility>

#include "base/Debug.h"
#include "schema/msg/Connection.h"
#include "schema/msg/Login.h"
#include "standin/platform/AccountNews.h"

namespace hc::standin {

using enum msg::MsgID;

// Options, tables, store and sessions are kept by reference, so they must outlive the platform. A
// seed other than 0 makes the random numbers repeatable.
Platform::Platform(const Options& settings, const Tables& gameTables, AccountStore& accounts, Sessions& sessions)
    : options(settings)
    , tables(gameTables)
    , store(accounts)
    , m_sessions(sessions)
    , m_random(settings.seed != 0 ? settings.seed : Secrets::Key()) {}

// ---- entering and leaving

// A player without a session gets the key 0, so that his connection is accepted. The platform then refuses his request
// to enter, and his client returns to the login.
std::optional<uint32_t> Platform::KeyFor(PlayerId player, uint32_t server) {
    if (server != kServerId) return std::nullopt;
    const std::optional<Session> session = m_sessions.Find(AccountOf(player));
    return session ? session->key : 0;
}

void Platform::Serve(Line& line, const Pack& pack) {
    if (pack.MessageID == EnterPlatID) {
        if (const std::optional<Session> session = Authenticate(line, pack)) return Enter(line, *session);
        return line.Send(EnterPlatRespID, msg::EnterPlatResp{.result = Code(msg::ErrorID::INVALID_SESSION)});
    }
    // Drops the message without a response. This also silences a connection that
    // `EndOldConnection` has marked as taken over.
    if (!line.isAuthenticated) return;
    if (pack.MessageID == HeartbeatID) {
        m_sessions.Renew(AccountOf(line.player));
        Change(line.player, [](RequestContext&) {});  // saves what has changed with time, such as stamina
        onHeartbeat(line.player);
    } else if (const auto handler = m_handlers.find(pack.MessageID); handler != m_handlers.end()) {
        handler->second(line, pack);
    }
    Flush();
}

std::optional<Session> Platform::Authenticate(const Line& line, const Pack& pack) const {
    const std::optional<Session> session = m_sessions.Find(AccountOf(line.player));
    const uint64_t area = AreaOf(line.player);
    // Areas count from 1: with 3 areas, 1 to 3 pass, while 0 and 4 are refused.
    if (!session || area < 1 || area > options.areas.size()) return std::nullopt;
    try {
        const auto request = pack.Deserialize<msg::EnterPlat>();
        if (request.player_id == std::to_string(line.player) && Secrets::AreEqual(request.session, session->token)) {
            return session;
        }
    } catch (const FormatError&) {
        // The request isn't readable if it was obfuscated with the key of an earlier session.
    }
    return std::nullopt;
}

void Platform::Enter(Line& line, const Session& session) {
    const PlayerId player = line.player;
    // Stores the new token and compares the previous one in a single step. An equal token means a
    // reconnection, not a new login.
    const bool isBack = std::exchange(m_lastSessions[player], session.token) == session.token;
    try {
        // The account must exist before `Change`, because `Look` throws a Refusal for an unknown
        // player.
        if (!store.Load(player)) store.Save(Account::New(tables, player, session.openId).info);
        Change(player, [this](RequestContext& context) { onEntering(context); });
    } catch (const Refusal& refusal) {
        return Debug::LogErrorFormat(
            "The player {0} can't enter: {1}. Check the tables with `tools/compile build datacheck && "
            "build/bin/datacheck`.",
            player, refusal.what());
    }
    // A line that is already authenticated may be the one in `m_lines`, and would end itself here.
    // The old line must be ended before `m_lines` is overwritten, since it is found there.
    if (!line.isAuthenticated) EndOldConnection(player, !isBack);
    LetIn(line);
    m_lines[player] = &line;
    const msg::PlayerInfo info = Look(player).ForClient();
    if (!isBack) Debug::LogFormat("{0} has logged in.", info.name.empty() ? "A new player" : info.name);
    line.Send(EnterPlatRespID,
              msg::EnterPlatResp{.player_id = info.acc_id_str, .create_step = info.create_step, .info = info});
    onEntered(player, isBack);
    // `Serve` returns right after `Enter`, so messages queued by `onEntered` must be sent here.
    Flush();
}

// Ends the player's old connection, which may still seem to be open when his client reconnects. He isn't offline
// meanwhile, so `onLeft` isn't raised.
void Platform::EndOldConnection(PlayerId player, bool isTakenOver) {
    if (!IsOnline(player)) return;
    Line& old = *m_lines.at(player);
    if (isTakenOver) {
        old.Send(LogoutRespID, msg::LogoutResp{.acc_id = std::to_string(player),
                                               .type = static_cast<uint32_t>(msg::LogoutType::LOGOUT_REPEATED_LOGIN)});
        // The client closes this connection by itself. If the platform did, the client would take that for a lost
        // connection, and reconnect.
        old.isAuthenticated = false;
    } else {
        old.HangUp();
    }
}

void Platform::OnEnded(Line& line) {
    const auto at = m_lines.find(line.player);
    // A replaced connection may end after the new one has been registered. Its end must not take
    // the player offline.
    if (at == m_lines.end() || at->second != &line) return;
    m_lines.erase(at);
    onLeft(line.player);
}

std::vector<PlayerId> Platform::players() const {
    std::vector<PlayerId> all;
    for (const auto& [player, line] : m_lines) all.push_back(player);
    return all;
}

// ---- accounts

Account Platform::Look(PlayerId player) const {
    std::optional<msg::PlayerInfo> info = store.Load(player);
    if (!info) throw Refusal(msg::ErrorID::NOT_FIND_PLAYER);
    return {tables, std::move(*info)};
}

// `before` is copied ahead of `PassTime`, so the effects of time alone are also saved. An
// exception from `change` skips the save.
void Platform::Change(PlayerId player, const std::function<void(RequestContext&)>& change) {
    const Account before = Look(player);
    Account account = before;
    account.PassTime();
    RequestContext context{*this, tables, account};
    change(context);
    if (Encode(account.info) == Encode(before.info)) return;
    context.creditedReceipt.empty() ? store.Save(account.info)
                                    : store.SaveCredited(account.info, context.creditedReceipt);
    if (IsOnline(player)) SendAccountNews(*m_lines.at(player), before, account);
}

// ---- sending messages

void Platform::TellBody(PlayerId player, msg::MsgID id, std::string body) {
    if (IsOnline(player)) m_queue.push_back({player, id, std::move(body)});
}

// Allows 10 calls in a sliding span of 10 seconds. After calls at seconds 0 to 9, one at 9.5 is
// refused, but one at 10.5 passes, because the call at 0 has expired. Refused calls aren't
// recorded, so they don't prolong the wait.
void Platform::CheckRateLimit(PlayerId player) {
    constexpr size_t kMostCalls = 10;
    constexpr std::chrono::seconds kSpan{10};
    std::deque<Clock::Duration>& calls = m_calls[player];
    while (!calls.empty() && Clock::Now() - calls.front() > kSpan) calls.pop_front();
    if (calls.size() == kMostCalls) throw Refusal(msg::ErrorID::OP_INVALID_WITHSTATE);
    calls.push_back(Clock::Now());
}

void Platform::Flush() {
    // Empties the queue before sending, so that a message queued meanwhile waits for the next
    // `Flush` and can't disturb the loop.
    for (QueuedMessage& message : std::exchange(m_queue, {})) {
        // The player may have left since the message was queued; it is then dropped.
        if (IsOnline(message.to)) m_lines.at(message.to)->SendBody(message.id, std::move(message.body));
    }
}

}  // namespace hc::standin
