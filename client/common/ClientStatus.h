// The state of the running client, as plain values that many modules read and few change. This class is in the client's
// lowest module, so that all of the client's modules can include it. It has no pointers and no callbacks. Values that
// change while other threads read them are atomic or have a lock.
#pragma once

#include <atomic>
#include <cstdint>
#include <mutex>
#include <string>
#include <thread>

#include "base/EnumNames.h"
#include "base/Singleton.h"

namespace hc {

enum class ClientState { none, updateAssets, login, loginLoading, hall, gaming, gameLoading, logout, exit };
HC_ENUM_NAMES(ClientState, none, updateAssets, login, loginLoading, hall, gaming, gameLoading, logout, exit)

enum class LoadSceneState { NotLoading, Loading, LoadingFinish };
HC_ENUM_NAMES(LoadSceneState, NotLoading, Loading, LoadingFinish)

// A text that one thread writes and others read.
class ThreadSafeText {
public:
    std::string get() const {
        const std::lock_guard guard(m_lock);
        return m_text;
    }
    void set(std::string text) {
        const std::lock_guard guard(m_lock);
        m_text = std::move(text);
    }

private:
    mutable std::mutex m_lock;
    std::string m_text;
};

class ClientStatus : public Singleton<ClientStatus> {
public:
    // --- current activity
    // The state is `hall` only while the player enters the hall. Once he is there, it is `none`.
    ClientState curClientState = ClientState::none;
    void set_curClientState(ClientState state);  // also logs the change
    // Returns whether the player is in a match, or a match is loading.
    bool isInMatch() const {
        return curClientState == ClientState::gaming || curClientState == ClientState::gameLoading;
    }
    LoadSceneState CurrentSceneState = LoadSceneState::NotLoading;
    bool isGuideRunning = false;  // a step of a tutorial is visible, and needs the player's attention
    bool isCatchingUp = false;    // a match quickly plays missed turns (steps of 50 ms), without image or sound
    // Clock::Seconds() at which the message arrived that is being handled or, between messages, the last one
    double messageArrival = 0;

    // --- the application
    std::atomic<bool> appPaused = false;    // the application is in the background
    std::atomic<bool> isMinimised = false;  // the window is minimised; appPaused stays false
    std::atomic<int64_t> AppPauseTime = 0;  // when the last pause began, in ServerTime's seconds
    std::atomic<bool> IsApplicationExit = false;
    bool IsApplicationRestart = false;  // the client is returning to the version check
    bool IsSanBoxPay = false;
    bool isDeveloper = false;  // started with `--developer`
    // Version of the match engine and its data, from MatchVersion(). 0 without `--server`. The servers refuse a match
    // between players with different versions.
    int32_t svnVersion = 0;
    std::thread::id mainThreadID = std::this_thread::get_id();
    bool isMainThread() const { return std::this_thread::get_id() == mainThreadID; }

    // --- login and servers
    int32_t channel_id = 0;            // id of the service through which the player logs in
    ThreadSafeText accountId;          // id of the player's account, sent in packet headers
    ThreadSafeText platformAccountId;  // id from the login, by which the gateway recognises the player
    std::atomic<uint32_t> platformServerId = 0;
    std::atomic<uint32_t> gameServerId = 0;
};

}  // namespace hc
