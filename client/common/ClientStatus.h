// What many rooms read and few write: plain facts about the running client, kept on the lowest floor so that nobody has
// to ask upwards for them. It holds values, never a pointer or a callback. What other threads read is atomic.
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
class SharedText {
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
    // --- what is going on
    // None also in the hall: `hall` is over before he sees it.
    ClientState curClientState = ClientState::none;
    void set_curClientState(ClientState state);  // with a line in the log
    LoadSceneState CurrentSceneState = LoadSceneState::NotLoading;
    bool isGuideRunning = false;  // it shows a step, and wants the player's attention
    bool isCatchingUp = false;    // a match hurries through what he has missed: nobody sees or hears it

    // --- the application
    std::atomic<bool> appPaused = false;    // in the background
    std::atomic<bool> isMinimised = false;  // on a computer: the lines stay, and nobody counts as away
    std::atomic<int64_t> AppPauseTime = 0;  // when it went there, by the server's clock
    std::atomic<bool> IsApplicationExit = false;
    bool IsApplicationRestart = false;  // on the way back to the version check
    bool IsSanBoxPay = false;
    bool isDeveloper = false;  // only the command line sets it
    int32_t svnVersion = 0;    // friends must have the same; 0 on real servers
    std::thread::id mainThreadID = std::this_thread::get_id();
    bool isMainThread() const { return std::this_thread::get_id() == mainThreadID; }

    // --- who plays, and where
    int32_t channel_id = 0;        // the service through which he logs in
    SharedText accountId;          // of the account that plays; goes into packet headers
    SharedText platformAccountId;  // of the login that the gateway shall accept
    std::atomic<uint32_t> platformServerId = 0;
    std::atomic<uint32_t> gameServerId = 0;
};

}  // namespace hc
