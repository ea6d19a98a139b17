// The four stand-in servers, running: web, login, platform and relay. See README.md.
#pragma once

#include <functional>
#include <memory>

#include "standin/Options.h"
#include "standin/wire/Line.h"

namespace hc::standin {

class Platform;

class StandIns {
public:
    // Throws Error when a port, the tables or the file of accounts can't be had.
    explicit StandIns(Options options);
    ~StandIns();

    // The three lines that lead a client here. With another's origin ("http://10.0.0.7:8080") it plays there, and only
    // its updates, which are code, still come from here.
    std::string ServerConfig(const std::string& otherOrigin = {}) const;
    std::string origin() const;

    // --- for whoever runs them, from any thread but theirs

    // The accounts can't be saved just now.
    bool isRefusedByDisk() const;

    void set_state(const ServerState& state);
    // A text that runs across the screen of everybody who is here.
    void Announce(const std::string& text, uint32_t times = 1, uint32_t secondsBetween = 0);
    // Between two steps of the platform.
    void WithPlatform(const std::function<void(Platform&)>& work);
    // Sees every packet for login, platform and relay first, and keeps it from them by answering true.
    void Intercept(const std::function<bool(Line&, const Pack&)>& intercept);

private:
    struct Servers;
    const std::unique_ptr<Servers> m_servers;
};

}  // namespace hc::standin
