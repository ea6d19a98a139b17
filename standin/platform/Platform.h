// The server that a player stays connected to. It lets him in with his session, keeps his account, and tells him what
// changes in it. What he can ask for is added topic by topic (RequestHandlers.h), each a few functions like this one:
//
//     void Sell(RequestContext& context, const SellGoods& request, SellGoodsResp& answer) {
//         context.account.Take(...);    // throws a Refusal, which becomes the answer's result, and nothing has changed
//         context.account.Give(...);
//     }
//     platform.Answer(SellGoodsID, SellGoodsRespID, Sell);
//
// A client hears first what has changed in his account, then the answer, then whatever else he is told.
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

// Who asks. Ids of accounts inside a request are never believed.
struct RequestContext {
    Platform& platform;
    const Tables& tables;
    Account& account;
    std::string creditedReceipt{};  // is saved together with the account, or neither is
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
    // For a request that has no answer with a result.
    template <class Request>
    void Hear(msg::MsgID id, std::function<void(PlayerId, const Request&)> hear) {
        m_handlers[id] = [hear](Line& line, const Pack& pack) { hear(line.player, pack.Deserialize<Request>()); };
    }

    // --- accounts, whether their players are here or not

    // All of it, or on an exception nothing. Never inside another change of the same account.
    void Change(PlayerId player, const std::function<void(RequestContext&)>& change);
    // Throws a Refusal for somebody who never entered.
    Account Look(PlayerId player) const;

    // --- players

    bool IsOnline(PlayerId player) const { return m_lines.contains(player); }
    std::vector<PlayerId> players() const;
    // Lost on somebody who is not here.
    template <class T>
    void Tell(PlayerId player, msg::MsgID id, const T& message) {
        TellBody(player, id, Encode(message));
    }
    void TellBody(PlayerId player, msg::MsgID id, std::string body);
    // He makes others read something. Throws a Refusal when that happens too often.
    void CountCall(PlayerId player);

    Event<RequestContext&> onEntering;  // before he is handed his record
    Event<PlayerId, bool> onEntered;    // true: with the session that he had before, so his client has run all along
    Event<PlayerId> onHeartbeat;
    Event<PlayerId> onLeft;

    // From 0 to below the count.
    uint32_t RandomBelow(size_t count) { return static_cast<uint32_t>(m_chance() % count); }
    // Sends what was told.
    void Flush();
    void OnEnded(Line& line) override;

    const Options& options;
    const Tables& tables;
    AccountStore& store;

private:
    struct Letter {
        PlayerId to;
        msg::MsgID id;
        std::string body;
    };

    std::optional<uint32_t> KeyFor(PlayerId player, uint32_t server) override;
    void Serve(Line& line, const Pack& pack) override;
    std::optional<Session> SessionShown(const Line& line, const Pack& pack) const;
    void Enter(Line& line, const Session& session);
    void Dismiss(PlayerId player, bool isTakenOver);

    Sessions& m_sessions;
    std::mt19937 m_chance;
    std::map<msg::MsgID, std::function<void(Line&, const Pack&)>> m_handlers;
    std::map<PlayerId, Line*> m_lines;
    std::map<PlayerId, std::string> m_lastSessions;
    std::vector<Letter> m_letters;
    std::map<PlayerId, std::deque<Clock::Duration>> m_calls;
};

}  // namespace hc::standin
