// Compares our codec with libprotobuf. For every record, libprotobuf must read the values that our codec has written,
// and then write the same bytes. Both use the same .proto files, so they agree even if a number there is wrong. A digest
// protects these numbers.
#include <google/protobuf/compiler/importer.h>
#include <google/protobuf/descriptor.h>
#include <google/protobuf/dynamic_message.h>
#include <gtest/gtest.h>

#include <filesystem>
#include <set>
#include <string>

#include "base/Format.h"
#include "base/digest/Md5.h"
#include "schema/codec/Codec.h"
#include "schema/codec/RecordInfo.h"
#include "schema/config/ConfigRecords.h"
#include "schema/msg/MsgRecords.h"
#include "tests/schema/RecordFiller.h"
#include "tools/dataforge/SourceFiles.h"

namespace hc {
namespace {

namespace pb = google::protobuf;

// Turns each error that the importer finds in a .proto file into a test failure. The importer
// counts lines from 0, hence the + 1.
class Errors : public pb::compiler::MultiFileErrorCollector {
public:
    void AddError(const std::string& file, int line, int, const std::string& text) override {
        ADD_FAILURE() << file << ":" << line + 1 << ": " << text;
    }
};

// Compares our record with libprotobuf's reading of its bytes, value by value.
class Comparison {
public:
    // Needs a record that RecordFiller has filled, because each single nested record must be
    // present. Calls itself for nested records, so one call covers the whole tree.
    void Compare(const RecordInfo& info, const void* record, const pb::Message& message) {
        const pb::Reflection& values = *message.GetReflection();
        // An unknown field would mean that our codec has sent a number or a wire type that the
        // .proto file doesn't have.
        EXPECT_TRUE(values.GetUnknownFields(message).empty()) << info.name;
        // Together with the search by number below, equal counts show that neither side has a
        // field that the other lacks.
        EXPECT_EQ(message.GetDescriptor()->field_count(), static_cast<int>(info.fields.size())) << info.name;
        for (const FieldInfo& field : info.fields) {
            const pb::FieldDescriptor* theirs =
                message.GetDescriptor()->FindFieldByNumber(static_cast<int>(field.number));
            // The pointer is used from here on, so a missing field must end this call. ASSERT
            // leaves only the current function; the callers go on with their next field.
            ASSERT_TRUE(theirs) << info.name << "." << field.name;
            EXPECT_EQ(theirs->name(), field.name);
            if (field.presence == FieldPresence::Repeated) {
                CompareList(field, record, values, message, theirs);
            } else if (field.kind == FieldKind::Record) {
                // The filler adds exactly one element for a single record. The count is checked
                // before `held` is read.
                size_t count = 0;
                const void* held = field.elements->first(&field.In<char>(record), count);
                ASSERT_EQ(count, 1u);
                Compare(*field.record, held, values.GetMessage(message, theirs));
            } else {
                // HasField tells whether the field was in the bytes. Our codec leaves out a field
                // that has its default, so the two answers must be opposite.
                EXPECT_EQ(values.HasField(message, theirs), !field.IsDefault(record)) << info.name << "." << field.name;
                CompareSingle(field, record, values, message, theirs);
            }
        }
    }

private:
    void CompareSingle(const FieldInfo& field, const void* record, const pb::Reflection& values,
                       const pb::Message& message, const pb::FieldDescriptor* theirs) {
        switch (field.kind) {
            case FieldKind::UInt32:
                EXPECT_EQ(field.In<uint32_t>(record), values.GetUInt32(message, theirs));
                return;
            case FieldKind::UInt64:
                EXPECT_EQ(field.In<uint64_t>(record), values.GetUInt64(message, theirs));
                return;
            case FieldKind::Float:
                EXPECT_EQ(field.In<float>(record), values.GetFloat(message, theirs));
                return;
            case FieldKind::Double:
                EXPECT_EQ(field.In<double>(record), values.GetDouble(message, theirs));
                return;
            case FieldKind::Bool:
                EXPECT_EQ(field.In<bool>(record), values.GetBool(message, theirs));
                return;
            case FieldKind::Int32:
            case FieldKind::Enum: {
                // The .proto file decides which getter is right, not our kind: libprotobuf aborts
                // the program if GetInt32 is called for an enumeration field, or GetEnumValue for
                // a plain number.
                const int32_t number =
                    theirs->enum_type() ? values.GetEnumValue(message, theirs) : values.GetInt32(message, theirs);
                // Reads the member as a bare number, which works for an enumeration of any C++
                // type as well as for an int32_t.
                EXPECT_EQ(EnumNumber(&field.In<char>(record)), number);
                return;
            }
            case FieldKind::String: {
                const std::string text = values.GetString(message, theirs);
                if (field.presence == FieldPresence::Required) {
                    // An empty optional doesn't equal any text, so this also fails if the required
                    // string is missing.
                    EXPECT_EQ(field.In<std::optional<std::string>>(record), text);
                } else {
                    EXPECT_EQ(field.In<std::string>(record), text);
                }
                return;
            }
            // Compare handles single records itself, since it has to descend into them.
            case FieldKind::Record:
                return;
        }
    }

    // Compares the lengths first and then the elements in order. Lists of records and enumerators
    // are walked through `elements`, all others as vectors of a known type.
    void CompareList(const FieldInfo& field, const void* record, const pb::Reflection& values,
                     const pb::Message& message, const pb::FieldDescriptor* theirs) {
        if (field.elements) {
            size_t count = 0;
            // The elements lie next to each other in memory. Their type isn't known here, so the
            // pointer counts in bytes and moves on by the size of one element.
            const auto* element = static_cast<const char*>(field.elements->first(&field.In<char>(record), count));
            ASSERT_EQ(static_cast<int>(count), values.FieldSize(message, theirs));
            for (int i = 0; i < static_cast<int>(count); ++i) {
                if (field.record) {
                    Compare(*field.record, element, values.GetRepeatedMessage(message, theirs, i));
                    element += field.record->size;
                } else {
                    EXPECT_EQ(EnumNumber(element), values.GetRepeatedEnumValue(message, theirs, i));
                    // Enumerators are stored in four bytes, as RecordFiller::Store also assumes.
                    element += sizeof(int32_t);
                }
            }
            return;
        }
        // Takes our list and the libprotobuf getter for its element type, so one loop serves all
        // four types. A failed ASSERT leaves only this lambda.
        const auto compare = [&]<class T>(const std::vector<T>& ours, auto get) {
            ASSERT_EQ(static_cast<int>(ours.size()), values.FieldSize(message, theirs));
            for (size_t i = 0; i < ours.size(); ++i) {
                EXPECT_EQ(ours[i], (values.*get)(message, theirs, static_cast<int>(i)));
            }
        };
        switch (field.kind) {
            case FieldKind::UInt32:
                compare(field.In<std::vector<uint32_t>>(record), &pb::Reflection::GetRepeatedUInt32);
                return;
            case FieldKind::Int32:
                compare(field.In<std::vector<int32_t>>(record), &pb::Reflection::GetRepeatedInt32);
                return;
            case FieldKind::UInt64:
                compare(field.In<std::vector<uint64_t>>(record), &pb::Reflection::GetRepeatedUInt64);
                return;
            // Strings are the only kind left, as in RecordFiller::FillList. Both must get a new
            // case if lists of another kind are added.
            default:
                compare(field.In<std::vector<std::string>>(record), &pb::Reflection::GetRepeatedString);
        }
    }
};

// Adds a line for each value of an enumeration.
void Describe(const pb::EnumDescriptor& type, std::set<std::string>& lines) {
    for (int i = 0; i < type.value_count(); ++i) {
        // The digest is computed from this text, so a change to the format, even to a space,
        // changes the digest though the protocol is the same.
        lines.insert(Format("{0}.{1} = {2}", type.full_name(), type.value(i)->name(), type.value(i)->number()));
    }
}

// Adds a line for each field of a message, with all that decides how the field is sent.
void Describe(const pb::Descriptor& message, std::set<std::string>& lines) {
    for (int i = 0; i < message.field_count(); ++i) {
        const pb::FieldDescriptor& field = *message.field(i);
        const char* const label = field.is_repeated() ? "repeated" : field.is_required() ? "required" : "optional";
        // The type is written as libprotobuf's number for it. For example, `optional uint32 id =
        // 1` in a message p.Player gives "p.Player.id = 1: optional 13".
        std::string line = Format("{0} = {1}: {2} {3}", field.full_name(), field.number(), label, int{field.type()});
        // The type number only says that the field is a message or an enumeration, so the name
        // tells which one. Without it, exchanging one message type for another would go unnoticed.
        if (field.message_type()) line += Format(" {0}", field.message_type()->full_name());
        if (field.enum_type()) line += Format(" {0}", field.enum_type()->full_name());
        if (field.enum_type() && !field.is_repeated() && !field.is_required()) {
            // This value is never sent. Unless the field names one, it is the enumeration's first.
            line += Format(", by default {0}", field.default_value_enum()->number());
        }
        lines.insert(line);
    }
    // Nested types aren't listed among the file's own types, so they are reached only from the
    // message that contains them.
    for (int i = 0; i < message.nested_type_count(); ++i) Describe(*message.nested_type(i), lines);
    for (int i = 0; i < message.enum_type_count(); ++i) Describe(*message.enum_type(i), lines);
}

// Loads the .proto files from the source tree for each test, so that libprotobuf works from the
// descriptions themselves and needs no generated classes.
class Judge : public testing::Test {
protected:
    Judge() : importer(&tree, &errors) {
        const std::filesystem::path root = HC_SCHEMA_ROOT;
        // With the root mapped to the empty path, files are named relative to it, such as
        // "schema/msg/…". Imports between the files and the check for "schema/config/" below
        // depend on such names.
        tree.MapPath("", root.string());
        for (const char* folder : {"schema/msg", "schema/ids", "schema/config"}) {
            for (const auto& entry : std::filesystem::directory_iterator(root / folder)) {
                if (entry.path().extension() != ".proto" || IsHidden(entry)) continue;
                files.push_back(importer.Import(entry.path().lexically_relative(root).string()));
            }
        }
    }

    // Fills each record, encodes it with our codec and lets libprotobuf parse it, compare it and
    // write it again. An ASSERT that fails here ends the loop, so the records after it aren't
    // checked.
    void CheckAll(std::span<const RecordInfo* const> records, const std::string& package) {
        for (const RecordInfo* info : records) {
            // Our descriptions hold names without a package. A type that isn't in the given
            // package is looked up in the package Config.
            const pb::Descriptor* type = importer.pool()->FindMessageTypeByName(package + std::string(info->name));
            if (!type) type = importer.pool()->FindMessageTypeByName("Config." + std::string(info->name));
            ASSERT_TRUE(type) << info->name;
            const AnyRecord record = info->Create();
            // Values that differ from the defaults matter here, because a field with its default
            // isn't sent and would prove nothing.
            RecordFiller(11).Fill(*info, record.get());
            std::string body;
            EncodeRecord(*info, record.get(), body);

            const std::unique_ptr<pb::Message> message(factory.GetPrototype(type)->New());
            // Parsing also fails if a required field is missing from the bytes, so this covers our
            // handling of required fields.
            ASSERT_TRUE(message->ParseFromString(body)) << info->name;
            Comparison().Compare(*info, record.get(), *message);
            // Equal values could still be written differently. Equal bytes show that the order of
            // the fields and the encoding of each number agree too.
            EXPECT_EQ(message->SerializeAsString(), body) << info->name;
        }
    }

    // The order of these members matters. The importer gets pointers to `errors` and `tree`, so
    // both must be created before it. The factory comes after the importer, so it is destroyed
    // first, while the descriptors that it uses still exist.
    Errors errors;
    pb::compiler::DiskSourceTree tree;
    pb::compiler::Importer importer;
    pb::DynamicMessageFactory factory;
    std::vector<const pb::FileDescriptor*> files;
};

TEST_F(Judge, CodecAgreesWithLibprotobufOnEveryRecord) {
    CheckAll(MsgRecords(), "zarn.proto.msg.");
    CheckAll(ConfigRecords(), "zarn.proto.config.");
}

// Describes all messages and enumerations that can be sent as lines of text, and compares the
// digest of these lines with the stored one.
TEST_F(Judge, GameServersStillKnowTheProtocol) {
    constexpr const char* kDigest = "dff50d27354d493c1d44bcb5653022c7";
    // The set sorts the lines, so neither the order in which the folders list their files nor the
    // order of declarations affects the digest. Moving a type to another file of the same package
    // doesn't either.
    std::set<std::string> lines;
    for (const pb::FileDescriptor* file : files) {
        if (file->name().starts_with("schema/config/")) continue;  // never sent
        for (int i = 0; i < file->message_type_count(); ++i) Describe(*file->message_type(i), lines);
        for (int i = 0; i < file->enum_type_count(); ++i) Describe(*file->enum_type(i), lines);
    }
    std::string text;
    for (const std::string& line : lines) text += line + "\n";
    const std::string digest = Md5Text(text);
    EXPECT_TRUE(digest == kDigest)
        << "The game's servers and scripts know the old names, numbers and types in schema/msg and schema/ids. If you "
           "have changed one of them, deleted one that they use, used a deleted number again, or moved an "
           "enumeration's first value, undo that. Otherwise, set kDigest to \""
        << digest << "\".";
}

}  // namespace
}  // namespace hc
