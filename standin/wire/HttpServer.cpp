#include "standin/wire/HttpServer.h"

#include <fcntl.h>

#include <algorithm>

#include "base/Debug.h"
#include "base/Files.h"
#include "base/Format.h"
#include "base/ParseNumber.h"
#include "base/Text.h"
#include "client/net/sockets/SystemNetwork.h"
#include "standin/wire/Door.h"

namespace hc::standin {

namespace {

constexpr std::chrono::seconds kRequestTimeout{5}, kDownloadTimeout{30};
constexpr int kPollTimeout = 100;  // longest wait for new data, in milliseconds
// Size of a connection's send buffer, in bytes. The library refills the buffer when a third of it is empty, and closes
// the connection if that takes longer than kDownloadTimeout. The system's default size is megabytes, so slow
// clients would be disconnected.
constexpr int kMostUnsent = 65'536;

struct Range {
    uint64_t first = 0, end = UINT64_MAX;
};

// Returns the byte range that a client requests to resume a download. Returns nullopt if the request has no range or
// several ranges. The client then gets the whole page.
std::optional<Range> RangeAskedFor(MHD_Connection* line) {
    const char* const wish = MHD_lookup_connection_value(line, MHD_HEADER_KIND, MHD_HTTP_HEADER_RANGE);
    const auto parts = Split(wish ? wish : "", '-');
    if (parts.size() != 2 || !parts[0].starts_with("bytes=")) return std::nullopt;
    const auto first = ParseNumber<uint64_t>(parts[0].substr(6));
    if (!first) return std::nullopt;
    return Range{*first, ParseOr<uint64_t>(parts[1], UINT64_MAX - 1) + 1};
}

// The library reads a file piece by piece, so that an archive is never in memory as a whole.
MHD_Response* MakeResponse(WebPage& page, Range part) {
    const uint64_t size = part.end - part.first;
    if (page.file.empty()) {
        return MHD_create_response_from_buffer(size, page.body.data() + part.first, MHD_RESPMEM_MUST_COPY);
    }
    FileHandle file(open(page.file.c_str(), O_RDONLY | O_CLOEXEC));
    if (!file) throw Error("Can't read the file " + page.file.string());
    return MHD_create_response_from_fd_at_offset64(size, file.Release(), part.first);
}

MHD_Result Send(MHD_Connection* line, WebPage page) {
    const uint64_t size = page.file.empty() ? page.body.size() : std::filesystem::file_size(page.file);
    const std::optional<Range> wish = page.status == MHD_HTTP_OK ? RangeAskedFor(line) : std::nullopt;
    Range part = wish.value_or(Range());
    part.end = std::min(part.end, size);
    if (wish && part.first >= part.end) return Send(line, {.status = MHD_HTTP_RANGE_NOT_SATISFIABLE});

    const std::unique_ptr<MHD_Response, void (*)(MHD_Response*)> response(MakeResponse(page, part),
                                                                          MHD_destroy_response);
    const auto tell = [&](const char* name, const std::string& value) {
        MHD_add_response_header(response.get(), name, value.c_str());
    };
    tell(MHD_HTTP_HEADER_CONNECTION, "close");
    tell(MHD_HTTP_HEADER_CONTENT_TYPE, "application/octet-stream");
    if (wish) tell(MHD_HTTP_HEADER_CONTENT_RANGE, Format("bytes {0}-{1}/{2}", part.first, part.end - 1, size));
    return MHD_queue_response(line, wish ? MHD_HTTP_PARTIAL_CONTENT : page.status, response.get());
}

}  // namespace

HttpServer::HttpServer(const Options& options)
    : m_certificate(ReadFile(options.certificate).value_or("")), m_key(ReadFile(options.key).value_or("")) {
    FileHandle listener = OpenAt(options.address, options.port, SOCK_STREAM);
    m_port = PortOf(listener);
    const bool isSecure = !options.certificate.empty();
    const MHD_OptionItem settings[] = {
        {MHD_OPTION_CONNECTION_TIMEOUT, kDownloadTimeout.count(), nullptr},
        {MHD_OPTION_CONNECTION_LIMIT, 100, nullptr},
        {MHD_OPTION_PER_IP_CONNECTION_LIMIT, kMostLinesPerAddress, nullptr},
        {MHD_OPTION_CONNECTION_MEMORY_LIMIT, 16'384, nullptr},  // limits the size of a request
        {isSecure ? MHD_OPTION_HTTPS_MEM_CERT : MHD_OPTION_END, 0, m_certificate.data()},
        {MHD_OPTION_HTTPS_MEM_KEY, 0, m_key.data()},
        {MHD_OPTION_END, 0, nullptr},
    };
    m_library.reset(MHD_start_daemon(MHD_USE_EPOLL | (isSecure ? MHD_USE_TLS : 0), 0, nullptr, nullptr, Answer, this,
                                     MHD_OPTION_LISTEN_SOCKET, listener.Release(), MHD_OPTION_NOTIFY_CONNECTION, Notice,
                                     this, MHD_OPTION_ARRAY, settings, MHD_OPTION_END));
    if (!m_library) throw Error(Format("The certificate {0} can't be used.", options.certificate.string()));
}

void HttpServer::Start(WebSite site) {
    m_site = std::move(site);
    m_thread = std::jthread([this](const std::stop_token& stop) {
        while (!stop.stop_requested()) {
            MHD_run_wait(m_library.get(), kPollTimeout);
            CloseTimedOutConnections();
        }
    });
}

void HttpServer::Notice(void* self, MHD_Connection* line, void**, MHD_ConnectionNotificationCode what) {
    auto& incomplete = static_cast<HttpServer*>(self)->m_incompleteRequests;
    if (what == MHD_CONNECTION_NOTIFY_STARTED) {
        const int socket = MHD_get_connection_info(line, MHD_CONNECTION_INFO_CONNECTION_FD)->connect_fd;
        setsockopt(socket, SOL_SOCKET, SO_SNDBUF, &kMostUnsent, sizeof(kMostUnsent));
        incomplete[line] = {socket, Clock::Now()};
    } else {
        incomplete.erase(line);
    }
}

// The library calls this when a request has arrived.
MHD_Result HttpServer::Answer(void* self, MHD_Connection* line, const char* path, const char*, const char*, const char*,
                              size_t*, void**) {
    auto& server = *static_cast<HttpServer*>(self);
    server.m_incompleteRequests.erase(line);
    try {
        return Send(line, server.m_site({.host = {}, .path = path}));
    } catch (const std::exception& exception) {
        Debug::LogWarningFormat("Stand-in: The request for {0} failed. {1}", path, exception.what());
        return MHD_NO;
    }
}

// Shuts down the sockets of clients that take too long to send a request. The library then removes their connections.
void HttpServer::CloseTimedOutConnections() const {
    for (const auto& [line, request] : m_incompleteRequests) {
        if (Clock::Now() - request.since > kRequestTimeout) shutdown(request.socket, SHUT_RDWR);
    }
}

}  // namespace hc::standin
