// Ways through the hall's screens that several playtests take. Each is a few taps.
#pragma once

#include <string>
#include <string_view>

namespace hc {

class TestClient;

// The path of a screen's part: In("UIHall", "Ways/Squad").
std::string In(std::string_view screen, std::string_view part = {});
// From the client's start, with the guides switched off: into the hall; or, for a new account, past its first match.
void EnterHall(TestClient& client);
void SkipToWelcome(TestClient& client);
// If the club has a new level to tell of.
void CloseLevelUp(TestClient& client);
// From the client's start into these places.
void OpenNotices(TestClient& client);
void OpenRoom(TestClient& client);
void PlayAlone(TestClient& client);  // the first section of the career
void Pause(TestClient& client);      // there
// From the hall, by the button of that name below "Ways".
void OpenFromHall(TestClient& client, std::string_view way, std::string_view screen);
// From the hall until the section's match is asked for.
void StartSection(TestClient& client, int section);
// From the end of a match over its result screens; not a ranked one's.
void LeaveResults(TestClient& client);

}  // namespace hc
