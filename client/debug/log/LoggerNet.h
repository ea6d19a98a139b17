// The log on a port of this machine, a line feed after each line: `nc 127.0.0.1 6001`. It serves one reader at a time.
// Whoever logs only adds to a queue, which forgets its oldest lines when it is full; so no reader can hold the game up.
#pragma once

#include <deque>
#include <memory>
#include <mutex>
#include <string>

#include "base/StepThread.h"
#include "client/debug/log/LoggerCoreAdapter.h"

namespace hc {

class Stream;
class StreamListener;

class LoggerNet : private ILogListener {
public:
    static constexpr uint16_t logNetPort = 6001;
    static constexpr size_t kMostQueued = 4 << 20;  // bytes

    LoggerNet();
    ~LoggerNet() override;

    // A port that is taken costs a warning, and no more. 0 is any free one.
    void StartNetService(uint16_t wantedPort = logNetPort);
    // 0 while it doesn't listen.
    uint16_t port() const;
    size_t queuedBytes() const;

private:
    void OnLog(std::string_view message, std::string_view stackTrace, LogType type) override;
    void Step();
    void Send();
    std::string TakeLines();

    mutable std::mutex mutex;
    std::deque<std::string> log_list;
    size_t m_queuedBytes = 0;
    std::unique_ptr<StreamListener> serverSocket;
    std::unique_ptr<Stream> clientSocket;
    StepThread receiveThread;
};

}  // namespace hc
