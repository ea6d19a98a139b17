// What a draw backend loads once and keeps: a mesh, a texture. It knows them by an id that is never used again, loads
// one afresh when its version has changed, and forgets it when its life is over.
#pragma once

#include <cstdint>
#include <memory>

namespace hc {

class GpuResource {
public:
    GpuResource() : m_id(++s_lastId) {}
    GpuResource(const GpuResource&) = delete;
    GpuResource& operator=(const GpuResource&) = delete;

    // For whoever has written into it.
    void MarkChanged() { ++m_version; }

    uint32_t id() const { return m_id; }
    uint32_t version() const { return m_version; }
    std::weak_ptr<const void> life() const { return m_life; }

private:
    static inline uint32_t s_lastId = 0;
    uint32_t m_id;
    uint32_t m_version = 0;
    std::shared_ptr<const void> m_life = std::make_shared<char>();
};

}  // namespace hc
