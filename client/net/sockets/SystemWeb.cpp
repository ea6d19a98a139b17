// The web requests of SystemNetwork.
#include <cstdlib>
#include <exception>
#include <utility>

#include "base/Text.h"
#include "client/net/sockets/CurlHandle.h"
#include "client/net/sockets/SystemNetwork.h"

namespace hc {
namespace {

constexpr long kMaxRedirects = 10;

// One GET request, which another thread can cancel.
class Transfer {
public:
    Transfer(const WebRequest& request, std::chrono::seconds timeout) : m_request(request) {
        const bool isSecure = ToLower(request.url).starts_with("https");
        m_curl.Set(CURLOPT_URL, request.url.c_str());
        m_curl.Set(CURLOPT_PROTOCOLS_STR, "http,https");
        m_curl.Set(CURLOPT_FAILONERROR, 1L);
        m_curl.Set(CURLOPT_QUICK_EXIT, 1L);
        // This variable is the usual way to name the trusted certificate authorities, but libcurl doesn't read it.
        if (const char* const trusted = std::getenv("SSL_CERT_FILE")) m_curl.Set(CURLOPT_CAINFO, trusted);
        if (request.from) m_curl.Set(CURLOPT_RANGE, (std::to_string(*request.from) + "-").c_str());
        if (request.isHttp10) {
            m_curl.Set(CURLOPT_HTTP_VERSION, long{CURL_HTTP_VERSION_1_0});
            // Otherwise older libcurl versions offer only "http/1.0" in the TLS handshake, which some servers refuse.
            m_curl.Set(CURLOPT_SSL_ENABLE_ALPN, 0L);
        }

        m_curl.Set(CURLOPT_FOLLOWLOCATION, 1L);
        m_curl.Set(CURLOPT_MAXREDIRS, kMaxRedirects);
        m_curl.Set(CURLOPT_REDIR_PROTOCOLS_STR, isSecure ? "https" : "http,https");

        // Without `atMost`, a download may take any time, as long as data keeps coming.
        m_curl.Set(CURLOPT_TIMEOUT, static_cast<long>(request.atMost.count()));
        m_curl.Set(CURLOPT_CONNECTTIMEOUT, static_cast<long>(timeout.count()));
        m_curl.Set(CURLOPT_LOW_SPEED_LIMIT, 1L);
        m_curl.Set(CURLOPT_LOW_SPEED_TIME, static_cast<long>(timeout.count()));

        m_curl.Set(CURLOPT_WRITEDATA, this);
        m_curl.Set(
            CURLOPT_WRITEFUNCTION, +[](const char* bytes, size_t size, size_t count, void* self) {
                return static_cast<Transfer*>(self)->Take({bytes, size * count});
            });
    }

    void Run(std::stop_token stop) {
        const std::stop_callback wakeUp(stop, [this] { curl_multi_wakeup(m_multi.get()); });
        curl_multi_add_handle(m_multi.get(), m_curl.get());
        int running = 1;
        while (running > 0 && !stop.stop_requested()) {
            curl_multi_perform(m_multi.get(), &running);
            if (running > 0) curl_multi_poll(m_multi.get(), nullptr, 0, 500, nullptr);
        }
        int left = 0;
        const CURLMsg* end = curl_multi_info_read(m_multi.get(), &left);
        const CURLcode code = end ? end->data.result : CURLE_ABORTED_BY_CALLBACK;
        curl_multi_remove_handle(m_multi.get(), m_curl.get());
        if (m_failure) std::rethrow_exception(m_failure);
        if (code == CURLE_HTTP_RETURNED_ERROR) throw WebStatusError(Status());
        m_curl.Check(code);
        TellHead();  // passes on the headers even if the body was empty
    }

private:
    // Receives a piece of the body. Stores any exception, since none may pass through libcurl. Run() throws it again.
    size_t Take(std::string_view bytes) {
        try {
            TellHead();
            if (m_request.onBody) m_request.onBody(bytes);
            return bytes.size();
        } catch (...) {
            m_failure = std::current_exception();
            return 0;
        }
    }

    void TellHead() {
        if (std::exchange(m_isHeadTold, true) || !m_request.onHead) return;
        curl_off_t length = -1;
        curl_easy_getinfo(m_curl.get(), CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &length);
        m_request.onHead({Status(), length, !Header("Content-Range").empty(), Header("Content-Encoding")});
    }

    int Status() const {
        long status = 0;
        curl_easy_getinfo(m_curl.get(), CURLINFO_RESPONSE_CODE, &status);
        return static_cast<int>(status);
    }

    std::string Header(const char* name) const {
        curl_header* header = nullptr;
        if (curl_easy_header(m_curl.get(), name, 0, CURLH_HEADER, -1, &header) != CURLHE_OK) return {};
        return std::string(Trim(header->value));  // some versions of libcurl leave the line's end in an empty header
    }

    const WebRequest& m_request;
    CurlHandle m_curl;
    const std::unique_ptr<CURLM, CURLMcode (*)(CURLM*)> m_multi{curl_multi_init(), curl_multi_cleanup};
    bool m_isHeadTold = false;
    std::exception_ptr m_failure;
};

}  // namespace

void SystemNetwork::Get(const WebRequest& request, std::stop_token stop) {
    Transfer(request, m_webTimeout).Run(stop);
}

}  // namespace hc
