// A shortcut into any match of the career, for a player who has logged in.
#pragma once

#include <cstdint>

namespace hc {

class GameMatch;
class TestClient;

// Unlocks a section on the platform, requests its match as the hall would, and returns when the match is created.
GameMatch& EnterSection(TestClient& client, uint32_t section);

}  // namespace hc
