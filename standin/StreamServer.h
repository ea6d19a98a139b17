// A stand-in server that clients reach over a stream, one after another.
#pragma once

#include <atomic>
#include <mutex>
#include <thread>

#include "client/net/datagram/FileHandle.h"
#include "standin/Server.h"

namespace hc {

class StreamServer : public Server {
public:
    // Listens on the port, or on any free one. Throws Error when that fails.
    explicit StreamServer(Answer answer, uint16_t port = 0);
    ~StreamServer() override;

    uint16_t port() const override;
    void SendBytes(const std::string& bytes) override;
    // The next client may come.
    void HangUp();

private:
    void Run();
    void Serve();
    bool WaitFor(const FileHandle& socket) const;

    PackPtr NewPack() const override { return std::make_shared<PackTCP>(); }
    PackPtr NewPack(msg::MsgID id, uint32_t length) const override {
        return std::make_shared<PackTCP>(0, id, length, 0);
    }

    FileHandle m_listener;
    std::mutex m_clientLock;
    FileHandle m_client;
    WakeUp m_wakeUp;
    std::atomic<bool> m_isEnding = false;
    std::thread m_thread;
};

}  // namespace hc
