/*
 * Maintains XML lists of files, stores an object's described members as XML or binary, and
 * collects keyed texts from XML. In both object forms each value passes through its text:
 * GetText() supplies it for writing, and SetIfKnown() hands it back by the member's name.
 * DataMembers() makes the choice of members for writers and readers alike. Writers build the
 * complete content in memory before they call ReplaceFile(). Readers set one member after the
 * other, so an error partway leaves the earlier ones changed.
 */
#include "client/resources/tools/XMLUtility.h"

#include <algorithm>

#include "base/Debug.h"
#include "base/Files.h"
#include "base/ParseNumber.h"
#include "client/resources/tools/BinaryText.h"
#include "client/resources/tools/XmlText.h"
#include "matchcore/config/XmlUtils.h"

namespace hc::XMLUtility {

namespace fs = std::filesystem;

namespace {

fs::path ListFile(const std::string& folder, const std::string& name) {
    return Format("{0}/{1}.xml", folder, name);
}

// Throws for an unreadable file, so that callers can't take it for an empty one.
std::string ContentOf(const fs::path& file) {
    std::optional<std::string> content = ReadFile(file);
    if (!content) throw MissingError(Format("{0} can't be read.", file.string()));
    return std::move(*content);
}

// Walks from the object's class up through its bases, so a class's own members come before
// inherited ones. This is also the order in which they are written.
std::vector<const MemberInfo*> DataMembers(const ClassInfo* info) {
    if (!info) throw ArgumentError("Only described classes can be kept in files.");
    std::vector<const MemberInfo*> members;
    for (; info; info = info->base()) {
        for (const MemberInfo& member : info->members()) {
            // A type without a write function has no text form, and both file forms are filled
            // from texts.
            if (member.canBeSet && member.type->write && !member.isStatic && !member.isForScripts)
                members.push_back(&member);
        }
    }
    return members;
}

// Called before the first member is set, so a file of another class leaves the object unchanged.
void ExpectClass(const Described& object, std::string_view found, const fs::path& file) {
    if (found != object.info->name())
        throw FormatError(Format("{0} holds no {1}.", file.string(), object.info->name()));
}

// --- the binary form: a header, the library's name, one class with the names and types of its members, their values

enum class Record : uint8_t { Header = 0, Class = 5, Text = 6, Null = 10, End = 11, Library = 12 };
// Stored as one byte for each member. It decides whether a type code follows in the class
// description, and how the value is read.
enum class MemberForm : uint8_t { Primitive = 0, Text = 1 };

// Ids inside the binary file. The texts continue the count, so the first text gets 3.
constexpr int32_t kObjectId = 1;
constexpr int32_t kLibraryId = 2;

// Links a type code in the file with the functions that convert between a member's text and its
// binary value.
struct Primitive {
    uint8_t code;
    const std::type_info& type;
    void (*write)(ByteWriter& out, std::string_view text);
    std::string (*read)(ByteReader& in);
};

// Stored is the type in the file where it differs from T. A bool takes one uint8_t, and on
// reading, a byte other than 0 becomes true.
template <class T, class Stored = T>
Primitive PrimitiveOf(uint8_t code) {
    return {code, typeid(T), [](ByteWriter& out, std::string_view text) { out.Value<Stored>(TypeText<T>::Read(text)); },
            [](ByteReader& in) { return TypeText<T>::Write(static_cast<T>(in.Value<Stored>())); }};
}

// Writing searches this table by type and reading by code. The codes are part of the file form:
// changing one makes existing files unreadable or misread.
const Primitive kPrimitives[] = {PrimitiveOf<bool, uint8_t>(1), PrimitiveOf<double>(6), PrimitiveOf<int32_t>(8),
                                 PrimitiveOf<int64_t>(9),       PrimitiveOf<float>(11), PrimitiveOf<uint32_t>(15),
                                 PrimitiveOf<uint64_t>(16)};

// Returns nullptr for a member that is stored as text.
const Primitive* PrimitiveOf(const MemberInfo& member) {
    // A member whose type has no entry here is written as text, so adding a type to the table also
    // changes the form of new files.
    const auto found =
        std::ranges::find_if(kPrimitives, [&](const Primitive& one) { return one.type == *member.type->id; });
    return found == std::end(kPrimitives) ? nullptr : found;
}

// An unknown code must end the reading, because the size of its value, and so the start of the
// next one, would be unknown.
const Primitive& ReadPrimitive(ByteReader& in) {
    const auto found = std::ranges::find(kPrimitives, in.Value<uint8_t>(), &Primitive::code);
    if (found == std::end(kPrimitives)) throw FormatError("The file holds a number of an unknown kind.");
    return *found;
}

void Expect(Record found, Record wanted) {
    if (found != wanted) throw FormatError("The file holds more than a plain object.");
}

// Steps over what BinSerialize() writes before the class name, and leaves the reader at that name.
// The tags are checked, but the ids and the library's name are ignored.
void SkipBeginning(ByteReader& in) {
    // The four int32_t numbers after the header's tag: 4 * 4 = 16 bytes.
    constexpr size_t kHeaderSize = 16;
    Expect(in.Value<Record>(), Record::Header);
    ReadRaw(in, kHeaderSize);
    Expect(in.Value<Record>(), Record::Library);
    in.Value<int32_t>();
    ReadCountedText(in);
    Expect(in.Value<Record>(), Record::Class);
    in.Value<int32_t>();
}

// Reads a null as an empty text, although BinSerialize() itself writes a text record even for an
// empty one. Other kinds of records are rejected. The id is skipped.
std::string ReadTextRecord(ByteReader& in) {
    const auto record = in.Value<Record>();
    if (record == Record::Null) return {};
    Expect(record, Record::Text);
    in.Value<int32_t>();
    return ReadCountedText(in);
}

// Ignores a member that the class no longer has.
void SetIfKnown(const std::vector<const MemberInfo*>& members, const Described& object, std::string_view name,
                std::string_view text) {
    // The search in `members` also leaves out names that the class has but DataMembers() excluded,
    // such as static members.
    if (std::ranges::find(members, name, &MemberInfo::name) != members.end())
        object.info->SetText(object.self, name, text);
}

}  // namespace

// Starts an empty list, even if there is one with this name. That is why AddItemToXml() looks for
// the file first.
void CreatXml(const std::string& folder, const std::string& name) {
    pugi::xml_document document;
    Declare(document, "UTF-8");
    document.append_child("Items").append_attribute("Version") = "1";
    ReplaceFile(ListFile(folder, name), XmlText(document));
}

// Reads the whole list, appends one item and writes everything back. Existing items aren't
// compared, so adding the same file twice gives two items. Throws MissingError if the list can't
// be read.
void AddNodeToXml(const std::string& folder, const std::string& name, const std::string& itemPath,
                  const std::string& itemName, const std::string& md5) {
    const fs::path file = ListFile(folder, name);
    const pugi::xml_document document = ReadXml(ContentOf(file), file.string());
    pugi::xml_node item = RequireChild(document, "Items").append_child("Item");
    item.append_attribute("Name") = itemName.c_str();
    item.append_attribute("Path") = itemPath.c_str();
    item.append_attribute("MD5") = md5.c_str();
    ReplaceFile(file, XmlText(document));
}

void AddItemToXml(const std::string& folder, const std::string& name, const std::string& itemPath,
                  const std::string& itemName, const std::string& md5) {
    if (!fs::exists(ListFile(folder, name))) CreatXml(folder, name);
    AddNodeToXml(folder, name, itemPath, itemName, md5);
}

void XmlSerialize(Described object, const fs::path& file) {
    const auto members = DataMembers(object.info);
    pugi::xml_document document;
    Declare(document, "utf-8");
    pugi::xml_node root = document.append_child(object.info->name().c_str());
    for (const MemberInfo* member : members) {
        root.append_child(std::string(member->name).c_str()).text() =
            object.info->GetText(object.self, member->name).c_str();
    }
    ReplaceFile(file, XmlText(document));
}

// Goes by the elements in the file, so their order doesn't matter, and a member without an element
// keeps the value it had in the object.
void ReadXmlInto(Described object, const fs::path& file) {
    const auto members = DataMembers(object.info);
    const pugi::xml_document document = ReadXml(ContentOf(file), file.string());
    ExpectClass(object, document.document_element().name(), file);
    for (const pugi::xml_node value : document.document_element().children()) {
        SetIfKnown(members, object, value.name(), value.text().get());
    }
}

// Writes the class description, then the values in the same order of members. For an int32_t of 7
// and the text "ab", the forms are 0 and 1, and the only type code is 8. After the library's id
// come the four bytes of 7, then tag 6, id 3, length 2 and "ab", and finally tag 11.
void BinSerialize(Described object, const fs::path& file) {
    const auto members = DataMembers(object.info);
    ByteWriter out;
    out.Value(Record::Header);
    // The first number names the root object, so it must equal the id in the class record below.
    for (const int32_t rootHeaderAndVersion : {kObjectId, -1, 1, 0}) out.Value(rootHeaderAndVersion);
    out.Value(Record::Library);
    out.Value(kLibraryId);
    WriteCountedText(out, "Halfcourt");

    out.Value(Record::Class);
    out.Value(kObjectId);
    WriteCountedText(out, object.info->name());
    out.Value(static_cast<int32_t>(members.size()));
    for (const MemberInfo* member : members) WriteCountedText(out, member->name);
    for (const MemberInfo* member : members) out.Value(PrimitiveOf(*member) ? MemberForm::Primitive : MemberForm::Text);
    for (const MemberInfo* member : members) {
        // Texts have no code here, so a reader needs all the forms before it can assign the codes.
        if (const Primitive* const primitive = PrimitiveOf(*member)) out.Value(primitive->code);
    }
    out.Value(kLibraryId);

    // Each text needs an id of its own, and 1 and 2 are taken.
    int32_t lastId = kLibraryId;
    for (const MemberInfo* member : members) {
        const std::string text = object.info->GetText(object.self, member->name);
        if (const Primitive* const primitive = PrimitiveOf(*member)) {
            primitive->write(out, text);
        } else {
            out.Value(Record::Text);
            out.Value(++lastId);
            WriteCountedText(out, text);
        }
    }
    out.Value(Record::End);
    ReplaceFile(file, out.Take());
}

// Follows the layout described in the file, not the current members of the class. So files remain
// readable after members were added, removed or reordered, and added members keep the value they
// had in the object.
void ReadBinInto(Described object, const fs::path& file) {
    struct Stored {
        std::string name;
        MemberForm form = MemberForm::Text;
        const Primitive* primitive = nullptr;
    };
    const auto members = DataMembers(object.info);
    const std::string content = ContentOf(file);
    ByteReader in(content);
    SkipBeginning(in);
    ExpectClass(object, ReadCountedText(in), file);

    std::vector<Stored> stored;
    for (auto left = in.Value<int32_t>(); left > 0; --left) stored.push_back({ReadCountedText(in)});
    for (Stored& member : stored) member.form = in.Value<MemberForm>();
    for (Stored& member : stored) {
        // The form is a raw byte from the file and may lie beyond the enumerators.
        if (member.form > MemberForm::Text) throw FormatError("The file holds more than a plain object.");
        if (member.form == MemberForm::Primitive) member.primitive = &ReadPrimitive(in);
    }
    in.Value<int32_t>();
    for (const Stored& member : stored) {
        // The value is read before SetIfKnown() looks at the name. An ignored member is therefore
        // still stepped over, and the next value starts at the right byte.
        SetIfKnown(members, object, member.name, member.primitive ? member.primitive->read(in) : ReadTextRecord(in));
    }
    Expect(in.Value<Record>(), Record::End);
}

OrderedMap<int32_t, std::string> LoadXml(std::string_view fileName, const char* keyTag, const char* valueTag,
                                         std::string_view xml) {
    const pugi::xml_document document = LoadXmlConfig(xml);
    OrderedMap<int32_t, std::string> values;
    ForEachRow(xml, document.document_element(), [&](pugi::xml_node row) {
        // If the key's element is missing, pugixml returns an empty text rather than a null
        // pointer, so it can be parsed and logged like any other.
        const char* const keyText = row.child(keyTag).text().get();
        // Tests whether the value's element exists, not whether it has content, so an empty
        // element is kept as an empty text.
        if (const auto key = ParseNumber<int32_t>(keyText); key && row.child(valueTag)) {
            values.InsertIfAbsent(*key, row.child(valueTag).text().get());
        } else {
            Debug::LogErrorFormat("LoadXml Error : {0} ID={1}", fileName, keyText);
        }
    });
    return values;
}

}  // namespace hc::XMLUtility
