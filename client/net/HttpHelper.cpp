#include "client/net/HttpHelper.h"

#include <iconv.h>
#include <zlib.h>

#include <array>
#include <cerrno>
#include <exception>
#include <utility>

#include "base/Errors.h"
#include "base/Format.h"
#include "base/Text.h"
#include "client/net/sockets/Network.h"
#include "stage/text/Utf8.h"

namespace hc {
namespace {

// Converts a text to UTF-8. Each byte that is invalid in `encoding` becomes an invalid byte of the result.
std::string Convert(std::string text, const std::string& encoding) {
    const iconv_t converter = iconv_open("UTF-8", encoding.c_str());
    if (converter == reinterpret_cast<iconv_t>(-1)) throw FormatError(Format("'{0}' is no known encoding.", encoding));
    std::string converted;
    char* from = text.data();
    for (size_t left = text.size(); left > 0;) {
        std::array<char, 16 * 1024> piece;
        char* to = piece.data();
        size_t room = piece.size();
        const bool isStopped = iconv(converter, &from, &left, &to, &room) == static_cast<size_t>(-1);
        const bool isInvalid = isStopped && errno != E2BIG;
        converted.append(piece.data(), to);
        if (!isInvalid) continue;
        converted += '\xFF';
        ++from;
        --left;
    }
    iconv_close(converter);
    return converted;
}

// Replaces invalid bytes by U+FFFD. A JSON parser would refuse the whole text because of one.
std::string ToUtf8(std::string text, const std::string& encoding) {
    if (!encoding.empty() && ToLower(encoding) != "utf-8") text = Convert(std::move(text), encoding);
    std::string valid;
    for (size_t next = 0; next < text.size();) AppendCharacter(valid, ReadCharacter(text, next));
    return valid;
}

void Append(std::string& answer, std::string_view bytes) {
    if (bytes.size() > HttpHelper::kLongestAnswer - answer.size()) throw Error("The answer is too long.");
    answer += bytes;
}

// Unpacks a body that was packed by gzip, and appends it to `answer`.
void Unpack(std::string packed, std::string& answer) {
    constexpr int kGzip = 16 + MAX_WBITS;
    z_stream stream{};
    stream.next_in = reinterpret_cast<Bytef*>(packed.data());
    stream.avail_in = static_cast<uInt>(packed.size());
    if (inflateInit2(&stream, kGzip) != Z_OK) throw Error("There is no memory to unpack the answer.");
    const std::unique_ptr<z_stream, int (*)(z_stream*)> end(&stream, inflateEnd);
    int state = Z_STREAM_END;
    while (stream.avail_in > 0 || state == Z_OK) {
        if (state == Z_STREAM_END) inflateReset(&stream);  // a body may have several parts, each with a header
        std::array<char, 16 * 1024> piece;
        stream.next_out = reinterpret_cast<Bytef*>(piece.data());
        stream.avail_out = piece.size();
        state = inflate(&stream, Z_NO_FLUSH);
        if (state != Z_OK && state != Z_STREAM_END) throw FormatError("The answer's gzip data is damaged.");
        Append(answer, {piece.data(), piece.size() - stream.avail_out});
    }
}

void Fetch(const std::string& url, bool isText, std::chrono::seconds atMost, std::stop_token stop,
           HttpHelper::AsyncOp& op) {
    // Either "gzip" or the text's character set, which these servers send as Content-Encoding.
    std::string encoding;
    try {
        Network::Current().Get({.url = url,
                                .atMost = atMost,
                                .onHead = [&](const WebHead& head) { encoding = head.contentEncoding; },
                                .onBody = [&](std::string_view bytes) { Append(op.Buffer, bytes); }},
                               stop);
        if (const std::string name = ToLower(encoding); name == "gzip" || name == "x-gzip") {
            // A proxy may have unpacked the answer, but kept the header.
            if (op.Buffer.starts_with("\x1F\x8B")) Unpack(std::exchange(op.Buffer, {}), op.Buffer);
            encoding.clear();
        }
        if (isText) op.Content = ToUtf8(std::move(op.Buffer), encoding);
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
