// Fills any record with values that differ from the defaults, driven by its description. The same seed gives the same
// values.
#pragma once

#include <random>
#include <string>
#include <vector>

#include "schema/codec/RecordInfo.h"

namespace hc {

// Fill walks the described fields and sends each to one of three helpers, by the way its member is
// stored. All values come from one random generator, so an added, removed or reordered draw
// changes the values of the fields after it.
class RecordFiller {
public:
    explicit RecordFiller(uint32_t seed) : m_random(seed) {}

    void Fill(const RecordInfo& info, void* record) {
        for (const FieldInfo& field : info.fields) {
            // Single records, lists of records and lists of enumerators are reached through
            // `elements`. A single record gets one element, a list gets two.
            if (field.elements) {
                FillElement(field, record);
                if (field.presence == FieldPresence::Repeated) FillElement(field, record);
            } else if (field.presence == FieldPresence::Repeated) {
                FillList(field, record);
            } else {
                FillSingle(field, record);
            }
        }
    }

private:
    // The shift by 0 to 31 bits gives small and large numbers, and the last bit keeps the result
    // from being 0. For example, 0x80000000 shifted by 28 is 8, and the result is 9.
    uint32_t Number() { return m_random() >> (m_random() % 32) | 1; }

    // One text in three has 200 characters, so its length no longer fits in a single byte of a
    // protobuf varint, which ends at 127.
    std::string Text() { return std::string(m_random() % 3 ? 5 : 200, static_cast<char>('a' + m_random() % 26)); }

    // Returns the value of a random enumerator, but not the field's default if there is any other.
    int32_t Member(const FieldInfo& field) {
        std::vector<int32_t> members;
        // An empty name means that no enumerator has this value. Enumerators outside 0 to 512 are
        // never chosen.
        for (int32_t value = 0; value <= 512; ++value) {
            if (value != field.default_value && !field.enumeration->name(value).empty()) members.push_back(value);
        }
        return members.empty() ? field.default_value : members[m_random() % members.size()];
    }

    // Appends one element and fills it in place. Fill calls this for nested records and is called
    // back from here, so a record type that contained itself would recurse without end.
    void FillElement(const FieldInfo& field, void* record) {
        void* element = field.elements->add(&field.In<char>(record));
        if (field.record) {
            Fill(*field.record, element);
        } else {
            Store(Member(field), element);
        }
    }

    void FillList(const FieldInfo& field, void* record) {
        for (int i = 0; i < 2; ++i) {
            switch (field.kind) {
                case FieldKind::UInt32:
                    field.In<std::vector<uint32_t>>(record).push_back(Number());
                    break;
                case FieldKind::Int32:
                    field.In<std::vector<int32_t>>(record).push_back(Signed());
                    break;
                case FieldKind::UInt64:
                    field.In<std::vector<uint64_t>>(record).push_back(Long());
                    break;
                // Every other kind is treated as a list of strings. A repeated field of a new kind
                // needs its own case, or the cast to a list of strings is wrong.
                default:
                    field.In<std::vector<std::string>>(record).push_back(Text());
            }
        }
    }

    void FillSingle(const FieldInfo& field, void* record) {
        switch (field.kind) {
            case FieldKind::UInt32:
                field.In<uint32_t>(record) = Number();
                return;
            case FieldKind::Int32:
                // A field of kind Int32 may still have an enumeration, and then it gets one of the
                // enumerators instead of any number.
                Store(field.enumeration ? Member(field) : Signed(), &field.In<char>(record));
                return;
            case FieldKind::UInt64:
                field.In<uint64_t>(record) = Long();
                return;
            case FieldKind::Float:
                // Dividing by 8 only changes the exponent, so the fraction is exact. The division
                // by 7 below mostly gives endless binary fractions, which use all digits of a
                // double.
                field.In<float>(record) = static_cast<float>(Signed()) / 8;
                return;
            case FieldKind::Double:
                field.In<double>(record) = static_cast<double>(Signed()) / 7;
                return;
            case FieldKind::Bool:
                field.In<bool>(record) = true;
                return;
            case FieldKind::Enum:
                Store(Member(field), &field.In<char>(record));
                return;
            case FieldKind::String:
                // A required string is held in an optional, unlike other single strings, so the
                // member has another type.
                if (field.presence == FieldPresence::Required) {
                    field.In<std::optional<std::string>>(record) = Text();
                } else {
                    field.In<std::string>(record) = Text();
                }
                return;
            // Fill has already passed single records to FillElement.
            case FieldKind::Record:
                return;
        }
    }

    // Never returns 0. The negative branch halves the number first, so it can't overflow: 1
    // becomes -0 - 1 = -1, and 0xFFFFFFFF becomes -2147483647 - 1, the lowest int32_t.
    int32_t Signed() {
        return m_random() % 2 ? static_cast<int32_t>(Number()) : -static_cast<int32_t>(Number() >> 1) - 1;
    }
    // Both halves are odd, so the result is at least 4294967297 and always needs more than 32
    // bits.
    uint64_t Long() { return static_cast<uint64_t>(Number()) << 32 | Number(); }
    // Copies the bytes, because the enumeration's C++ type isn't known here. The member must be
    // four bytes wide.
    static void Store(int32_t value, void* member) { std::memcpy(member, &value, sizeof(value)); }

    std::mt19937 m_random;
};

}  // namespace hc
