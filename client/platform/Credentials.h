// Keeps login credentials in the device's keyring, and never in a file of the game. Without a keyring, or if it stays
// locked, a credential only lasts until the program ends.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "base/OrderedMap.h"
#include "base/Singleton.h"

namespace hc {

// Access to the device's keyring. Read() and Write() don't throw exceptions, and don't wait. If the keyring fails,
// Read() finds nothing, and Write() stores nothing.
class IKeyring {
public:
    virtual ~IKeyring() = default;
    // Returns nullopt until the keyring has answered, so call this function again later. An empty text means that there
    // is no entry.
    virtual std::optional<std::string> Read(const std::string& key) = 0;
    virtual void Write(const std::string& key, const std::string& secret) = 0;
    // Returns whether a request has failed, for example because there is no keyring.
    virtual bool hasFailed() const { return false; }
};

class Credentials : public Singleton<Credentials> {
public:
    IKeyring* keyring = nullptr;  // not owned

    // Returns an empty text if there is no credential, or until the keyring has returned it: the player may have to
    // unlock the keyring first.
    std::string Get(const std::string& key);
    void Set(const std::string& key, std::string_view secret);

private:
    OrderedMap<std::string, std::string> m_cache;
};

}  // namespace hc
