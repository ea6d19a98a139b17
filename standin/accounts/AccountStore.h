// What outlives the stand-ins, in one SQLite file: who may log in, and what each has in each area, as the record that the
// platform hands out. What a full disk refuses stays in memory, where it is found like all else, and is written once there
// is room. May be used from any thread.
#pragma once

#include <atomic>
#include <filesystem>
#include <memory>
#include <mutex>
#include <optional>
#include <string>

#include "base/Clock.h"
#include "schema/msg/Account.h"
#include "standin/wire/Line.h"

struct sqlite3;

namespace hc::standin {

// A client puts the area's id above the account's own number.
inline constexpr int kAreaShift = 39;
constexpr PlayerId PlayerOf(uint64_t account, uint32_t area) {
    return account | uint64_t{area} << kAreaShift;
}
constexpr uint64_t AccountOf(PlayerId player) {
    return player & ((uint64_t{1} << kAreaShift) - 1);
}
constexpr uint64_t AreaOf(PlayerId player) {
    return player >> kAreaShift;
}

class AccountStore {
public:
    struct Login {
        uint64_t account = 0;
        std::string salt;
        int rounds = 0;
        std::string hash;
    };

    // Without a file nothing outlives it. Throws Error when another program uses the file. One that is damaged is put
    // aside.
    explicit AccountStore(const std::filesystem::path& file);
    ~AccountStore();

    // Tries again what the disk has refused. Cheap, and meant to be called often.
    void WriteWaiting();

    std::optional<Login> FindLogin(const std::string& openId);
    // Gives the new account's number.
    uint64_t AddLogin(const std::string& openId, const Login& login);

    std::optional<msg::PlayerInfo> Load(PlayerId player);
    void Save(const msg::PlayerInfo& info);
    // Both or neither.
    void SaveCredited(const msg::PlayerInfo& info, const std::string& receipt);
    bool IsCredited(const std::string& receipt);
    // 0 for a name that nobody has.
    PlayerId FindByName(const std::string& name);

    // How far he has come in the tutorial, for whoever wants to know where newcomers give up. 0 before his first step.
    void NoteGuideStep(PlayerId player, uint32_t step);
    uint32_t LastGuideStep(PlayerId player);

    // The disk refuses what waits here. For any thread.
    bool isRefused() const { return m_isRefused; }

private:
    class Query;

    void OpenDisk();
    int Attach(const std::string& file);
    template <class... Values>
    void Keep(const char* text, const Values&... values);

    const std::filesystem::path m_path;
    std::recursive_mutex m_lock;
    std::unique_ptr<sqlite3, int (*)(sqlite3*)> m_file;
    bool m_hasDisk = false;
    bool m_isWaiting = false;
    std::atomic<bool> m_isRefused = false;
    Clock::Duration m_nextTry{};
};

}  // namespace hc::standin
