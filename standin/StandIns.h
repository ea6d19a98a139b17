// Runs the four stand-in servers: web, login, platform and relay. See README.md.
#pragma once

#include <functional>
#include <memory>

#include "standin/Options.h"
#include "standin/wire/Line.h"

namespace hc::standin {

class Platform;

class StandIns {
public:
    // Throws Error if a port, the tables or the file of accounts can't be opened.
    explicit StandIns(Options options);
    ~StandIns();

    // Returns the configuration with which a client finds the servers: the URLs of update list, server list and server
    // state, one on each line. With `otherOrigin` ("http://10.0.0.7:8080"), the client plays on the servers at
    // that address. But updates contain code, so the client always gets them from our own web server.
    std::string ServerConfig(const std::string& otherOrigin = {}) const;
    std::string origin() const;

    // --- Any thread may call these, except the servers' own.

    // Returns whether there are any accounts.
    bool hasAccounts() const;
    // Returns whether the accounts can't be saved at the moment.
    bool hasSaveError() const;

    void set_state(const ServerState& state);
    // Shows a text that runs across the screen of every player who is online.
    void Announce(const std::string& text, uint32_t times = 1, uint32_t secondsBetween = 0);
    // Locks the platform, and runs `work` on the calling thread.
    void WithPlatform(const std::function<void(Platform&)>& work);
    // Installs a function that receives every packet before login server, platform or relay handles it. If the function
    // returns true, the server doesn't get the packet.
    void Intercept(const std::function<bool(Line&, const Pack&)>& intercept);

private:
    struct Servers;
    const std::unique_ptr<Servers> m_servers;
};

}  // namespace hc::standin
