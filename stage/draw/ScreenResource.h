// What a screen loads once and keeps: a mesh, a texture. It knows them by an id that is never used again, and loads
// one afresh when its version has changed.
#pragma once

#include <cstdint>

namespace hc {

class ScreenResource {
public:
    ScreenResource() : m_id(++s_lastId) {}
    ScreenResource(const ScreenResource&) = delete;
    ScreenResource& operator=(const ScreenResource&) = delete;

    // For whoever has written into it.
    void MarkChanged() { ++m_version; }

    uint32_t id() const { return m_id; }
    uint32_t version() const { return m_version; }

private:
    static inline uint32_t s_lastId = 0;
    uint32_t m_id;
    uint32_t m_version = 0;
};

}  // namespace hc
