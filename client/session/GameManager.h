// Stores which game server the current match is on, and passes events from other threads to the main thread.
#pragma once

#include <cstdint>
#include <deque>
#include <mutex>
#include <optional>
#include <string>

#include "base/Singleton.h"

namespace hc {

enum class GameManagerEvent { EventNone = -1, MainPlayeronCheckUpdate = 0 };

class GameManager : public Singleton<GameManager> {
public:
    void Init();

    // ---- the game server
    uint32_t gameServerId() const;
    void set_gameServerId(uint32_t id);
    const std::string& gameServerIp() const { return m_gameServerIp; }
    void set_gameServerIp(std::string ip);
    uint32_t gameServerPort() const { return m_gameServerPort; }
    void set_gameServerPort(uint32_t port);
    // Sets the key that obfuscates the next connection to the game server.
    void setSecretKey(uint32_t key);

    std::string matchType;  // used by scripts only
    uint32_t secretKey = 0;
    // Seconds per turn of the in-process server. Set by the platform's announcement of an offline match.
    float TURN_LENGTH = 0.05f;

    // ---- events
    void PushEvent(GameManagerEvent event);  // any thread may call this
    void Update();

private:
    std::optional<GameManagerEvent> TakeEvent();
    static void execute(GameManagerEvent event);

    std::string m_gameServerIp;
    uint32_t m_gameServerPort = 0;

    std::mutex lockGM;
    std::deque<GameManagerEvent> EventList;
};

}  // namespace hc
