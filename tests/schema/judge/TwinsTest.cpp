// Tests that the generator refuses to write a converter that would lose a field.
#include <google/protobuf/compiler/parser.h>
#include <google/protobuf/descriptor.h>
#include <google/protobuf/descriptor.pb.h>
#include <google/protobuf/io/tokenizer.h>
#include <google/protobuf/io/zero_copy_stream_impl_lite.h>
#include <gtest/gtest.h>

#include <stdexcept>

#include "schema/generator/ConverterWriter.h"

namespace hc {
namespace {

namespace pb = google::protobuf;

// Builds a .proto file in memory, with one message Player that has an id and the given fields. The
// id is in both twins, so it is never reported. The pool owns the result and must outlive it.
const pb::FileDescriptor* Add(pb::DescriptorPool& pool, const std::string& package, const std::string& fields) {
    const std::string text =
        "syntax = \"proto2\"; package " + package + "; message Player { optional uint32 id = 1; " + fields + " }";
    pb::io::ArrayInputStream stream(text.data(), static_cast<int>(text.size()));
    pb::io::Tokenizer words(&stream, nullptr);
    pb::FileDescriptorProto file;
    EXPECT_TRUE(pb::compiler::Parser().Parse(&words, &file));
    // The parser doesn't set a name, but the pool needs a different one for each file. The
    // generator's errors begin with it.
    file.set_name(package + ".proto");
    return pool.BuildFile(file);
}

// Returns the generator's error, which names the fields that would be lost; empty if there are none.
std::string Lost(const std::string& ofMessage, const std::string& ofCore) {
    pb::DescriptorPool pool;
    const schema::Files files = {Add(pool, "toy", ofMessage), Add(pool, "toy.core", ofCore)};
    try {
        // Only the exception matters here, so the generated source is dropped.
        schema::WriteConverterSource(files);
    } catch (const std::runtime_error& error) {
        return error.what();
    }
    return "";
}

TEST(Twins, ReportsFieldWithoutCounterpartUnlessReserved) {
    const std::string height = "optional uint32 height = 2;", reserved = "reserved \"height\";";
    EXPECT_EQ(Lost(height, height), "");
    // The error names the file that has the field, not the one that lacks it, so the two
    // directions give different texts.
    EXPECT_NE(Lost(height, "").find("toy.proto: Player.height has no counterpart"), std::string::npos);
    EXPECT_NE(Lost("", height).find("toy.core.proto: Player.height has no counterpart"), std::string::npos);
    // Reserving the name in the other twin declares that the field is left out on purpose. This
    // works in both directions.
    EXPECT_EQ(Lost(height, reserved), "");
    EXPECT_EQ(Lost(reserved, height), "");
}

}  // namespace
}  // namespace hc
