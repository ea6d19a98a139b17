// Saves the logins, and each account's record for each area, in one SQLite file. If the file can't be written, for
// example because the disk is full, new data stays in memory until writing works again. Queries also return data that
// is only in memory. Any thread may use this class.
//
// Saved data survives if the process is killed. A power cut can undo the latest changes, but no purchase. SQLite first
// writes to a journal beside the file. Some seconds after the last change, the file itself is complete, so that a copy
// of it is a backup.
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

// A PlayerId has the account's number in its lower 39 bits, and the area's id in the bits above. Clients combine them
// in the same way.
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

    // If `file` is empty, the data is only in memory, and lost with this object. A damaged file is renamed, and a new
    // one created. Throws Error if another program uses the file.
    explicit AccountStore(const std::filesystem::path& file);
    ~AccountStore();

    // Writes what is due: data that is only in memory, and the journal's content into the file. This is cheap, so call
    // it often.
    void Flush();

    std::optional<Login> FindLogin(const std::string& openId);
    // Returns the new account's number.
    uint64_t AddLogin(const std::string& openId, const Login& login);

    std::optional<msg::PlayerInfo> Load(PlayerId player);
    void Save(const msg::PlayerInfo& info);
    // Saves the record and the receipt, or neither. Throws Error if the receipt was credited before.
    void SaveCredited(const msg::PlayerInfo& info, const std::string& receipt);
    bool IsCredited(const std::string& receipt);
    // Returns whether anybody has ever played.
    bool hasPlayers();
    // Returns 0 if nobody has this name.
    PlayerId FindByName(const std::string& name);

    // The player's last step in the tutorial, 0 before the first. It is stored to find out where newcomers give up.
    void NoteGuideStep(PlayerId player, uint32_t step);
    uint32_t LastGuideStep(PlayerId player);

    // Returns whether writing has failed, and data waits in memory. Any thread may call this.
    bool hasSaveError() const { return m_hasSaveError; }

private:
    class Query;

    void OpenDisk();
    int Attach(const std::string& file);
    void Write();
    void Checkpoint();
    template <class... Values>
    void Keep(const char* text, const Values&... values);

    const std::filesystem::path m_path;
    std::recursive_mutex m_lock;
    std::unique_ptr<sqlite3, int (*)(sqlite3*)> m_database;
    bool m_hasDisk = false;
    bool m_isWaiting = false;
    std::atomic<bool> m_hasSaveError = false;
    Clock::Duration m_nextTry{};
    std::optional<Clock::Duration> m_checkpoint;  // when to copy the journal's content into the file
};

}  // namespace hc::standin
