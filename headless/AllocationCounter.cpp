/*
 * Replaces the global `new` and `delete` with malloc and free, and counts the calls of `new` in an
 * atomic counter, which AllocationCount() reads.
 */
#include "headless/AllocationCounter.h"

#include <atomic>
#include <cstdlib>
#include <new>

namespace {

std::atomic<uint64_t> s_count{0};

void* Take(std::size_t size) {
    s_count.fetch_add(1, std::memory_order_relaxed);
    // `new` must return a valid pointer even for size 0, where malloc may return null.
    if (void* memory = std::malloc(size ? size : 1)) return memory;
    throw std::bad_alloc();
}

}  // namespace

void* operator new(std::size_t size) {
    return Take(size);
}
void* operator new[](std::size_t size) {
    return Take(size);
}
void operator delete(void* memory) noexcept {
    std::free(memory);
}
void operator delete[](void* memory) noexcept {
    std::free(memory);
}
void operator delete(void* memory, std::size_t) noexcept {
    std::free(memory);
}
void operator delete[](void* memory, std::size_t) noexcept {
    std::free(memory);
}

uint64_t hc::AllocationCount() {
    return s_count.load(std::memory_order_relaxed);
}
