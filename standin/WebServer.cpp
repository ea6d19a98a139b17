/*
 * Answers a client's queries for the server list, the server state and the update pages. Serve
 * picks the page by path, and runs either behind a real HttpServer or inside the simulated
 * network, if one exists. The state may change from another thread while a page is built, so a
 * lock guards it.
 */
#include "standin/WebServer.h"

#include <nlohmann/json.hpp>

#include "base/Format.h"
#include "client/net/sockets/MemoryNetwork.h"
#include "standin/UpdateSite.h"
#include "standin/wire/HttpServer.h"

namespace hc::standin {

WebServer::WebServer(const Options& options, uint16_t loginPort)
    : m_options(options), m_loginPort(loginPort), m_port(options.port) {
    const WebSite site = [this](const WebQuery& query) { return Serve(query); };
    if (MemoryNetwork* memory = MemoryNetwork::Existing()) {
        if (m_port == 0) m_port = kWebPort;
        memory->Serve(m_port, site);
    } else {
        m_server = std::make_unique<HttpServer>(options);
        // Must be known before Start, because Serve puts the port into the URLs of the update
        // pages.
        m_port = m_server->port();
        m_server->Start(site);
    }
}

WebServer::~WebServer() {
    // The registered function captures `this`, so an empty one replaces it before the object is
    // gone.
    if (MemoryNetwork* memory = MemoryNetwork::Existing()) memory->Serve(m_port, {});
}

std::string WebServer::origin() const {
    return Format("{0}://{1}:{2}", m_options.certificate.empty() ? "http" : "https", m_options.address, m_port);
}

void WebServer::set_state(ServerState state) {
    const std::lock_guard lock(m_stateLock);
    m_state = std::move(state);
}

WebPage WebServer::Serve(const WebQuery& query) const {
    if (query.path == kServerListPath) return {.body = ListPage()};
    if (query.path == kServerStatePath) return {.body = StatePage()};
    // ServeUpdates returns nullopt for paths that aren't its own, and these become status 404.
    return ServeUpdates(query, m_options.updates, origin()).value_or(WebPage{.status = 404});
}

std::string WebServer::ListPage() const {
    using nlohmann::json;
    json areas = json::array();
    for (const std::string& name : m_options.areas) {
        // Only the first area finds the array empty, so it alone is default and recommended. Ids
        // count from 1: two areas get 1 and 2.
        const int isFirst = areas.empty();
        areas.push_back({{"AreaID", areas.size() + 1},
                         {"Name", name},
                         {"Open", 1},
                         {"DefaultArea", isFirst},
                         {"Recommend", isFirst},
                         {"DnsAddress", ""}});
    }
    const json region = {
        {"BigAreaID", 1}, {"DnsAddress", Format("{0}:{1}", m_options.address, m_loginPort)}, {"BigAreaList", areas}};
    return json::array({region}).dump();
}

std::string WebServer::StatePage() const {
    // Covers the whole page, so that it can't mix the old state with the new.
    const std::lock_guard lock(m_stateLock);
    const nlohmann::json state = {{"Open", int{m_state.showsNotice}},
                                  {"State", int{m_state.isOpen}},
                                  {"Word", m_state.closedMessage},
                                  {"Notice", m_state.notice}};
    return state.dump();
}

}  // namespace hc::standin
