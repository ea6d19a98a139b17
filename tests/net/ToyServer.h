// A server behind one of the stand-ins' listening sockets. It lets every client in, and the test decides what it
// answers.
#pragma once

#include <functional>

#include "standin/wire/DatagramDoor.h"
#include "standin/wire/Gateway.h"
#include "standin/wire/ServerThread.h"
#include "standin/wire/StreamDoor.h"

namespace hc {

template <class Door>
class ToyServer : private standin::Gateway {
public:
    static constexpr uint32_t kKey = 0x1234ABCD;
    // Functions of both types are called on the server's thread. If a Filter returns true, the Answer isn't called.
    using Answer = std::function<void(standin::Line& line, const Pack& pack)>;
    using Filter = decltype(intercept);

    explicit ToyServer(Answer answer = {}, const standin::DoorOptions& options = {}, Filter filter = {})
        : m_answer(std::move(answer)) {
        intercept = std::move(filter);
        port = m_thread.Open<Door>(*this, options);
        m_thread.Start("toy server");
    }

    // Calls `work` with the connection that sent the last packet.
    void WithClient(const std::function<void(standin::Line&)>& work) {
        const auto lock = m_thread.Lock();
        work(*m_client);
    }
    void HangUp() { WithClient(&standin::Line::HangUp); }

    uint16_t port = 0;

private:
    std::optional<uint32_t> KeyFor(standin::PlayerId, uint32_t) override { return kKey; }
    void OnPack(standin::Line& line, const Pack& pack) override {
        m_client = &line;
        Gateway::OnPack(line, pack);
    }
    void Serve(standin::Line& line, const Pack& pack) override {
        line.enciphers = true;
        if (m_answer) m_answer(line, pack);
    }

    const Answer m_answer;
    standin::Line* m_client = nullptr;
    standin::ServerThread m_thread;
};

using StreamServer = ToyServer<standin::StreamDoor>;
using DatagramServer = ToyServer<standin::DatagramDoor>;

}  // namespace hc
