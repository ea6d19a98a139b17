// The keyring of a Linux desktop. Each data folder has entries of its own there, so two installations don't share a
// login. A locked one first asks the player, who may not see that, so only a thread of its own speaks with it.
#pragma once

#include <condition_variable>
#include <map>
#include <mutex>

#include "base/StepThread.h"
#include "client/platform/Credentials.h"

namespace hc {

class DesktopKeyring : public IKeyring {
public:
    explicit DesktopKeyring(std::string folder) : m_folder(std::move(folder)) {}
    // Still keeps what was written last, however long the player takes to unlock it.
    ~DesktopKeyring() override;
    // Waits for that, but only so long. False while a question to the player is open: then this must live on.
    bool WaitUntilKept();

    std::optional<std::string> Read(const std::string& key) override;
    void Write(const std::string& key, const std::string& secret) override;

private:
    struct Entry {
        std::optional<std::string> secret;  // none until the keyring has answered
        bool isKept = true;
    };

    void Begin();
    void Step();

    const std::string m_folder;
    std::mutex m_lock;  // guards the entries, which are never removed
    std::map<std::string, Entry> m_entries;
    std::condition_variable m_answered;
    StepThread m_thread;
};

}  // namespace hc
