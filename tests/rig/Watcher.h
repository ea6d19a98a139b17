// Looks at the client after each frame, as somebody beside the player would, and notes what has changed.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "base/Event.h"

namespace hc {

class TestClient;

class Watcher {
public:
    explicit Watcher(TestClient& client);

    void Look();

private:
    // "scene Hall", when that is news.
    void Follow(std::string_view what, std::string& known, std::string now);
    // Of several things at once, those that weren't there at the last look.
    void FollowAll(std::vector<std::string>& known, std::vector<std::string> now);

    TestClient& m_client;
    Subscription m_sent, m_received;
    std::string m_matchState = "none";
    std::string m_scene;
    std::string m_form = "none";
    std::vector<std::string> m_screens;
    std::vector<std::string> m_sounds;
    std::string m_clientState = "none";
    std::string m_applicationState = "GAME_STATE_NONE";
};

}  // namespace hc
