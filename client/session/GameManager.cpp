/*
 * Keeps the address and key of the game server, and a queue of events that Update() empties. The
 * server's id lives in ClientStatus, so the accessors here only forward to it. The lock guards the
 * queue alone, not the other fields.
 */
#include "client/session/GameManager.h"

#include <utility>

#include "base/Debug.h"
#include "client/account/MainPlayer.h"
#include "client/common/ClientStatus.h"
#include "client/session/NetworkManager.h"

namespace hc {

// Resets only the id and the key. The IP and the port keep their last values.
void GameManager::Init() {
    ClientStatus::Instance().gameServerId = 0;
    secretKey = 0;
}

uint32_t GameManager::gameServerId() const {
    return ClientStatus::Instance().gameServerId;
}

void GameManager::set_gameServerId(uint32_t id) {
    ClientStatus::Instance().gameServerId = id;
    Debug::LogFormat("New gameServerId is {0}", id);
}

void GameManager::set_gameServerIp(std::string ip) {
    m_gameServerIp = std::move(ip);
    Debug::LogFormat("New gameServerIp is {0}", m_gameServerIp);
}

void GameManager::set_gameServerPort(uint32_t port) {
    m_gameServerPort = port;
    Debug::LogFormat("New gameServerPort is {0}", port);
}

void GameManager::setSecretKey(uint32_t key) {
    secretKey = key;
    // Without a NetworkManager, the key is only stored here.
    if (NetworkManager* const network = NetworkManager::Current()) network->SetSecretKey(key);
}

void GameManager::PushEvent(GameManagerEvent event) {
    const std::lock_guard guard(lockGM);
    EventList.push_back(event);
}

// Runs the events outside the lock, because an event may push the next one, or close a connection whose thread is just
// pushing.
void GameManager::Update() {
    while (const auto event = TakeEvent()) execute(*event);
}

// Takes the oldest event, or returns nullopt to end the loop in Update(). An event that is pushed
// while another runs is therefore still handled in the same Update().
std::optional<GameManagerEvent> GameManager::TakeEvent() {
    const std::lock_guard guard(lockGM);
    if (EventList.empty()) return std::nullopt;
    const GameManagerEvent event = EventList.front();
    EventList.pop_front();
    return event;
}

void GameManager::execute(GameManagerEvent event) {
    if (event == GameManagerEvent::MainPlayeronCheckUpdate) MainPlayer::Instance().onCheckUpdate();
}

}  // namespace hc
