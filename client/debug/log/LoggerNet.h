// Sends the log to a program that connects to a port of this machine, such as `nc 127.0.0.1 6001`. Only one program can
// be connected at a time. Each line ends with a line feed. Threads that log only add to a queue, so a slow connection
// can't slow the game down. When the queue is full, it drops its oldest lines.
#pragma once

#include <deque>
#include <memory>
#include <mutex>
#include <string>

#include "base/StepThread.h"
#include "client/common/LoggerCoreAdapter.h"

namespace hc {

class Stream;
class StreamListener;

class LoggerNet : private ILogListener {
public:
    static constexpr uint16_t logNetPort = 6001;
    static constexpr size_t kMostQueued = 4 << 20;  // bytes

    LoggerNet();
    ~LoggerNet() override;

    // Starts to listen. If the port is taken, only a warning is logged. 0 chooses any free port.
    void StartNetService(uint16_t wantedPort = logNetPort);
    // Returns the port, or 0 while this object isn't listening.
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
