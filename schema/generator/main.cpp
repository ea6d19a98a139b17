// The protoc plug-in that turns the wire schema into C++. Without a parameter it writes the records of every file.
// "list=NAME" adds a function NAME that returns the descriptions of all these records. "converter" writes only the
// converter between messages and the match engine's records.
#include <google/protobuf/compiler/code_generator.h>
#include <google/protobuf/compiler/plugin.h>
#include <google/protobuf/io/coded_stream.h>
#include <google/protobuf/io/zero_copy_stream.h>

#include <memory>
#include <stdexcept>

#include "schema/generator/ConverterWriter.h"
#include "schema/generator/Names.h"
#include "schema/generator/RecordWriter.h"

namespace hc::schema {
namespace {

using google::protobuf::FileDescriptor;
using google::protobuf::compiler::GeneratorContext;

void Save(GeneratorContext& context, const std::string& path, const std::string& text) {
    const std::unique_ptr<google::protobuf::io::ZeroCopyOutputStream> stream(context.Open(path));
    // The coded stream is a temporary. It is destroyed at the end of this statement and hands its
    // buffered bytes to `stream` while that still exists.
    google::protobuf::io::CodedOutputStream(stream.get()).WriteString(text);
}

void WriteAll(const Files& files, const std::string& parameter, GeneratorContext& context) {
    if (parameter == "converter") {
        Save(context, "schema/Converter.h", WriteConverterHeader(files));
        Save(context, "schema/Converter.cpp", WriteConverterSource(files));
        return;
    }
    for (const FileDescriptor* file : files) {
        // The header comes first because it checks the types of all fields. WriteSource relies on
        // that.
        Save(context, HeaderPath(*file), WriteHeader(*file));
        Save(context, SourcePath(*file), WriteSource(*file));
    }
    if (parameter.starts_with("list=")) {
        const std::string list = parameter.substr(5);
        // The list goes into the folder of the first file, so there must be one. "a/b/x.proto"
        // gives "a/b/". Without a slash, npos + 1 wraps around to 0, and the folder is empty.
        const std::string& path = files.front()->name();
        const std::string folder = path.substr(0, path.rfind('/') + 1);
        Save(context, folder + list + ".h", WriteListHeader(list));
        Save(context, folder + list + ".cpp", WriteListSource(list, files));
    }
}

class SchemaGenerator : public google::protobuf::compiler::CodeGenerator {
public:
    // Takes the same path as a larger request, so a list would contain only this file's records.
    bool Generate(const FileDescriptor* file, const std::string& parameter, GeneratorContext* context,
                  std::string* error) const override {
        return GenerateAll({file}, parameter, context, error);
    }

    // Overridden because the list and the converter need all files at once. The base class would
    // call Generate for each file, and each call would open the same output again.
    bool GenerateAll(const Files& files, const std::string& parameter, GeneratorContext* context,
                     std::string* error) const override {
        try {
            WriteAll(files, parameter, *context);
        } catch (const std::runtime_error& e) {
            *error = e.what();
        }
        // The text alone decides about success, so `error` must be empty at the start.
        return error->empty();
    }
};

}  // namespace
}  // namespace hc::schema

int main(int argc, char** argv) {
    const hc::schema::SchemaGenerator generator;
    // Reads protoc's request from standard input and writes the answer to standard output, so
    // nothing else may print there.
    return google::protobuf::compiler::PluginMain(argc, argv, &generator);
}
