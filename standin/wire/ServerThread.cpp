#include "standin/wire/ServerThread.h"

#include <algorithm>

namespace hc::standin {

namespace {

constexpr Clock::Duration kLongestWait = std::chrono::milliseconds(100);
constexpr Clock::Duration kShortWait = std::chrono::milliseconds(2);

}  // namespace

void ServerThread::Start(std::string name, Work work) {
    m_work = std::move(work);
    m_thread.Start(std::move(name), Network::Current().pause(), [this] { Step(); });
}

// Doesn't hold the lock while waiting for data, so that other threads can use the services. That is safe, because only
// this thread creates and destroys sockets.
void ServerThread::Step() {
    m_sockets.clear();
    for (const auto& door : m_doors) door->ListSockets(m_sockets);
    Socket::WaitForAny(m_sockets, m_wait);

    const std::lock_guard lock(m_lock);
    bool isBusy = m_isDelaying;
    for (const auto& door : m_doors) isBusy |= door->Read();
    const Clock::Duration longest = isBusy ? kShortWait : kLongestWait;
    const Clock::Duration wait = m_work ? std::min(m_work(), longest) : longest;
    const Clock::Duration next = Clock::Now() + wait;
    for (const auto& door : m_doors) door->Write();
    m_wait = next - Clock::Now();
}

}  // namespace hc::standin
