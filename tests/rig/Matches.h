// Shortcuts into a match, for playtests of the match itself:
//
//     TestClient client;
//     GameMatch& match = StartOfflineMatch(client, {.seconds = 30});
//     RunUntilPlaying(client);
//
// The match runs as in the game: with a loop-back connection, an in-process server, loading, begin and turns.
#pragma once

#include <cstdint>
#include <functional>
#include <vector>

#include "client/session/HeadlessPresenter.h"
#include "schema/Namespaces.h"
#include "schema/msg/Enums.h"
#include "tests/rig/CallSite.h"

namespace zarn::proto::msg {
struct MatchDetailData;
}

namespace hc {

class GameMatch;
class TestClient;

// Puts the client into the state after a login: all tables are read, the account "101" owns these roles, and the scene
// is "Hall".
void SkipToHall(TestClient& client, const std::vector<uint32_t>& roles = {1001, 1005, 1009});

// A HeadlessPresenter that can simulate a loading time.
class TestPresenter : public HeadlessPresenter {
public:
    void Update(float seconds) override {
        if (!holdsResult) HeadlessPresenter::Update(seconds);
    }
    void Hide() override { isHidden = true; }
    void Show() override { isHidden = false; }

    double loadingSeconds = 0;
    bool holdsResult = false;  // while true, the end of a match isn't reported
    bool isHidden = false;

private:
    Routine Load() override;
};
// Makes all later matches run without a view. Returns their presenter.
TestPresenter& UseHeadlessPresenter();
// Replaces the scripts that lead out of a match. They then only load the scene "Hall", and note "back to the hall".
void ShortenWayToHall(TestClient& client);

struct OfflineMatch {
    // In a special mode, the opponents and the time come from the table of game modes: from the first row of this type
    // and league, or else from the first row of this type.
    msg::MatchType type = msg::MatchType::MT_NORMAL;
    // Except in the practice league, a match that ends waits for the platform's response.
    msg::LeagueType league = msg::LeagueType::LT_PRACTISE;
    std::vector<uint32_t> roles = {1001, 1005, 1009};   // the player's roles; special modes use only the first
    std::vector<uint32_t> rivals = {1002, 1006, 1010};  // the opponents' roles in a normal match
    uint32_t seconds = 180;
    uint32_t seed = 1;  // the option --seed adds to this
    bool isSeen = true;
    std::function<void(msg::MatchDetailData&)> change{};  // makes final changes to the match data
};

GameMatch* CurrentMatch();  // nullptr if there is none

// Announces an offline match, and returns when it is created and begins to load. If the player isn't in the game yet,
// calls SkipToHall() first.
GameMatch& AnnounceOfflineMatch(TestClient& client, const OfflineMatch& setup = {});
// Starts an offline match, and returns when it is loaded and runs.
GameMatch& StartOfflineMatch(TestClient& client, const OfflineMatch& setup = {});

// These two request a match from the stand-ins as the hall would, and return when it is created. The player must have
// logged in. The ranked match runs over the relay, with computer players in all other places.
GameMatch& AskForRankedMatch(TestClient& client);
GameMatch& AskForCareerMatch(TestClient& client, uint32_t section = 101);
// Requests a ranked match and chooses a role. Returns before the match is announced.
void SearchRankedMatch(TestClient& client);

// These three run the client until its current match has begun, until the ball is in play, and until the match is over.
GameMatch& RunUntilBegun(TestClient& client, double seconds = 60, CallSite caller = {});
void RunUntilPlaying(TestClient& client, double seconds = 60, CallSite caller = {});
void RunUntilOver(TestClient& client, double seconds = 900, CallSite caller = {});
// Lets the computer control the local player. The match returns control to the person, for example after a basket, so
// call this in every frame. A replay of the match doesn't reproduce this.
void LetComputerSteer(GameMatch& match);
// Returns the MatchDigest of the match's current state.
uint64_t DigestOf(const GameMatch& match);

}  // namespace hc
