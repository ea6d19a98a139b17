// The application's state, from the version check to a running match. C++ code sets the first and the last states, and
// the hall's scripts set the states in between.
#pragma once

#include <utility>

#include "base/EnumNames.h"
#include "base/Event.h"
#include "base/Singleton.h"

namespace hc {

enum class GameSystemSate {
    GAME_STATE_NONE,
    GAME_STATE_CHECK,
    GAME_STATE_LOGIN,
    GAME_STATE_LOAD_CONFIG,
    GAME_STATE_HOME,
    GAME_STATE_MATCHING,
    GAME_STATE_SELECT_ROLE,
    GAME_STATE_LOAD_MATCH,
    GAME_STATE_GAME,
};
HC_ENUM_NAMES(GameSystemSate, GAME_STATE_NONE, GAME_STATE_CHECK, GAME_STATE_LOGIN, GAME_STATE_LOAD_CONFIG,
              GAME_STATE_HOME, GAME_STATE_MATCHING, GAME_STATE_SELECT_ROLE, GAME_STATE_LOAD_MATCH, GAME_STATE_GAME)

class GameSystemSateManager : public Singleton<GameSystemSateManager> {
public:
    GameSystemSate GameState() const { return m_state; }
    void set_GameState(GameSystemSate state) {
        if (state != m_state) OnGameSystemSateChange(std::exchange(m_state, state), state);
    }
    bool IsInGame() const { return m_state > GameSystemSate::GAME_STATE_LOAD_CONFIG; }

    Event<GameSystemSate, GameSystemSate> OnGameSystemSateChange;  // raised with the old and the new state

private:
    GameSystemSate m_state = GameSystemSate::GAME_STATE_NONE;
};

}  // namespace hc
