// Makes the plain package: the game's content without what only this repository's content has. Other servers supply
// content of other teams, with which the client has to work as well.
#include <functional>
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
    if (nodes.empty()) throw MissingError("No element or attribute fits " + path);
    for (const pugi::xpath_node& found : nodes) {
        found.attribute() ? found.parent().remove_attribute(found.attribute())
                          : found.parent().remove_child(found.node());
    }
    std::ostringstream text;
    document.save(text);
    return text.str();
}

// Removes the rows whose first cell fits.
std::string WithoutRows(const std::string& table, const std::function<bool(std::string_view key)>& fits) {
    std::string kept;
    for (const std::string_view row : Split(table, "\r\n")) {
        if (!row.empty() && !fits(Split(row, '\t')[0])) FormatTo(kept, "{0}\r\n", row);
    }
    return kept;
}

void RemoveListed(const PackageCopy& package, const std::string& list) {
    for (const std::string_view line : Split(list, '\n')) {
        if (line.empty() || line.starts_with('#')) continue;
        const std::string file(line.substr(0, line.find(' ')));
        const std::string part(Trim(line.substr(file.size())));
        if (part.empty()) {
            package.Remove(file);
        } else if (file.ends_with(".txt")) {
            bool isThere = false;
            const auto fits = [&](std::string_view key) { return key == part && (isThere = true); };
            package.Write(file, WithoutRows(package.Read(file), fits));
            if (!isThere) throw MissingError(Format("{0} has no row {1}.", file, part));
        } else {
            package.Write(file, WithoutNodes(package.Read(file), part));
        }
    }
}

int Run(CommandLine& line) {
    const std::string list = ReadFile(line.Text()).value();
    line.End();
    const PackageCopy package(ProgramFolder() / "../plain");
    RemoveListed(package, list);
    for (const char* const table : {"conststring_en.txt", "conststring_cn.txt"})
        package.Write(table, WithoutRows(package.Read(table),
                                         [](std::string_view key) { return FallbackText(key).has_value(); }));
    package.Pack();
    return 0;
}

}  // namespace

int main(int count, char** arguments) {
    return RunProgram(count, arguments, kUsage, Run);
}
