// The server to which a player stays connected. It checks his session, keeps his account, and sends him the changes in
// it. Its request handlers are grouped by topic (RequestHandlers.h). Each is a function like this one:
//
//     void Sell(RequestContext& context, const SellGoods& request, SellGoodsResp& answer) {
//         context.account.Take(...);    // may throw a Refusal: the response then has its code, and nothing is changed
//         context.account.Give(...);
//     }
//     platform.Answer(SellGoodsID, SellGoodsRespID, Sell);
//
// A client first receives the changes in its account, then the response, and then all other messages.
#pragma once

#include <deque>
#include <functional>
#include <map>
#include <random>

#include "base/Event.h"
#include "standin/Options.h"
#include "standin/accounts/Account.h"
#include "standin/accounts/AccountStore.h"
#include "standin/accounts/Sessions.h"
#include "standin/wire/Gateway.h"

namespace hc::standin {

class Platform;

// What a request handler works with. The account is that of the connection; ids inside a request don't prove who sent
// it.
struct RequestContext {
    Platform& platform;
    const Tables& tables;
    Account& account;
    std::string creditedReceipt{};  // saved in one transaction with the account
};

class Platform : public Gateway {
public:
    static constexpr uint32_t kServerId = 1;

    Platform(const Options& settings, const Tables& gameTables, AccountStore& accounts, Sessions& sessions);

    // --- requests

    template <class Request, class Response>
    void Answer(msg::MsgID id, msg::MsgID answerId,
                std::function<void(RequestContext&, const Request&, Response&)> fill) {
        m_handlers[id] = [this, answerId, fill](Line& line, const Pack& pack) {
            const auto request = pack.Deserialize<Request>();
            Response answer;
            try {
                Change(line.player, [&](RequestContext& context) { fill(context, request, answer); });
            } catch (const Refusal& refusal) {
                answer.result = Code(refusal.code);
            }
            line.Send(answerId, answer);
        };
    }
    template <class Request, class Response>
    void Answer(msg::MsgID id, msg::MsgID answerId, void (*fill)(RequestContext&, const Request&, Response&)) {
        Answer<Request, Response>(id, answerId, std::function(fill));
    }
    template <class Topic, class Request, class Response>
    void Answer(msg::MsgID id, msg::MsgID answerId, Topic* topic,
                void (Topic::*fill)(RequestContext&, const Request&, Response&)) {
        Answer<Request, Response>(id, answerId, std::bind_front(fill, topic));
    }
    // Registers a handler for a message that needs no response, or whose response `handle` sends by itself.
    template <class Request>
    void Handle(msg::MsgID id, std::function<void(PlayerId, const Request&)> handle) {
        m_handlers[id] = [handle](Line& line, const Pack& pack) { handle(line.player, pack.Deserialize<Request>()); };
    }

    // --- accounts of players, online or not

    // Changes an account and saves it. If `change` throws, the account stays as it was. Don't call this inside another
    // change of the same account, because the outer change would overwrite the inner one.
    void Change(PlayerId player, const std::function<void(RequestContext&)>& change);
    // Returns a copy of the account. Throws a Refusal if the player has never entered.
    Account Look(PlayerId player) const;

    // --- players

    bool IsOnline(PlayerId player) const { return m_lines.contains(player); }
    std::vector<PlayerId> players() const;
    // Queues a message for a player. Does nothing if he is offline.
    template <class T>
    void Tell(PlayerId player, msg::MsgID id, const T& message) {
        TellBody(player, id, Encode(message));
    }
    void TellBody(PlayerId player, msg::MsgID id, std::string body);
    // Counts a message that a player sends to others. Throws a Refusal if he sends too many in a short time.
    void CheckRateLimit(PlayerId player);

    Event<RequestContext&> onEntering;  // before the player gets his record
    Event<PlayerId, bool> onEntered;    // true if his client has reconnected without a restart
    Event<PlayerId> onHeartbeat;
    Event<PlayerId> onLeft;  // he has no connection any more

    // Returns a random number from 0 to `count` - 1.
    uint32_t RandomBelow(size_t count) { return static_cast<uint32_t>(m_random() % count); }
    // Sends the messages that Tell() has queued.
    void Flush();
    void OnEnded(Line& line) override;

    const Options& options;
    const Tables& tables;
    AccountStore& store;

private:
    struct QueuedMessage {
        PlayerId to;
        msg::MsgID id;
        std::string body;
    };

    std::optional<uint32_t> KeyFor(PlayerId player, uint32_t server) override;
    void Serve(Line& line, const Pack& pack) override;
    std::optional<Session> Authenticate(const Line& line, const Pack& pack) const;
    void Enter(Line& line, const Session& session);
    void EndOldConnection(PlayerId player, bool isTakenOver);

    Sessions& m_sessions;
    std::mt19937 m_random;
    std::map<msg::MsgID, std::function<void(Line&, const Pack&)>> m_handlers;
    std::map<PlayerId, Line*> m_lines;
    std::map<PlayerId, std::string> m_lastSessions;
    std::vector<QueuedMessage> m_queue;
    std::map<PlayerId, std::deque<Clock::Duration>> m_calls;
};

}  // namespace hc::standin
