#include "client/net/HttpHelper.h"

#include <curl/curl.h>
#include <iconv.h>

#include <exception>
#include <string_view>
#include <utility>

#include "base/Errors.h"
#include "base/Format.h"
#include "base/Text.h"
#include "client/net/CurlHandle.h"

namespace hc {
namespace {

std::string ToUtf8(const std::string& text, const std::string& encoding) {
    if (encoding.empty() || ToLower(encoding) == "utf-8") return text;
    const iconv_t converter = iconv_open("UTF-8", encoding.c_str());
    if (converter == reinterpret_cast<iconv_t>(-1)) throw FormatError(Format("'{0}' is no known encoding.", encoding));
    std::string converted(text.size() * 4, '\0');  // no letter takes more
    char* from = const_cast<char*>(text.data());
    char* to = converted.data();
    size_t left = text.size();
    size_t room = converted.size();
    const bool isWhole = iconv(converter, &from, &left, &to, &room) != static_cast<size_t>(-1);
    iconv_close(converter);
    if (!isWhole) throw FormatError(Format("The text is not in {0}.", encoding));
    converted.resize(converted.size() - room);
    return converted;
}

}  // namespace

// One GET, which another thread can break off.
class HttpHelper::Transfer {
public:
    explicit Transfer(const std::string& url) : m_multi(curl_multi_init(), curl_multi_cleanup) {
        m_curl.Set(CURLOPT_URL, url.c_str());
        m_curl.Set(CURLOPT_PROTOCOLS_STR, "http,https");
        m_curl.Set(CURLOPT_FOLLOWLOCATION, 1L);
        m_curl.Set(CURLOPT_FAILONERROR, 1L);
        m_curl.Set(CURLOPT_QUICK_EXIT, 1L);
        m_curl.Set(CURLOPT_WRITEDATA, &m_body);
        m_curl.Set(
            CURLOPT_WRITEFUNCTION, +[](const char* bytes, size_t size, size_t count, void* body) {
                static_cast<std::string*>(body)->append(bytes, size * count);
                return size * count;
            });
    }

    // Throws Error when not all of it came.
    void Run() {
        curl_multi_add_handle(m_multi.get(), m_curl.get());
        int running = 1;
        while (running > 0 && !m_isBrokenOff) {
            curl_multi_perform(m_multi.get(), &running);
            if (running > 0) curl_multi_poll(m_multi.get(), nullptr, 0, 1000, nullptr);
        }
        int left = 0;
        const CURLMsg* end = curl_multi_info_read(m_multi.get(), &left);
        const CURLcode code = end ? end->data.result : CURLE_ABORTED_BY_CALLBACK;
        curl_multi_remove_handle(m_multi.get(), m_curl.get());
        m_curl.Check(code);
    }

    void BreakOff() {
        m_isBrokenOff = true;
        curl_multi_wakeup(m_multi.get());
    }

    std::string& body() { return m_body; }
    // Servers of this game name the text's encoding here.
    std::string contentEncoding() {
        curl_header* header = nullptr;
        const bool isThere =
            curl_easy_header(m_curl.get(), "Content-Encoding", 0, CURLH_HEADER, -1, &header) == CURLHE_OK;
        return isThere ? header->value : "";
    }

private:
    CurlHandle m_curl;
    std::unique_ptr<CURLM, CURLMcode (*)(CURLM*)> m_multi;
    std::string m_body;
    std::atomic<bool> m_isBrokenOff = false;
};

HttpHelper::HttpHelper(std::function<void(const AsyncOp&)> callback) : m_callback(std::move(callback)) {}

HttpHelper::~HttpHelper() {
    Close();
}

std::shared_ptr<HttpHelper::AsyncOp> HttpHelper::Start(const std::string& url, bool isText) {
    Close();
    auto op = std::make_shared<AsyncOp>();
    m_transfer = std::make_unique<Transfer>(url);
    m_thread = std::thread([op, isText, &transfer = *m_transfer, &callback = m_callback] {
        try {
            transfer.Run();
            if (isText) op->Content = ToUtf8(transfer.body(), transfer.contentEncoding());
        } catch (const std::exception& exception) {
            op->Error = exception.what();
        }
        if (!isText) op->Buffer = std::move(transfer.body());
        op->IsCompleted = true;
        if (callback) callback(*op);
    });
    return op;
}

void HttpHelper::Close() {
    if (!m_transfer) return;
    m_transfer->BreakOff();
    m_thread.join();
    m_transfer.reset();
}

}  // namespace hc
