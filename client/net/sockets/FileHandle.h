// Owns a file descriptor, such as that of a socket, and closes it.
#pragma once

#include <unistd.h>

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
    // Returns the descriptor, which the caller then owns.
    int Release() { return std::exchange(m_handle, -1); }
    explicit operator bool() const { return m_handle >= 0; }

private:
    int m_handle;
};

}  // namespace hc
