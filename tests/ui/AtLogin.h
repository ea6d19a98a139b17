// The base of tests with a client that has started, and waits for the choice of an account.
#pragma once

#include <gtest/gtest.h>

#include "client/ui/Screens.h"
#include "client/ui/UIManager.h"
#include "tests/rig/TestClient.h"

namespace hc {

class AtLogin : public testing::Test {
protected:
    AtLogin() : client({.firstScene = "Startup"}) {
        client.RunUntilScene("Startup");
        client.Run(0.2);
        screens().BasePanel();
    }

    static UIManager& screens() { return *UIManager::Current(); }
    template <class T>
    static T& Open(std::string_view name) {
        return PartOf<T>(*screens().CreateUI(name), ".");
    }

    TestClient client;
};

}  // namespace hc
