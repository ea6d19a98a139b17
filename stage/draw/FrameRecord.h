// Remembers what the last image was drawn from, to recognise a frame that would give the same image again.
//
// The record ends at the first value that has changed since the last frame, and the next frame continues it. So a
// moving scene costs almost nothing. Of several equal frames, the third is the first one that is recognised.
#pragma once

#include <array>
#include <bit>
#include <cstddef>
#include <cstring>
#include <ranges>
#include <type_traits>
#include <vector>

namespace hc {

class DrawList;
class GpuResource;
class Material;
struct CameraView;
struct DrawCall;

class FrameRecord {
public:
    // Returns whether a frame repeats the last one. `others` are all values besides the list on which the image
    // depends. Their types must stay the same from call to call.
    template <class... Others>
    bool Repeats(const DrawList& list, const Others&... others) {
        const size_t size = m_values.size();
        m_next = 0;
        m_material = nullptr;
        return (Matches(others) && ...) && MatchesList(list) && m_values.size() == size;
    }

private:
    // These functions compare the next value with the one in the record. They return false if it has changed; the
    // record then ends with the new value. They return true if it is equal, and also if the record has already ended,
    // which adds the value.
    //
    // There is no function for pointers to other types. What such a pointer refers to must be compared instead, because
    // its content may change, and its address may be used again.
    template <class T>
    requires(std::is_trivially_copyable_v<T> && !std::is_pointer_v<T> &&
             !std::ranges::range<T>) bool Matches(const T& value) {
        using Bytes = std::array<std::byte, sizeof(T)>;
        const bool isKnown = m_next < m_values.size();
        if (isKnown) {
            Bytes last;
            std::memcpy(last.data(), &m_values[m_next], sizeof(T));
            if (std::bit_cast<T>(last) == value) {
                m_next += sizeof(T);
                return true;
            }
            m_values.resize(m_next);
        }
        const auto bytes = std::bit_cast<Bytes>(value);
        m_values.insert(m_values.end(), bytes.begin(), bytes.end());
        m_next = m_values.size();
        return !isKnown;
    }
    template <std::ranges::range Values>
    bool Matches(const Values& values) {
        if (!Matches(std::ranges::size(values))) return false;
        for (const auto& value : values) {
            if (!Matches(value)) return false;
        }
        return true;
    }
    bool Matches(const GpuResource* resource);
    bool Matches(const Material& material);
    // Has a name of its own, because to choose between overloads, clang needs the complete DrawList.
    bool MatchesList(const DrawList& list);
    bool Matches(const DrawList& list, const CameraView& camera);
    bool Matches(const DrawList& list, const DrawCall& call);

    std::vector<std::byte> m_values;
    size_t m_next = 0;                     // where in m_values the next value begins
    const Material* m_material = nullptr;  // the last one that was compared in this frame
};

}  // namespace hc
