/*
 * Translates between a vector of cells and the bytes of one fixed object graph. The writer builds
 * the file from small byte strings. The reader builds the same strings again and requires the file
 * to match them, so that it parses only the counts, keys and values. A change to one of the shared
 * helpers therefore changes what is written and what is accepted at once, and files written
 * earlier may no longer load. Each mismatch ends in a FormatError.
 */
#include "client/account/PrefFile.h"

#include <algorithm>
#include <bit>
#include <map>
#include <utility>

#include "base/Errors.h"
#include "base/LittleEndian.h"

namespace hc {

namespace {

enum class Record : uint8_t {
    Header = 0,
    ClassWithId = 1,
    SystemClass = 4,
    Class = 5,
    Text = 6,
    Array = 7,
    Primitive = 8,
    Reference = 9,
    Null = 10,
    End = 11,
    Library = 12,
    FewNulls = 13,
    ManyNulls = 14,
};
enum class MemberKind : uint8_t { Primitive = 0, Text = 1, Object = 2, Class = 4 };
enum class Primitive : uint8_t { Int32 = 8, Single = 11 };

// Objects refer to each other by these ids, so each must be unique in a file. The cells take
// consecutive ids from kFirstCellId, and the strings follow them. That is why kFirstCellId must
// stay the highest of the four.
constexpr int32_t kListId = 1, kLibraryId = 2, kArrayId = 3, kFirstCellId = 4;
constexpr std::string_view kLibrary = "Halfcourt";
constexpr std::string_view kCellClass = "PlayerPrefData+PrefCell";
constexpr std::string_view kArrayClass = "PlayerPrefData+PrefCell[]";
constexpr std::string_view kListClass = "System.Collections.Generic.List`1[[PlayerPrefData+PrefCell, Halfcourt]]";

void Put(std::string& out, int32_t number) {
    AppendLittleEndian(out, static_cast<uint32_t>(number));
}

// Takes the enums above as well as uint8_t, because each has one byte. A plain int goes to the
// overload with four bytes, so the type of an argument decides how many bytes it fills.
template <class Byte>
requires(sizeof(Byte) == 1) void Put(std::string& out, Byte byte) {
    out += static_cast<char>(byte);
}

// Writes the string's length, seven bits in each byte, and then the string.
void Put(std::string& out, std::string_view text) {
    size_t length = text.size();
    // The high bit says that another byte follows, and the lowest seven bits come first. A length
    // of 300 becomes the bytes 0xAC and 0x02: 300 % 128 = 44, plus the high bit, and then 300 /
    // 128 = 2.
    for (; length >= 0x80; length >>= 7) out += static_cast<char>(length | 0x80);
    out += static_cast<char>(length);
    out += text;
}

template <class... Fields>
std::string Bytes(const Fields&... fields) {
    std::string out;
    (Put(out, fields), ...);
    return out;
}

// Opening(), ArrayBeforeLength() and ArrayAfterLength() return the parts that are the same in every file. The writer
// appends them, and the reader checks them.
std::string Opening() {
    return Bytes(Record::Header, kListId, -1, 1, 0) + Bytes(Record::Library, kLibraryId, kLibrary) +
           Bytes(Record::SystemClass, kListId, kListClass, 3, "_items", "_size", "_version") +
           Bytes(MemberKind::Class, MemberKind::Primitive, MemberKind::Primitive) +
           Bytes(kArrayClass, kLibraryId, Primitive::Int32, Primitive::Int32) + Bytes(Record::Reference, kArrayId);
}

std::string ArrayBeforeLength() {
    constexpr uint8_t kPlain = 0;
    constexpr int32_t kRank = 1;
    return Bytes(Record::Array, kArrayId, kPlain, kRank);
}

std::string ArrayAfterLength() {
    return Bytes(MemberKind::Class, kCellClass, kLibraryId);
}

// Returns the beginning of a cell. Only the first cell contains the description of the class. The others contain the
// first cell's id instead.
std::string CellOpening(int32_t id) {
    if (id != kFirstCellId) return Bytes(Record::ClassWithId, id, kFirstCellId);
    // `value` is declared as an object, since its type differs from cell to cell. Each value
    // therefore carries its own record type.
    return Bytes(Record::Class, id, kCellClass, 2, "key", "value", MemberKind::Text, MemberKind::Object, kLibraryId);
}

// A run of nulls has one exact form for each count, which the reader relies on when it compares.
// One null is a single byte, 2 to 255 take two bytes, and more take five.
std::string Nulls(int32_t count) {
    if (count == 0) return {};
    if (count == 1) return Bytes(Record::Null);
    return count < 256 ? Bytes(Record::FewNulls, static_cast<uint8_t>(count)) : Bytes(Record::ManyNulls, count);
}

// Only a string uses up an id, so `nextId` stays the same for numbers and null.
std::string ValueBytes(const PrefCell::Value& value, int32_t& nextId) {
    if (const auto* whole = std::get_if<int32_t>(&value)) return Bytes(Record::Primitive, Primitive::Int32, *whole);
    if (const auto* real = std::get_if<float>(&value))
        return Bytes(Record::Primitive, Primitive::Single, std::bit_cast<int32_t>(*real));
    if (const auto* text = std::get_if<std::string>(&value)) return Bytes(Record::Text, nextId++, *text);
    return Bytes(Record::Null);
}

// Consumes the file from front to back. It holds a view, so the bytes must outlive it, but the
// values that it returns are copies.
class Reader {
public:
    explicit Reader(std::string_view bytes) : m_rest(bytes) {}

    static void Require(bool isSo) {
        if (!isSo) throw FormatError("This is not a list of preferences.");
    }
    void Expect(std::string_view bytes) { Require(Take(bytes.size()) == bytes); }
    int32_t Int32() { return static_cast<int32_t>(ReadLittleEndian<uint32_t>(Take(4))); }

    // Reads a value. Instead of a string, the file may contain the id of an earlier, equal string.
    PrefCell::Value Value() {
        switch (static_cast<Record>(Byte())) {
            case Record::Primitive:
                return Number();
            case Record::Text: {
                const int32_t id = Int32();
                // Remembers the string under its id for later references. Keys pass through here
                // too, so a value may refer to an earlier key.
                return m_texts[id] = Text();
            }
            case Record::Reference: {
                const auto known = m_texts.find(Int32());
                Require(known != m_texts.end());
                return known->second;
            }
            case Record::Null:
                return {};
            default:
                // This throws, so the return after it is never reached.
                Require(false);
                return {};
        }
    }

private:
    std::string_view Take(size_t count) {
        // Checking the count here protects each read from running past the end of the file.
        Require(count <= m_rest.size());
        return std::exchange(m_rest, m_rest.substr(count)).substr(0, count);
    }
    uint8_t Byte() { return static_cast<uint8_t>(Take(1)[0]); }

    PrefCell::Value Number() {
        const auto kind = static_cast<Primitive>(Byte());
        if (kind == Primitive::Single) return std::bit_cast<float>(Int32());
        Require(kind == Primitive::Int32);
        return Int32();
    }

    std::string Text() {
        size_t length = 0;
        for (int shift = 0;; shift += 7) {
            // Allows at most five length bytes, with shifts of 0, 7, 14, 21 and 28. Otherwise a
            // long row of bytes with the high bit set would shift too far.
            Require(shift < 32);
            const uint8_t byte = Byte();
            length |= size_t{byte & 0x7Fu} << shift;
            if (byte < 0x80) return std::string(Take(length));
        }
    }

    std::string_view m_rest;
    std::map<int32_t, std::string> m_texts;
};

}  // namespace

std::string EncodePrefFile(const std::vector<PrefCell>& cells) {
    const auto size = static_cast<int32_t>(cells.size());
    // The format expects the list's capacity, which starts at 4 and doubles whenever the list is full. It also expects
    // the list's version, which counts additions: the second `size` below.
    const auto capacity = static_cast<int32_t>(cells.empty() ? 0 : std::bit_ceil(std::max<size_t>(cells.size(), 4)));
    std::string out = Opening() + Bytes(size, size) + ArrayBeforeLength() + Bytes(capacity) + ArrayAfterLength();
    for (int32_t i = 0; i < size; ++i) out += Bytes(Record::Reference, kFirstCellId + i);
    out += Nulls(capacity - size);

    int32_t cellId = kFirstCellId;
    // With two cells, the cells have ids 4 and 5, and the strings start at 6. If the first value
    // is a string, it gets 7 and the second key gets 8. If it is a number, the second key gets 7.
    int32_t textId = kFirstCellId + size;
    for (const PrefCell& cell : cells) {
        out += CellOpening(cellId++);
        // The key must take its id before ValueBytes() does, so that the ids rise in the order of
        // the file.
        out += Bytes(Record::Text, textId++, cell.key);
        out += ValueBytes(cell.value, textId);
    }
    return out + Bytes(Record::End);
}

std::vector<PrefCell> DecodePrefFile(std::string_view bytes) {
    Reader in(bytes);
    in.Expect(Opening());
    const int32_t size = in.Int32();
    in.Int32();  // skips the version
    in.Expect(ArrayBeforeLength());
    const int32_t capacity = in.Int32();
    // Must come before the subtraction below, which then can't be negative or overflow.
    Reader::Require(0 <= size && size <= capacity);
    in.Expect(ArrayAfterLength());
    for (int32_t i = 0; i < size; ++i) in.Expect(Bytes(Record::Reference, kFirstCellId + i));
    // Five cells with a capacity of 8 need a run of three nulls here. A huge capacity costs
    // nothing, since Nulls() returns at most five bytes.
    in.Expect(Nulls(capacity - size));

    std::vector<PrefCell> cells;
    for (int32_t i = 0; i < size; ++i) {
        in.Expect(CellOpening(kFirstCellId + i));
        const PrefCell::Value key = in.Value();
        // Value() also accepts numbers and null, which can't be keys.
        Reader::Require(std::holds_alternative<std::string>(key));
        cells.push_back({std::get<std::string>(key), in.Value()});
    }
    in.Expect(Bytes(Record::End));
    return cells;
}

}  // namespace hc
