// Serves a site on the machine's own network, and lets nobody keep the others out. The web library bounds the size of a
// request and the lines of an address, and ends silent ones. But whoever drips is never silent, so the time for a whole
// request is measured here. One thread serves all, and waits for nobody.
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
    // Throws Error when the port or the certificate can't be had.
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
    void HangUpOnTheSlow() const;

    std::string m_certificate, m_key;
    uint16_t m_port = 0;
    WebSite m_site;
    std::map<MHD_Connection*, Request> m_asking;  // of those who haven't finished theirs
    std::unique_ptr<MHD_Daemon, void (*)(MHD_Daemon*)> m_library{nullptr, MHD_stop_daemon};
    std::jthread m_thread;
};

}  // namespace hc::standin
