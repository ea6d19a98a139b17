// A short cut into any match of the career, for a player who has logged in.
#pragma once

#include <cstdint>

namespace hc {

class GameMatch;
class TestClient;

// Opens that section on the platform, asks for it as the hall would, and returns when the match is made.
GameMatch& EnterSection(TestClient& client, uint32_t section);

}  // namespace hc
