#include "client/debug/log/LoggerNet.h"

#include "base/Errors.h"
#include "client/net/sockets/Network.h"

namespace hc {

namespace {

// Only this machine can connect, since the log reveals much about the player.
constexpr const char* kAddress = "127.0.0.1";
constexpr std::chrono::milliseconds kPause(50);
constexpr size_t kBatch = 64 << 10;  // bytes

}  // namespace

LoggerNet::LoggerNet() = default;

LoggerNet::~LoggerNet() {
    LoggerCoreAdapter::RemoveListener(*this);
}

void LoggerNet::StartNetService(uint16_t wantedPort) {
    if (serverSocket) return;
    try {
        serverSocket = Network::Current().Listen(kAddress, wantedPort);
    } catch (const Error& error) {
        return Debug::LogWarningFormat("The log has no port: {0}", error.what());
    }
    LoggerCoreAdapter::AddListener(*this);
    Debug::LogFormat("启动监听{0}成功", Format("{0}:{1}", kAddress, port()));
    receiveThread.Start("log port", kPause, [this] { Step(); });
}

uint16_t LoggerNet::port() const {
    return serverSocket ? serverSocket->port() : 0;
}

size_t LoggerNet::queuedBytes() const {
    const std::lock_guard guard(mutex);
    return m_queuedBytes;
}

void LoggerNet::OnLog(std::string_view message, std::string_view stackTrace, LogType) {
    std::string line = Format(stackTrace.empty() ? "{0}\n" : "{0}\n{1}\n", message, stackTrace);
    const std::lock_guard guard(mutex);
    m_queuedBytes += line.size();
    log_list.push_back(std::move(line));
    for (; m_queuedBytes > kMostQueued; log_list.pop_front()) m_queuedBytes -= log_list.front().size();
}

void LoggerNet::Step() {
    if (clientSocket) {
        clientSocket->Receive();  // ignores the data, but detects that the other program has disconnected
        if (clientSocket->Advance() == Stream::State::ended) {
            if (clientSocket->unsent() > 0) Debug::Log("发送失败");
            clientSocket.reset();
        }
    }
    if (!clientSocket) clientSocket = serverSocket->Accept();
    if (clientSocket) Send();
}

// Sends the queued lines in batches. A batch is only taken from the queue when the previous one was sent completely.
void LoggerNet::Send() {
    while (clientSocket->unsent() == 0 && clientSocket->Advance() == Stream::State::open) {
        const std::string lines = TakeLines();
        clientSocket->Send(lines);
        if (lines.size() < kBatch) return;
    }
}

std::string LoggerNet::TakeLines() {
    std::string lines;
    const std::lock_guard guard(mutex);
    for (; !log_list.empty() && lines.size() < kBatch; log_list.pop_front()) lines += log_list.front();
    m_queuedBytes -= lines.size();
    return lines;
}

}  // namespace hc
