// The way in, through the real screens and the stand-in servers:
//
//     TestClient client;
//     LogIn(client);
#pragma once

#include <string_view>

namespace hc {

class TestClient;

// From the client's start, or from the choice of an account, into the hall. A store's build lets its guest in by
// itself; where the login screen asks, an account of the game's own is typed in.
void LogIn(TestClient& client);

// At the choice of an account: fills in the account window and confirms it. What comes of it is not waited for.
void SignIn(TestClient& client, std::string_view address, std::string_view password);

// There, for one who has a club already: taps a service's button, and agrees to begin anew.
void ChooseOtherAccount(TestClient& client, std::string_view button);

// Somebody logs in elsewhere as the player who did so last.
void TakeAccountOver(TestClient& client);

}  // namespace hc
