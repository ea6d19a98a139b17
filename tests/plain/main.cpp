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

// `path` is an XPath expression and can fit elements as well as attributes. A path that fits
// nothing throws, so that an outdated entry in the list stops the run.
std::string WithoutNodes(const std::string& xml, const std::string& path) {
    pugi::xml_document document;
    document.load_string(xml.c_str());
    const pugi::xpath_node_set nodes = document.select_nodes(path.c_str());
    if (nodes.empty()) throw MissingError("no element or attribute fits " + path);
    for (const pugi::xpath_node& found : nodes) {
        // For an attribute, parent() is the element that owns it, and for an element it is the
        // node around it. So both kinds are removed through found.parent().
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
        // The test for an empty row comes first, so `fits` is asked only about rows with text.
        // Each kept row ends in a line break, the last one too.
        if (!row.empty() && !fits(Split(row, '\t')[0])) FormatTo(kept, "{0}\r\n", row);
    }
    return kept;
}

// Removes a file if `part` is empty, else only this part of it.
void Remove(const PackageCopy& package, const std::string& file, const std::string& part) {
    if (part.empty()) {
        package.Remove(file);
    } else if (file.ends_with(".txt")) {
        bool isThere = false;
        // The assignment runs only after the key has matched, so isThere stays false if no row was
        // removed.
        const auto fits = [&](std::string_view key) { return key == part && (isThere = true); };
        package.Write(file, WithoutRows(package.Read(file), fits));
        if (!isThere) throw MissingError("no row has the key " + part);
    } else {
        package.Write(file, WithoutNodes(package.Read(file), part));
    }
}

void RemoveListed(const PackageCopy& package, const std::string& listPath) {
    const std::string list = ReadFile(listPath).value();
    for (const std::string_view line : Split(list, '\n')) {
        if (line.empty() || line.starts_with('#')) continue;
        // Only the first space separates, so the part may contain spaces itself. `a.txt key` gives
        // the file `a.txt` and the part `key`. Without a space, find returns npos, substr takes
        // the whole line and the part is empty: then the whole file goes.
        const std::string file(line.substr(0, line.find(' ')));
        try {
            Remove(package, file, std::string(Trim(line.substr(file.size()))));
        } catch (const std::exception& exception) {
            throw MissingError(
                Format("{0}: {1}. If you have removed it from the game's content, remove it from {2}, too.", file,
                       exception.what(), listPath));
        }
    }
}

int Run(CommandLine& line) {
    const std::string list(line.Text());
    line.End();
    const PackageCopy package(ProgramFolder() / "../plain");
    RemoveListed(package, list);
    // Drops the rows for which the client has a fallback text, so that it has to get by without
    // them. This has to happen before Pack.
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
