// Where the client keeps what lets somebody log in: in the device's keyring, and never in a file of its own. Without a
// keyring, or with a locked one, a credential lasts as long as the run.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "base/OrderedMap.h"
#include "base/Singleton.h"

namespace hc {

// Neither function throws or waits: what fails was not found, or not kept.
class IKeyring {
public:
    virtual ~IKeyring() = default;
    // None until there is an answer; ask again. An empty one is the answer that there is nothing.
    virtual std::optional<std::string> Read(const std::string& key) = 0;
    virtual void Write(const std::string& key, const std::string& secret) = 0;
};

class Credentials : public Singleton<Credentials> {
public:
    IKeyring* keyring = nullptr;  // not owned

    // Empty when there is none, or none yet: the player may have to open his keyring first.
    std::string Get(const std::string& key);
    void Set(const std::string& key, std::string_view secret);

private:
    OrderedMap<std::string, std::string> m_known;
};

}  // namespace hc
