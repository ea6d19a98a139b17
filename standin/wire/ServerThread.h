// The thread behind some doors. It waits for any of them, lets their services hear what has arrived and do what is due,
// and sends. Whoever touches those services from another thread holds the lock.
#pragma once

#include <functional>
#include <memory>
#include <mutex>
#include <vector>

#include "base/StepThread.h"
#include "standin/wire/Door.h"

namespace hc::standin {

class ServerThread {
public:
    // Does what is due, and tells how long it can wait at most.
    using Work = std::function<Clock::Duration()>;

    // Before the start. Tells the port.
    template <class Kind>
    uint16_t Open(Service& service, const DoorOptions& options) {
        m_doors.push_back(std::make_unique<Kind>(service, options));
        m_isDelaying |= !options.quality.isPerfect();
        return m_doors.back()->port();
    }
    void Start(std::string name, Work work = {});

    [[nodiscard]] std::unique_lock<std::mutex> Lock() { return std::unique_lock(m_lock); }

private:
    void Step();

    std::vector<std::unique_ptr<Door>> m_doors;
    bool m_isDelaying = false;
    Work m_work;
    Clock::Duration m_wait{};
    std::vector<const Socket*> m_sockets;
    std::mutex m_lock;
    StepThread m_thread;
};

}  // namespace hc::standin
