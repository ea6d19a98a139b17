// Logs in through the real screens and the stand-in servers:
//
//     TestClient client;
//     LogIn(client);
#pragma once

#include <string_view>

namespace hc {

class TestClient;

// Leads into the hall, from the client's start or from the login screen. A build for an app store logs in
// automatically, with a guest account. If the login screen asks for an account instead, this function types one in.
void LogIn(TestClient& client);

// On the login screen, fills in the account window and confirms it, also if the address is new on this device. Doesn't
// wait for the result.
void SignIn(TestClient& client, std::string_view address, std::string_view password);

// On the login screen, taps the button of a service with which the player has another account. Then confirms the popup
// that says that his club stays with the old account.
void ChooseOtherAccount(TestClient& client, std::string_view button);

// Logs in elsewhere with the account that logged in last, as another device would.
void TakeAccountOver(TestClient& client);

}  // namespace hc
