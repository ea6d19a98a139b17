// A thread that serves one or more listening sockets ("doors"). In each step it waits for data, passes packets to the
// services, does their regular work, and sends. To use these services from another thread, hold Lock().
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
    // A function that does the regular work of a step, and returns the longest time that the thread may wait before the
    // next step.
    using Work = std::function<Clock::Duration()>;

    // Opens a door, and returns its port. Call this before Start().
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
