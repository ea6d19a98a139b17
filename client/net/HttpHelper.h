// Fetches one web address at a time, without making anybody wait:
//
//     HttpHelper http;
//     const auto op = http.GetResponseAsync(url);
//     while (!op->IsCompleted) co_await NextFrame();
//     if (op->Error.empty()) Show(op->Content);
#pragma once

#include <atomic>
#include <functional>
#include <memory>
#include <stop_token>
#include <string>

#include "base/StepThread.h"

namespace hc {

class HttpHelper {
public:
    // Lists and pictures are kept in memory. A longer answer is an error; update/Downloader.h fetches large files.
    static constexpr size_t kLongestAnswer = 8 << 20;

    struct AsyncOp {
        std::atomic<bool> IsCompleted = false;  // the rest is only to be read once this is set
        std::string Error;                      // empty when all went well
        std::string Content;                    // a text, in UTF-8
        std::string Buffer;                     // bytes; those that came before an error are there too
    };

    // The callback runs on the thread that fetches, and leaves this helper alone.
    explicit HttpHelper(std::function<void(const AsyncOp&)> callback = {});
    ~HttpHelper();

    // Each of them breaks off what the helper fetched before.
    std::shared_ptr<AsyncOp> GetResponseAsync(const std::string& url) { return Start(url, true); }
    std::shared_ptr<AsyncOp> GetResponseBufferAsync(const std::string& url) { return Start(url, false); }
    // Breaks off; what is still under way completes with an error.
    void Close();

private:
    std::shared_ptr<AsyncOp> Start(const std::string& url, bool isText);
    void Complete(AsyncOp& op) const;

    std::function<void(const AsyncOp&)> m_callback;
    std::shared_ptr<AsyncOp> m_op;
    std::stop_source m_stop;
    StepThread m_thread;
};

}  // namespace hc
