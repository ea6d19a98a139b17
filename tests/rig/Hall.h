// Leads playtests through the screens of the hall. Each function consists of a few taps.
#pragma once

#include <string>
#include <string_view>

#include "tests/rig/CallSite.h"

namespace hc {

class TestClient;

// Returns the path of a part of a screen: In("UIHall", "Ways/Squad").
std::string In(std::string_view screen, std::string_view part = {});
// Leads from the client's start into the hall. Switches the guides off.
void EnterHall(TestClient& client);
// Leads a new account from the client's start to the screen "UIWelcome", past its first match. Switches the guides off.
void SkipToWelcome(TestClient& client);
// Closes the popups about the club's new level and about awards, if there are any.
void CloseLevelUp(TestClient& client);
// These four lead from the client's start to a screen, or into a match.
void OpenNotices(TestClient& client);
void OpenRoom(TestClient& client);
void PlayAlone(TestClient& client);  // into a match of the career's first section
void Pause(TestClient& client);      // to the pause screen of a career match
// Opens a screen from the hall, with the button `way` below "Ways".
void OpenFromHall(TestClient& client, std::string_view way, std::string_view screen, CallSite caller = {});
// Chooses a section of the career from the hall, and requests its match. Doesn't wait for the match.
void StartSection(TestClient& client, int section);
// Leads from the end of a match through its result screens into the hall. Not for ranked matches, which have one more.
void LeaveResults(TestClient& client);

}  // namespace hc
