// Owns a socket or another handle of the system.
#pragma once

#include <sys/eventfd.h>
#include <unistd.h>

#include <cstdint>
#include <utility>

namespace hc {

class FileHandle {
public:
    explicit FileHandle(int handle = -1) : m_handle(handle) {}
    FileHandle(FileHandle&& other) noexcept : m_handle(std::exchange(other.m_handle, -1)) {}
    FileHandle& operator=(FileHandle&& other) noexcept {
        std::swap(m_handle, other.m_handle);
        return *this;
    }
    ~FileHandle() {
        if (m_handle >= 0) close(m_handle);
    }

    int get() const { return m_handle; }
    explicit operator bool() const { return m_handle >= 0; }

private:
    int m_handle;
};

// Wakes a thread that waits for a socket, when it polls this handle too.
class WakeUp {
public:
    void Signal() const { eventfd_write(m_event.get(), 1); }
    void Clear() const {
        eventfd_t count = 0;
        eventfd_read(m_event.get(), &count);
    }
    int handle() const { return m_event.get(); }

private:
    FileHandle m_event{eventfd(0, EFD_NONBLOCK | EFD_CLOEXEC)};
};

}  // namespace hc
