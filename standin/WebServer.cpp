#include "standin/WebServer.h"

#include <fstream>
#include <nlohmann/json.hpp>
#include <thread>

#include "base/Errors.h"
#include "base/Format.h"
#include "client/net/sockets/MemoryNetwork.h"
#include "standin/UpdateSite.h"
#include "standin/wire/PatientServer.h"

namespace hc::standin {

namespace {

constexpr const char* kContentType = "application/octet-stream";

// Piece by piece, so that an archive never stands in memory.
void SendFile(const std::filesystem::path& path, httplib::Response& response) {
    const auto file = std::make_shared<std::ifstream>(path, std::ios::binary);
    const auto sendPiece = [file](size_t at, size_t length, httplib::DataSink& sink) {
        std::string piece(std::min<size_t>(length, 65'536), '\0');
        file->seekg(static_cast<std::streamoff>(at));
        file->read(piece.data(), static_cast<std::streamsize>(piece.size()));
        return file->good() && sink.write(piece.data(), piece.size());
    };
    response.set_content_provider(std::filesystem::file_size(path), kContentType, sendPiece);
}

}  // namespace

// Brings a site to the machine's own network.
class WebServer::Carrier {
public:
    Carrier(const Options& options, uint16_t& port) : m_owned(MakeServer(options)), m_server(*m_owned) {
        const std::string& address = options.address;
        m_server.new_task_queue = [] { return new httplib::ThreadPool(PatientServer::kThreads); };
        m_server.set_payload_max_length(0);
        m_server.set_keep_alive_max_count(1);
        // The library's own choice would let two servers share a port.
        int listener = -1;
        m_server.set_socket_options([&](int socket) {
            listener = socket;
            const int on = 1;
            setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &on, sizeof(on));
        });
        const int bound = port == 0                              ? m_server.bind_to_any_port(address)
                          : m_server.bind_to_port(address, port) ? port
                                                                 : -1;
        if (bound < 0) throw PortError(address, port);
        port = static_cast<uint16_t>(bound);
        listen(listener, SOMAXCONN);  // the library lets only five wait
    }

    ~Carrier() { m_server.stop(); }

    void Start(WebSite site) {
        // Before the library compares the address with patterns, which costs more than the page.
        m_server.set_pre_routing_handler([site = std::move(site)](const auto& request, auto& response) {
            // For each range the library would copy its part of the page.
            const bool isSimple = request.ranges.size() <= 1;
            const WebPage page = isSimple ? site({.host = {}, .path = request.path}) : WebPage{.status = 416};
            // Left open, the status becomes that of a whole page or of a range.
            if (page.status != 200) response.status = page.status;
            page.file.empty() ? response.set_content(page.body, kContentType) : SendFile(page.file, response);
            return httplib::Server::HandlerResponse::Handled;
        });
        m_thread = std::jthread([this] { m_server.listen_after_bind(); });
        // Before that, it would not hear a stop.
        while (!m_server.is_running()) std::this_thread::yield();
    }

private:
    static std::unique_ptr<httplib::Server> MakeServer(const Options& options) {
        if (options.certificate.empty()) return std::make_unique<PatientServer>();
        auto server = std::make_unique<httplib::SSLServer>(options.certificate.c_str(), options.key.c_str());
        if (!server->is_valid())
            throw Error(Format("The certificate {0} can't be used.", options.certificate.string()));
        return server;
    }

    const std::unique_ptr<httplib::Server> m_owned;
    httplib::Server& m_server;
    std::jthread m_thread;
};

WebServer::WebServer(const Options& options, uint16_t loginPort)
    : m_options(options), m_loginPort(loginPort), m_port(options.port) {
    const WebSite site = [this](const WebQuery& query) { return Serve(query); };
    if (MemoryNetwork* memory = MemoryNetwork::Living()) {
        if (m_port == 0) m_port = kWebPort;
        memory->Serve(m_port, site);
    } else {
        m_carrier = std::make_unique<Carrier>(options, m_port);
        m_carrier->Start(site);
    }
}

WebServer::~WebServer() {
    if (MemoryNetwork* memory = MemoryNetwork::Living()) memory->Serve(m_port, {});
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
    return ServeUpdates(query, m_options.updates, origin()).value_or(WebPage{.status = 404});
}

std::string WebServer::ListPage() const {
    using nlohmann::json;
    json areas = json::array();
    for (const std::string& name : m_options.areas) {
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
    const std::lock_guard lock(m_stateLock);
    const nlohmann::json state = {{"Open", int{m_state.showsNotice}},
                                  {"State", int{m_state.isOpen}},
                                  {"Word", m_state.closingWord},
                                  {"Notice", m_state.notice}};
    return state.dump();
}

}  // namespace hc::standin
