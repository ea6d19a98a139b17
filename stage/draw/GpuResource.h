// The base class of meshes and textures, which a draw backend uploads once and then keeps. The backend recognises a
// resource by its id, which is never used again. It uploads the resource again when the version has changed, and frees
// its copy when life() has expired.
#pragma once

#include <cstdint>
#include <memory>

namespace hc {

class GpuResource {
public:
    GpuResource() : m_id(++s_lastId) {}
    GpuResource(const GpuResource&) = delete;
    GpuResource& operator=(const GpuResource&) = delete;

    // Call this after changing the data.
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
