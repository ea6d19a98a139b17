// Notes after each frame what has changed in the client: its states, scenes, screens and sounds. Also notes the
// messages that are sent and received.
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
    // Notes a value if it has changed, such as "scene Hall".
    void Follow(std::string_view what, std::string& known, std::string now);
    // Notes the lines that weren't there at the last call.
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
