#include "client/net/HttpHelper.h"

#include <iconv.h>

#include <exception>
#include <utility>

#include "base/Errors.h"
#include "base/Format.h"
#include "base/Text.h"
#include "client/net/sockets/Network.h"

namespace hc {
namespace {

std::string ToUtf8(const std::string& text, const std::string& encoding) {
    if (encoding.empty() || ToLower(encoding) == "utf-8") return text;
    const iconv_t converter = iconv_open("UTF-8", encoding.c_str());
    if (converter == reinterpret_cast<iconv_t>(-1)) throw FormatError(Format("'{0}' is no known encoding.", encoding));
    std::string converted(text.size() * 4, '\0');  // UTF-8 takes at most 4 bytes for a character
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

void Append(std::string& answer, std::string_view bytes) {
    if (bytes.size() > HttpHelper::kLongestAnswer - answer.size()) throw Error("The answer is too long.");
    answer += bytes;
}

void Fetch(const std::string& url, bool isText, std::chrono::seconds atMost, std::stop_token stop,
           HttpHelper::AsyncOp& op) {
    std::string encoding;  // the text's character set, which these servers send as Content-Encoding
    try {
        Network::Current().Get({.url = url,
                                .atMost = atMost,
                                .onHead = [&](const WebHead& head) { encoding = head.contentEncoding; },
                                .onBody = [&](std::string_view bytes) { Append(op.Buffer, bytes); }},
                               stop);
        if (isText) op.Content = ToUtf8(op.Buffer, encoding);
    } catch (const std::exception& exception) {
        op.Error = exception.what();
    }
    if (isText) op.Buffer = {};
}

}  // namespace

HttpHelper::HttpHelper(std::function<void(const AsyncOp&)> callback) : m_callback(std::move(callback)) {}

HttpHelper::~HttpHelper() {
    Close();
}

std::shared_ptr<HttpHelper::AsyncOp> HttpHelper::Start(const std::string& url, bool isText) {
    Close();
    m_op = std::make_shared<AsyncOp>();
    m_stop = {};
    const std::chrono::seconds atMost = isText ? secondsForText : std::chrono::seconds(0);
    m_thread.StartOnce("http", [this, &op = *m_op, url, isText, atMost] {
        Fetch(url, isText, atMost, m_stop.get_token(), op);
        Complete(op);
    });
    return m_op;
}

void HttpHelper::Complete(AsyncOp& op) const {
    op.IsCompleted = true;
    if (m_callback) m_callback(op);
}

void HttpHelper::Close() {
    m_stop.request_stop();
    m_thread.Stop();
    const std::shared_ptr<AsyncOp> op = std::exchange(m_op, nullptr);
    if (!op || op->IsCompleted) return;
    op->Error = "HttpRequest is not completed.";  // the thread was stopped before it began the request
    Complete(*op);
}

}  // namespace hc
