// Serves the pages that a client reads before it logs in: /serverlist, /serverinfo, and those of UpdateSite.h.
#pragma once

#include <memory>
#include <mutex>

#include "client/net/sockets/WebPage.h"
#include "standin/Options.h"

namespace hc::standin {

inline constexpr const char* kServerListPath = "/serverlist";
inline constexpr const char* kServerStatePath = "/serverinfo";

class HttpServer;

class WebServer {
public:
    // Throws Error if the port can't be opened.
    WebServer(const Options& options, uint16_t loginPort);
    ~WebServer();

    uint16_t port() const { return m_port; }
    // Returns this server's address, for example "http://127.0.0.1:8080".
    std::string origin() const;
    // Any thread may call this.
    void set_state(ServerState state);

private:
    WebPage Serve(const WebQuery& query) const;
    std::string ListPage() const;
    std::string StatePage() const;

    const Options& m_options;
    const uint16_t m_loginPort;
    uint16_t m_port;
    mutable std::mutex m_stateLock;
    ServerState m_state;
    std::unique_ptr<HttpServer> m_server;  // nullptr if the network is simulated in memory
};

}  // namespace hc::standin
