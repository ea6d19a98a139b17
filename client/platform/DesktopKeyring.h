// The keyring of a Linux desktop. Each data folder has its own entries, so two installations don't share a login. A
// call to a locked keyring waits until the player unlocks it, and he may not notice the request. So only a separate
// thread calls the keyring.
#pragma once

#include <atomic>
#include <condition_variable>
#include <map>
#include <mutex>

#include "base/StepThread.h"
#include "client/platform/Credentials.h"

namespace hc {

class DesktopKeyring : public IKeyring {
public:
    explicit DesktopKeyring(std::string folder) : m_folder(std::move(folder)) {}
    // Waits until the latest credentials are stored, however long the player takes to unlock the keyring.
    ~DesktopKeyring() override;
    // Waits up to 20 seconds until everything is stored. Returns false if the keyring still waits for the player: then
    // don't destroy this object, since the destructor would wait for him, too.
    bool WaitUntilStored();

    std::optional<std::string> Read(const std::string& key) override;
    void Write(const std::string& key, const std::string& secret) override;
    bool hasFailed() const override { return m_hasFailed; }

private:
    struct Entry {
        std::optional<std::string> secret;  // nullopt until the keyring has answered
        bool isStored = true;
    };

    void Begin();
    void Step();

    const std::string m_folder;
    std::atomic<bool> m_hasFailed = false;
    std::mutex m_lock;  // guards m_entries
    // Entries are never removed, so Step() can release the lock while it uses a reference to an entry.
    std::map<std::string, Entry> m_entries;
    std::condition_variable m_answered;
    StepThread m_thread;
};

}  // namespace hc
