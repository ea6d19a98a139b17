// The build compiles several files of a target as one unit, and a new file changes which ones. So no two files of a
// target may define the same name, not even in an anonymous namespace. And a file that no target includes is never
// compiled: its tests would never run.
#include <gtest/gtest.h>

#include <map>
#include <set>

#include "base/Files.h"
#include "base/Format.h"
#include "base/Text.h"
#include "tools/dataforge/SourceFiles.h"

namespace hc {
namespace {

const std::filesystem::path kProject = PROJECT_FOLDER;

std::vector<std::filesystem::path> Sources() {
    std::vector<std::filesystem::path> sources;
    for (const char* top : {"base", "matchcore", "headless", "stage", "client", "standin", "tools", "tests", "bench"}) {
        for (const auto& entry : std::filesystem::recursive_directory_iterator(kProject / top)) {
            if (entry.path().extension() == ".cpp" && !IsHidden(entry)) sources.push_back(entry.path());
        }
    }
    return sources;
}

std::string TypesOf(std::string_view parameters) {
    std::string types;
    for (std::string_view parameter : Split(parameters, ',')) {
        parameter = Trim(parameter.substr(0, parameter.find('=')));
        FormatTo(types, "{0}{1}", types.empty() ? "" : ",", parameter.substr(0, parameter.rfind(' ')));
    }
    return types;
}

// Returns the names that a line defines outside functions and classes. Such a line begins in the first column, because
// all sources are formatted alike. A function's name includes the types of its parameters. Pure declarations don't
// count.
std::vector<std::string> DefinedIn(std::string_view line) {
    const size_t end = line.find_first_of("({=[;");
    if (end == line.npos || !std::isalpha(line[0]) || line[end] == ';') return {};
    if (line.starts_with("namespace") || line.starts_with("template") || line.starts_with("extern")) return {};
    std::string_view name = line.substr(0, end);
    for (const std::string_view more : {" final", " : "}) name = name.substr(0, name.find(more));
    name = Split(Trim(name), ' ').back();
    if (name == "struct" || name.starts_with("operator") || name.find("::") != name.npos) return {};
    if (line[end] == '(' && !name.starts_with('k')) {
        if (line.ends_with(';')) return {};
        return {Format("{0}({1})", name, TypesOf(line.substr(end + 1, line.rfind(')') - end - 1)))};
    }
    std::vector<std::string> names = {std::string(name)};
    for (const std::string_view next : Split(line, ", ")) {
        if (next.starts_with('k') && next.find(" = ") != next.npos) names.emplace_back(next.substr(0, next.find(' ')));
    }
    return names;
}

// Removes raw string literals, because the shaders and scripts in them may define any names.
std::string WithoutRawStrings(std::string text) {
    for (size_t begin = 0; (begin = text.find("R\"(", begin)) != text.npos;) {
        text.erase(begin, text.find(")\"", begin) - begin);
    }
    return text;
}

// Returns the target to which a file belongs. A CMakeLists.txt makes one target of all files below it, but in `stage`
// and `matchcore` each folder is a target. The files Describe*.cpp of a target are compiled together, but apart from
// its other files. So they count as a target of their own.
std::string TargetOf(const std::filesystem::path& file) {
    std::filesystem::path folder = file.parent_path();
    while (!exists(folder / "CMakeLists.txt")) folder = folder.parent_path();
    if (folder.filename() == "stage" || folder.filename() == "matchcore") folder = file.parent_path();
    if (folder.filename() == "client") folder /= "views";  // client/hud is part of the library of client/views
    return (folder / (file.filename().string().starts_with("Describe") ? "Describe" : "")).string();
}

// Returns all files that this build compiles, and those that they include: a unity build compiles files that include
// the sources.
std::set<std::string> CompiledFiles() {
    std::set<std::string> files;
    const std::string commands = ReadFile(BUILD_FOLDER "/compile_commands.json").value_or("");
    for (const std::string_view command : Split(commands, '\n')) {
        if (!Trim(command).starts_with("\"file\": ")) continue;
        const std::string file(Split(command, '"')[3]), text = ReadFile(file).value_or("");
        files.insert(file);
        for (const std::string_view line : Split(text, '\n')) {
            if (!line.starts_with("#include \"")) continue;
            files.insert((kProject / Split(line, '"')[1]).lexically_normal().string());
        }
    }
    return files;
}

TEST(PrivateNamesTest, AreDefinedInOnlyOneFilePerTarget) {
    std::map<std::pair<std::string, std::string>, std::pair<std::string, std::string>> known;  // by target and name
    for (const std::filesystem::path& path : Sources()) {
        const std::string file = path.lexically_relative(kProject).string();
        const std::string target = TargetOf(path), text = WithoutRawStrings(*ReadFile(path));
        for (const std::string_view line : Split(text, '\n')) {
            for (const std::string& name : DefinedIn(line)) {
                const auto& [other, otherLine] = known.try_emplace({target, name}, file, line).first->second;
                const bool isSameAlias = line.starts_with("using") && line == otherLine;
                EXPECT_TRUE(other == file || isSameAlias) << other << " and " << file << " both define " << name;
            }
        }
    }
    EXPECT_GT(known.size(), 5000u);
}

TEST(PrivateNamesTest, EverySourceIsCompiled) {
    const std::set<std::string> compiled = CompiledFiles();
    const bool hasBenchmarks = exists(std::filesystem::path(BUILD_FOLDER) / "bench");
    for (const std::filesystem::path& path : Sources()) {
        const std::string file = path.lexically_relative(kProject).string();
        // Sanitized builds have no benchmarks, and only they compile LeakCheck.cpp.
        if (file == "tests/LeakCheck.cpp" || (file.starts_with("bench/") && !hasBenchmarks)) continue;
        EXPECT_TRUE(compiled.contains(path.string()))
            << file << " isn't compiled. Its folder needs a CMakeLists.txt, or must be named in one above it.";
    }
}

TEST(PrivateNamesTest, DefinitionsAreRecognised) {
    const std::pair<const char*, std::vector<std::string>> cases[] = {
        {"void Open(const Client& client, int times = 1) {", {"Open(const Client&,int)"}},
        {"void Open(const Client& client);", {}},
        {"void Door::Open() {", {}},
        {"constexpr std::array<int, 2> kOne = {1, 2}, kTwo = {3, 4};", {"kOne", "kTwo"}},
        {"const Name kMain(\"main\");", {"kMain"}},
        {"class Door final : public Part {", {"Door"}},
        {"class Door;", {}},
        {"const struct {", {}},
        {"    int width = 1;", {}},
    };
    for (const auto& [line, names] : cases) EXPECT_EQ(DefinedIn(line), names) << line;
    EXPECT_EQ(WithoutRawStrings("const char* kShader = R\"(\nvoid main() {\n)\";\n"), "const char* kShader = )\";\n");
}

}  // namespace
}  // namespace hc
