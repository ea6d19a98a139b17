/*
 * Builds a mesh from OBJ text in a single pass. The reader collects positions, texture coordinates
 * and normals in separate lists, and each face line then combines their elements into vertices and
 * adds triangles. A face can therefore refer only to elements from lines above it. A reader serves
 * for one text, because its lists and its mesh are never reset.
 */
#include "stage/render/ObjFile.h"

#include <map>

#include "base/Errors.h"
#include "base/ParseNumber.h"
#include "base/Text.h"
#include "stage/draw/Mesh.h"

namespace hc {

namespace {

class ObjReader {
public:
    std::shared_ptr<Mesh> Read(std::string_view text) {
        for (const std::string_view line : Split(text, '\n')) ReadLine(Trim(line));
        return m_mesh;
    }

private:
    void ReadLine(std::string_view line) {
        std::vector<std::string_view> words = Split(line, ' ');
        // Several spaces in a row yield empty words, which would otherwise be taken for the kind
        // of line or for numbers.
        std::erase(words, "");
        if (words.empty()) return;
        const std::string_view kind = words.front();
        words.erase(words.begin());
        if (kind == "v") {
            m_positions.push_back(ReadVector(words, 3));
        } else if (kind == "vt") {
            m_uvs.push_back(ReadVector(words, 2));
        } else if (kind == "vn") {
            m_normals.push_back(ReadVector(words, 3));
        } else if (kind == "f") {
            ReadFace(words);
        }
    }

    static Vector3 ReadVector(const std::vector<std::string_view>& words, size_t count) {
        // Only missing numbers are an error. Further ones, such as a fourth number after a
        // position, are ignored.
        if (words.size() < count) throw FormatError("A line of the mesh is too short.");
        Vector3 value;
        float* const parts[] = {&value.x, &value.y, &value.z};
        for (size_t i = 0; i < count; ++i) *parts[i] = ParseStrict<float>(words[i]);
        return value;
    }

    void ReadFace(const std::vector<std::string_view>& corners) {
        if (corners.size() < 3) throw FormatError("A face of the mesh has too few corners.");
        std::vector<uint32_t> indices;
        for (const std::string_view corner : corners) indices.push_back(VertexOf(corner));
        // Splits the face into a fan around its first corner: corners 0 1 2 3 become the triangles
        // 0 1 2 and 0 2 3. This suits convex faces. The order of the corners stays, as negating x
        // already turns OBJ's anticlockwise fronts into clockwise ones, like those of the built-in
        // shapes.
        for (size_t i = 2; i < indices.size(); ++i) {
            for (const uint32_t index : {indices[0], indices[i - 1], indices[i]}) m_mesh->indices.push_back(index);
        }
    }

    // Returns the index of the vertex for "position/uv/normal", of which the last two may be missing.
    uint32_t VertexOf(std::string_view corner) {
        // The number of vertices so far is the index that a new vertex gets when it is appended
        // below. The keys are views into the text, which must outlive the reader.
        const auto [known, isNew] = m_known.try_emplace(corner, static_cast<uint32_t>(m_mesh->vertices.size()));
        if (!isNew) return known->second;
        const std::vector<std::string_view> places = Split(corner, '/');
        Vertex vertex;
        const Vector3 position = At(m_positions, places[0]);
        vertex.position = {-position.x, position.y, position.z};
        if (places.size() > 1 && !places[1].empty()) {
            const Vector3 uv = At(m_uvs, places[1]);
            // OBJ measures the second coordinate from the bottom of the image, but here it counts
            // from the top, so 0.25 becomes 0.75.
            vertex.uv = vertex.uv2 = {uv.x, 1 - uv.y};
        }
        if (places.size() > 2 && !places[2].empty()) {
            // Unit length times 127 keeps each part within the range of a signed byte. The negated
            // x mirrors the normal along with the position.
            const Vector3 normal = Normalized(At(m_normals, places[2])) * 127;
            vertex.normal = {static_cast<int8_t>(-normal.x), static_cast<int8_t>(normal.y),
                             static_cast<int8_t>(normal.z)};
        }
        m_mesh->vertices.push_back(vertex);
        return known->second;
    }

    // Returns an element by its number, which counts from 1, or from the end if it is negative.
    static Vector3 At(const std::vector<Vector3>& list, std::string_view place) {
        const int number = ParseStrict<int>(place);
        const auto size = static_cast<int>(list.size());
        // With 8 elements, 1 gives index 0 and -1 gives index 7. The number 0 gives -1, which the
        // check refuses.
        const int index = number < 0 ? size + number : number - 1;
        if (index < 0 || index >= size)
            throw FormatError("A face of the mesh refers to an element that doesn't exist.");
        return list[index];
    }

    std::shared_ptr<Mesh> m_mesh = std::make_shared<Mesh>();
    std::vector<Vector3> m_positions, m_uvs, m_normals;
    std::map<std::string_view, uint32_t> m_known;
};

}  // namespace

std::shared_ptr<Mesh> ReadObj(std::string_view text) {
    return ObjReader().Read(text);
}

}  // namespace hc
