// Matches from their announcement to their result. The clients compute each match, and the first report of the score is
// accepted. In a match between players, the relay connects the clients. A match against the computer needs no relay.
// The handler that announced the match decides what a result earns.
//
// Reporting a result is idempotent: it is kept until the player's next match, and a second report gets the same answer.
// Whoever is still in a match between players when the relay closes it gets the result: at once, or when he reconnects.
#pragma once

#include <memory>

#include "schema/msg/MatchEntry.h"
#include "schema/msg/MatchResults.h"
#include "standin/platform/Platform.h"
#include "standin/relay/Relay.h"

namespace hc::standin {

// How a match ended for one of its players.
struct Outcome {
    const msg::ExitGameReq& report;
    bool hasWon = false;
    bool isBest = false;
    // Whether the match counts for the player. It doesn't if he hadn't loaded it when the result was reported. Then he
    // gets no awards, and his ranked score stays the same.
    bool counts = true;
};

class Matches {
public:
    // A function that saves the player's progress, and writes it and his awards into the response. The class Matches
    // then adds the awards to his account.
    using Settle = std::function<void(RequestContext&, const Outcome&, msg::ExitGameResp&)>;

    Matches(Platform& platform, Relay& relay);

    msg::GatewayEndpoint relayEndpoint;

    // Announces a match to the players in `role_players`, where the home side must come first. The players leave any
    // earlier match.
    void Announce(msg::MatchDetailData data, Settle settle, std::optional<msg::MatchDiffDetailData> more = {});
    // Takes a player out of his match. He loses it, and gets no awards. But if he hadn't loaded it and nobody reports a
    // result, it doesn't count for him.
    void Leave(PlayerId player);
    // Returns whether the player is in a match. His client would then ignore an invitation.
    bool IsPlaying(PlayerId player);
    void Update();
    // Returns whether a match between people waits for somebody who still loads it.
    bool isLoading() const;

    // Returns an account and some of its roles in the form that match data needs.
    static msg::PlayerData PlayerDataOf(Account& account, const std::vector<uint32_t>& roles, bool isHome);

private:
    // What a player does, as far as the platform knows.
    enum class Stage {
        inMatch,     // is connected to the relay, or on his first way there, or has lost his connection
        calledBack,  // has reconnected, and hasn't reached the relay since
        restarted,   // likewise, but with a restarted client, which is in the hall until it reaches the relay
        inHall,      // has gone to the hall's menus, which his client doesn't report. He may still return to the match
        done,        // has received the result, or needs none
    };
    struct Seat {
        Ticket ticket;
        bool isHome = false;
        std::optional<msg::GameBeginReq> begin{};  // sent when his client has loaded the match
        bool hasLeft = false;
        // Whether the player is excluded from the match, because his client's version or role attributes differ from
        // those of most clients.
        bool isRefused = false;
        bool hasMissedMatch = false;  // hadn't loaded it when the result was reported
        std::optional<msg::ExitGameResp> result{};
        std::optional<Clock::Duration> answeredAt{};  // when the result was last sent to him
        bool isAnswerLost = false;                    // his connection ended as soon as the result was sent
        Clock::Duration returnedAt{};                 // when he last entered since the announcement; 0 if he hasn't
        std::optional<Clock::Duration> awaySince{};   // first heartbeat after he was last connected to the relay
        Stage stage = Stage::inMatch;
        std::map<uint32_t, Clock::Duration> calledAt{};  // when he last sent each quick message

        // Returns whether his client still shows the match, and so waits for its end.
        bool AwaitsEnd() const { return stage == Stage::inMatch || stage == Stage::calledBack; }
    };
    struct Match {
        msg::MatchDetailData data;
        std::optional<msg::MatchDiffDetailData> more;
        Settle settle;
        std::vector<Seat> seats{};
        uint32_t relayId = 0;  // 0 without a relay, or once the relay has closed the match
        bool hasBegun = false;
        std::optional<msg::ExitGameReq> report{};  // the first one that arrived
        Clock::Duration announcedAt = Clock::Now();
        Clock::Duration lastNeededAt = Clock::Now();  // last time with a connected client and no reported result
    };
    struct Place {
        Match* match = nullptr;
        Seat* seat = nullptr;
    };

    Place PlaceOf(PlayerId player);
    void SendAnnouncement(const Match& match, const Seat& seat, bool isRejoin);
    template <class T>
    void TellAll(PlayerId sender, msg::MsgID id, const T& message);
    void Call(PlayerId player, const msg::InstructionReq& call);
    void WelcomeBack(PlayerId player, bool isSameClient);
    void TellEnd(const Match& match, Seat& seat);
    bool IsAtRelay(const Match& match, const Seat& seat);
    void NoteHeartbeat(PlayerId player);
    void NoteLoss(PlayerId player);

    void OnBeginRequest(PlayerId player, const msg::GameBeginReq& request);
    void BeginIfAllAreReady(Match& match);
    void Begin(Match& match);
    void TellBegin(const Match& match, Seat& seat);

    void Exit(PlayerId player, const msg::ExitGameReq& report);
    void AcceptReport(Match& match, const msg::ExitGameReq& report);
    void SettleAll(Match& match);
    void SettleAbandoned(Match& match);
    void SettleSeat(const Match& match, Seat& seat, const msg::ExitGameReq& report, msg::ExitGameResp answer);
    void SkipSleep();
    bool IsDone(Match& match);

    Platform& m_platform;
    Relay& m_relay;
    std::map<PlayerId, std::shared_ptr<Match>> m_latest;
    std::vector<std::shared_ptr<Match>> m_relayed;
    uint32_t m_count = 0;
    Clock::Duration m_updatedAt = Clock::Now();
    std::vector<Subscription> m_subscriptions;
};

}  // namespace hc::standin
