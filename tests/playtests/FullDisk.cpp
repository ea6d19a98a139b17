/*
 * Puts its own versions of the system's write functions and `mkdir` in front of the C library's,
 * for the whole program. Each asks `Refuses` first, and either fails with ENOSPC or passes the
 * call to the kernel with `syscall`, since calling the library's function by name would lead back
 * here. The constructor and destructor of `FullDisk` switch this on and off through a global
 * pointer, so only one object may exist at a time.
 */
#include "tests/playtests/FullDisk.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <sys/syscall.h>
#include <sys/uio.h>
#include <unistd.h>

#include <atomic>
#include <cerrno>
#include <climits>

namespace hc {

namespace {

std::atomic<const std::string*> s_folder = nullptr;
std::atomic<int> s_refusals = 0;

// Compares plain text, so the folder must be given as an absolute path, the form in which /proc
// names open files.
bool Refuses(std::string_view path) {
    const std::string* const folder = s_folder;
    if (!folder || !path.starts_with(*folder)) return false;
    ++s_refusals;
    errno = ENOSPC;
    return true;
}

// A descriptor has no path of its own, so the link in /proc tells which file it is. `readlink`
// doesn't terminate the text, hence the explicit length. Pipes and sockets have names that match
// no absolute folder.
bool Refuses(int file) {
    if (!s_folder) return false;
    char link[40], path[PATH_MAX];
    snprintf(link, sizeof(link), "/proc/self/fd/%d", file);
    const ssize_t length = readlink(link, path, sizeof(path));
    return length > 0 && Refuses(std::string_view(path, static_cast<size_t>(length)));
}

template <class... Args>
ssize_t WriteUnlessFull(int file, long call, Args... arguments) {
    return Refuses(file) ? -1 : syscall(call, file, arguments...);
}

}  // namespace

FullDisk::FullDisk(const std::filesystem::path& folder) : m_folder(folder) {
    // The count is cleared before the folder is published, or a refusal in another thread could be
    // lost.
    s_refusals = 0;
    s_folder = &m_folder;
}

FullDisk::~FullDisk() {
    s_folder = nullptr;
}

int FullDisk::refusals() const {
    return s_refusals;
}

}  // namespace hc

extern "C" {

ssize_t write(int file, const void* bytes, size_t count) {
    return hc::WriteUnlessFull(file, SYS_write, bytes, count);
}

ssize_t writev(int file, const iovec* parts, int count) {
    return hc::WriteUnlessFull(file, SYS_writev, parts, count);
}

ssize_t pwrite(int file, const void* bytes, size_t count, off_t place) {
    return hc::WriteUnlessFull(file, SYS_pwrite64, bytes, count, place);
}

ssize_t pwrite64(int file, const void* bytes, size_t count, off64_t place) {
    return hc::WriteUnlessFull(file, SYS_pwrite64, bytes, count, place);
}

int mkdir(const char* path, mode_t mode) noexcept {
    return hc::Refuses(std::string_view(path)) ? -1 : static_cast<int>(syscall(SYS_mkdirat, AT_FDCWD, path, mode));
}
}
