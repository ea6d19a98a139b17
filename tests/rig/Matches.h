// Short cuts into a match, for playtests that are about what happens there and not about the way to it:
//
//     TestClient client;
//     GameMatch& match = StartOfflineMatch(client, {.seconds = 30});
//     RunUntilPlaying(client);
//
// The match itself takes the game's own road: loop-back link, in-process server, loading, begin, turns.
#pragma once

#include <cstdint>
#include <functional>
#include <vector>

#include "client/session/HeadlessPresenter.h"
#include "schema/Namespaces.h"
#include "schema/msg/Enums.h"

namespace zarn::proto::msg {
struct MatchDetailData;
}

namespace hc {

class GameMatch;
class TestClient;

// As after a login, but without one: all tables are read, the account "101" owns these roles, the scene is "Hall".
void SkipToHall(TestClient& client, const std::vector<uint32_t>& roles = {1001, 1005, 1009});

// The blank presenter, but it may take its time to load.
class UnseenPresenter : public HeadlessPresenter {
public:
    void Update(float seconds) override {
        if (!holdsResult) HeadlessPresenter::Update(seconds);
    }
    void Hide() override { isHidden = true; }
    void Show() override { isHidden = false; }

    double loadingSeconds = 0;
    bool holdsResult = false;  // the end of a match isn't reported
    bool isHidden = false;

private:
    Routine Load() override;
};
// For all matches from now on.
UnseenPresenter& PlayUnseen();
// The scripts' ways out of a match all lead straight to the scene "Hall", and say so: "back to the hall".
void ShortenWayToHall(TestClient& client);

struct OfflineMatch {
    // For a special mode the table's first game mode of that type brings the opponents and the time.
    msg::MatchType type = msg::MatchType::MT_NORMAL;
    // Any but practice waits for the platform's answer at its end.
    msg::LeagueType league = msg::LeagueType::LT_PRACTISE;
    std::vector<uint32_t> roles = {1001, 1005, 1009};   // the player's; of a special mode only the first
    std::vector<uint32_t> rivals = {1002, 1006, 1010};  // in a normal match
    uint32_t seconds = 180;
    uint32_t seed = 1;  // --seed leads on to others
    bool isSeen = true;
    std::function<void(msg::MatchDetailData&)> change{};  // the last word on the match data
};

GameMatch* CurrentMatch();  // or none

// Skips to the hall unless the player is in the game. Returns when the match is made and begins to load.
GameMatch& AnnounceOfflineMatch(TestClient& client, const OfflineMatch& setup = {});
// The same, but returns when it has loaded and runs.
GameMatch& StartOfflineMatch(TestClient& client, const OfflineMatch& setup = {});

// For a player who has logged in: asks the stand-ins as the hall would, and returns when the match is made. The ranked
// one goes over the relay, with computers in all other places.
GameMatch& AskForRankedMatch(TestClient& client);
GameMatch& AskForCareerMatch(TestClient& client, uint32_t section = 101);
// The same, but returns before the announcement.
void SearchRankedMatch(TestClient& client);

// Of the client's current match: until it runs; until the ball is in play; until it is over.
GameMatch& RunUntilBegun(TestClient& client, double seconds = 60);
void RunUntilPlaying(TestClient& client, double seconds = 60);
void RunUntilOver(TestClient& client, double seconds = 900);
// The computer plays for the local account, too, until the next phase gives the player back to him: so call it in every
// frame. No replay knows of this.
void LetComputerSteer(GameMatch& match);
// Of its state of play as it is now.
uint64_t DigestOf(const GameMatch& match);

}  // namespace hc
