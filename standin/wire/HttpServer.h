// A web server on the machine's real network. WebServer creates it unless a MemoryNetwork replaces that network. No
// client can keep the others waiting. The library (libmicrohttpd) limits the size of a request and the connections of
// an address, and closes silent connections. But a client that sends its request byte by byte is never silent, so this
// class limits the time for a whole request. One thread serves all clients, and never blocks on one.
#pragma once

#include <microhttpd.h>

#include <map>
#include <memory>
#include <string>
#include <thread>

#include "base/Clock.h"
#include "client/net/sockets/WebPage.h"
#include "standin/Options.h"

namespace hc::standin {

class HttpServer {
public:
    // Throws Error if the port can't be opened, or if the certificate can't be used.
    explicit HttpServer(const Options& options);

    uint16_t port() const { return m_port; }
    void Start(WebSite site);

private:
    struct Request {
        int socket = -1;
        Clock::Duration since{};
    };

    static MHD_Result Answer(void* self, MHD_Connection* line, const char* path, const char*, const char*, const char*,
                             size_t*, void**);
    static void Notice(void* self, MHD_Connection* line, void**, MHD_ConnectionNotificationCode what);
    void CloseTimedOutConnections() const;

    std::string m_certificate, m_key;
    uint16_t m_port = 0;
    WebSite m_site;
    std::map<MHD_Connection*, Request> m_incompleteRequests;  // connections whose request hasn't arrived completely
    std::unique_ptr<MHD_Daemon, void (*)(MHD_Daemon*)> m_library{nullptr, MHD_stop_daemon};
    std::jthread m_thread;
};

}  // namespace hc::standin
