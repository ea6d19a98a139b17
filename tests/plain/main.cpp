// Makes the plain package: the game's content without what only this repository's content has. Other servers supply
// content of other teams, with which the client has to work as well.
#include <pugixml.hpp>
#include <sstream>

#include "base/CommandLine.h"
#include "base/Errors.h"
#include "base/Files.h"
#include "base/Format.h"
#include "base/Text.h"
#include "client/common/LanguageConfig.h"
#include "tests/rig/PackageCopy.h"

namespace {

using namespace hc;

constexpr const char* kUsage = R"(Usage: plainpackage LIST
Makes the data package build/plain: the game's own, without what this list names.
)";

std::string WithoutNodes(const std::string& xml, const std::string& path) {
    pugi::xml_document document;
    document.load_string(xml.c_str());
    const pugi::xpath_node_set nodes = document.select_nodes(path.c_str());
    if (nodes.empty()) throw MissingError("Nothing fits " + path);
    for (const pugi::xpath_node& found : nodes) {
        found.attribute() ? found.parent().remove_attribute(found.attribute())
                          : found.parent().remove_child(found.node());
    }
    std::ostringstream text;
    document.save(text);
    return text.str();
}

std::string WithoutFallbackTexts(const std::string& table) {
    std::string kept;
    for (const std::string_view row : Split(table, "\r\n")) {
        if (!FallbackText(Split(row, '\t')[0])) FormatTo(kept, "{0}\r\n", row);
    }
    return kept;
}

void RemoveListed(const PackageCopy& package, const std::string& list) {
    for (const std::string_view line : Split(list, '\n')) {
        if (line.empty() || line.starts_with('#')) continue;
        const std::string file(line.substr(0, line.find(' ')));
        const std::string path(Trim(line.substr(file.size())));
        path.empty() ? package.Remove(file) : package.Write(file, WithoutNodes(package.Read(file), path));
    }
}

int Run(CommandLine& line) {
    const std::string list = ReadFile(line.Text()).value();
    line.End();
    const PackageCopy package(ProgramFolder() / "../plain");
    RemoveListed(package, list);
    for (const char* const table : {"conststring_en.txt", "conststring_cn.txt"})
        package.Write(table, WithoutFallbackTexts(package.Read(table)));
    package.Pack();
    return 0;
}

}  // namespace

int main(int count, char** arguments) {
    return RunProgram(count, arguments, kUsage, Run);
}
