/*
 * Replaces the global allocation operators, so that requests made through them are counted and
 * then served by malloc and free. The throwing and the nothrow forms share TryAllocate, and so one
 * counter.
 */
#include "headless/allocations/AllocationCounter.h"

#include <atomic>
#include <cstdlib>
#include <new>

namespace {

std::atomic<uint64_t> s_count{0};

// Counts the request even if malloc then fails. Size 0 becomes 1, because malloc(0) may return
// null, which would look like a failure.
void* TryAllocate(std::size_t size) noexcept {
    s_count.fetch_add(1, std::memory_order_relaxed);
    return std::malloc(size ? size : 1);
}

void* Allocate(std::size_t size) {
    if (void* memory = TryAllocate(size)) return memory;
    throw std::bad_alloc();
}

}  // namespace

void* operator new(std::size_t size) {
    return Allocate(size);
}
void* operator new[](std::size_t size) {
    return Allocate(size);
}
void* operator new(std::size_t size, const std::nothrow_t&) noexcept {
    return TryAllocate(size);
}
void* operator new[](std::size_t size, const std::nothrow_t&) noexcept {
    return TryAllocate(size);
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
