// Checks the includes of all modules but `tools`, `tests` and `bench` against the layers of the design: a module may
// include only lower ones. The only exception is `client/views` and `client/hud`, which include each other.
#include <gtest/gtest.h>

#include <algorithm>

#include "base/Files.h"
#include "base/Format.h"
#include "base/Text.h"
#include "tools/dataforge/SourceFiles.h"

namespace hc {
namespace {

using Names = std::vector<std::string_view>;

struct Module {
    std::string_view folder;
    Names uses;  // modules that this one may include, together with all that they may include
};

// A file belongs to the first entry whose folder contains it.
const std::vector<Module> kModules = {
    {"base/", {}},
    {"schema/", {"base/"}},
    {"matchcore/fixmath/", {"base/"}},
    {"matchcore/terms/", {"matchcore/fixmath/", "schema/"}},
    {"matchcore/config/", {"matchcore/terms/"}},
    {"matchcore/flights/", {"matchcore/config/"}},
    {"matchcore/", {"matchcore/flights/"}},
    {"headless/", {"matchcore/"}},
    {"stage/", {"base/"}},

    {"client/common/", {"matchcore/", "stage/"}},
    {"client/net/", {"client/common/"}},
    {"client/resources/", {"client/net/"}},
    {"client/script/", {"client/resources/"}},
    {"client/ui/", {"client/script/"}},
    {"client/halltables/", {"client/script/"}},
    {"client/account/", {"client/ui/", "client/halltables/"}},
    {"client/platform/", {"client/account/"}},
    {"client/session/", {"client/platform/"}},
    {"client/views/", {"client/session/", "client/hud/"}},
    {"client/hud/", {"client/views/"}},
    {"client/practice/", {"client/views/"}},
    {"client/hallui/", {"client/practice/"}},
    {"client/debug/", {"client/practice/"}},
    {"client/app/", {"client/hallui/", "client/debug/"}},

    // The stand-in servers need only the client's protocol and tables.
    {"standin/", {"client/halltables/", "client/account/", "headless/"}},
};

// The first match wins, so the order of kModules matters: "matchcore/config/AIConfig.cpp" must
// meet "matchcore/config/" before the shorter "matchcore/", which takes whatever the folders above
// it leave, such as "matchcore/players/Player.h". The result points into kModules, so two files
// are in the same module exactly when their pointers are equal. It's null for a path like
// "tests/base/LogRecorder.h".
const Module* ModuleOf(std::string_view file) {
    const auto module = std::ranges::find_if(kModules, [&](const Module& m) { return file.starts_with(m.folder); });
    return module == kModules.end() ? nullptr : &*module;
}

// Collects all modules that can be reached from this one. The list begins with the module itself,
// so includes within a module are allowed. From "client/ui/" it goes on to "client/script/",
// "client/resources/" and so on down to "base/", but never meets "client/halltables/". A null
// `other` is never found, as long as each folder named in a `uses` has an entry of its own in
// kModules. Without one, a null pointer would join the list and be dereferenced.
bool MayUse(const Module& module, const Module* other) {
    std::vector<const Module*> reached = {&module};
    // The list grows during the loop, so it's walked by index: push_back may move the elements and
    // would invalidate iterators.
    for (size_t i = 0; i < reached.size(); ++i) {
        for (const std::string_view used : reached[i]->uses) {
            // Without this check the loop would never end, because "client/views/" and
            // "client/hud/" name each other.
            if (std::ranges::count(reached, ModuleOf(used)) == 0) reached.push_back(ModuleOf(used));
        }
    }
    return std::ranges::count(reached, other) > 0;
}

std::vector<std::string> WrongIncludes(std::string_view file, std::string_view text) {
    const Module* const module = ModuleOf(file);
    if (!module) return {Format("{0} belongs to no module", file)};
    std::vector<std::string> wrong;
    for (const std::string_view line : Split(text, '\n')) {
        if (!line.starts_with("#include ")) continue;
        // "#include " has 9 characters, so the opening quote or bracket is at index 9 and the name
        // begins at 10. For "#include <lua.hpp>" the closing bracket is at 17, which gives a name
        // of 7 characters.
        const std::string_view name = line.substr(10, line.find_first_of("\">", 10) - 10);
        // A quoted name without a folder isn't checked against the layers.
        const bool isOurs = line[9] == '"' && name.find('/') != name.npos;
        // A name of ours whose folder is in no module counts as wrong too, since MayUse returns
        // false for null. Of the other headers only lua.hpp is restricted: client/script alone may
        // include it.
        const bool isWrong =
            isOurs ? !MayUse(*module, ModuleOf(name)) : name == "lua.hpp" && module->folder != "client/script/";
        if (isWrong) wrong.push_back(Format("{0} includes {1}", file, name));
    }
    return wrong;
}

TEST(IncludesTest, ModulesIncludeOnlyLowerModules) {
    const std::filesystem::path project = PROJECT_FOLDER;
    size_t files = 0;
    for (const char* top : {"base", "schema", "matchcore", "headless", "stage", "client", "standin"}) {
        for (const auto& entry : std::filesystem::recursive_directory_iterator(project / top)) {
            const std::filesystem::path& path = entry.path();
            if ((path.extension() != ".h" && path.extension() != ".cpp") || IsHidden(path)) continue;
            ++files;
            // The folders in kModules are relative to the project, so the path must be as well.
            // The temporary path and text may be gone before the loop's body runs, so
            // WrongIncludes has to return strings of its own rather than views into them.
            for (const std::string& wrong : WrongIncludes(path.lexically_relative(project).string(), *ReadFile(path))) {
                ADD_FAILURE() << wrong;
            }
        }
    }
    // If the walk found hardly any files, the test would pass without having checked anything.
    EXPECT_GT(files, 500u);
}

// These files needn't exist, because WrongIncludes gets the path and the text as arguments. The
// cases keep the test above honest: it would also pass if wrong includes were never detected.
TEST(IncludesTest, IncludeOfHigherModuleIsDetected) {
    const struct {
        const char* file;
        const char* included;
        bool isWrong;
    } cases[] = {
        {"client/net/Links.h", "\"client/session/Client.h\"", true},
        {"client/session/Client.h", "\"client/net/Links.h\"", false},
        {"client/ui/Popups.cpp", "\"client/halltables/GoodsConfig.h\"", true},  // both are on the same layer
        {"client/views/MatchView.cpp", "\"client/app/GameSystem.h\"", true},
        {"client/app/Game.cpp", "\"standin/StandIns.h\"", true},
        {"client/app/Game.cpp", "\"headless/DataFolder.h\"", true},
        {"client/ui/Popups.cpp", "<lua.hpp>", true},
        {"stage/render/Camera.h", "\"matchcore/fixmath/Number.h\"", true},
        {"matchcore/config/AIConfig.cpp", "\"matchcore/players/Player.h\"", true},
        {"base/Text.cpp", "\"tests/base/LogRecorder.h\"", true},
    };
    for (const auto& c : cases) {
        // The include stands on the second line of the text, so it's found only if the text is
        // split into lines.
        EXPECT_EQ(WrongIncludes(c.file, Format("#pragma once\n#include {0}\n", c.included)).size(), c.isWrong ? 1u : 0u)
            << c.file << " with " << c.included;
    }
}

}  // namespace
}  // namespace hc
