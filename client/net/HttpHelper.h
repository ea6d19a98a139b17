// Fetches one web address at a time, in the background. Fails if the server is silent for 20 seconds, or if it takes
// longer than `secondsForText` to send a text.
//
//     HttpHelper http;
//     const auto op = http.GetResponseAsync(url);
//     while (!op->IsCompleted) co_await NextFrame();
//     if (op->Error.empty()) Show(op->Content);
#pragma once

#include <atomic>
#include <chrono>
#include <functional>
#include <memory>
#include <stop_token>
#include <string>

#include "base/StepThread.h"

namespace hc {

class HttpHelper {
public:
    // Longest response in bytes, also after unpacking; a longer one is an error, since responses are kept in memory.
    // For large files use update/Downloader.h.
    static constexpr size_t kLongestAnswer = 8 << 20;

    struct AsyncOp {
        std::atomic<bool> IsCompleted = false;  // read the other members only after this is set
        std::string Error;                      // empty on success
        std::string Content;                    // response to GetResponseAsync(), as valid UTF-8
        std::string Buffer;                     // response to GetResponseBufferAsync(); incomplete after an error
    };

    // The callback runs on the fetching thread, or in Close() if the request never started. It must not call this
    // helper.
    explicit HttpHelper(std::function<void(const AsyncOp&)> callback = {});
    ~HttpHelper();

    // These start a request, and cancel the previous request of this HttpHelper.
    std::shared_ptr<AsyncOp> GetResponseAsync(const std::string& url) { return Start(url, true); }
    std::shared_ptr<AsyncOp> GetResponseBufferAsync(const std::string& url) { return Start(url, false); }
    // Cancels the current request, which then completes with an error.
    void Close();

    // Time limit for a whole text. The player waits for most texts, such as the list of updates.
    std::chrono::seconds secondsForText{60};

private:
    std::shared_ptr<AsyncOp> Start(const std::string& url, bool isText);
    void Complete(AsyncOp& op) const;

    std::function<void(const AsyncOp&)> m_callback;
    std::shared_ptr<AsyncOp> m_op;
    std::stop_source m_stop;
    StepThread m_thread;
};

}  // namespace hc
