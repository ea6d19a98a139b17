// The build joins several files of a target into one unit, and with the next new file others. So no file may define
// what another file of its target defines, not even in a nameless namespace.
#include <gtest/gtest.h>

#include <algorithm>
#include <map>

#include "base/Files.h"
#include "base/Format.h"
#include "base/Text.h"

namespace hc {
namespace {

// Reads the project's .cpp files as text and fails for each name that two files of one target
// define. TargetOf sorts the files into targets, and Clashes compares the definitions that
// DefinitionsIn finds in each file. DefinitionsIn works on what BareCode leaves, so brackets in
// quotes or comments can't mislead it. It cuts that code into statements, keeps a stack of the
// open namespaces and asks DefinedName for the name. The second test gives Clashes pairs of
// snippets that settle what counts as the same name.
struct Definition {
    std::string name;   // with its namespace, and a function's with the types of its parameters
    std::string alias;  // of what: the same one may stand in both files
};

// A search without a hit gives the size of the text instead of npos, so callers can compare the
// result with the size and stop.
size_t Next(const std::string& text, const char* marks, size_t from) {
    return std::min(text.find_first_of(marks, from), text.size());
}

std::string_view Part(std::string_view text, size_t begin, size_t end) {
    return text.substr(begin, end - begin);
}

// Without comments, directives and what stands in quotes.
std::string BareCode(const std::string& text) {
    std::string code;
    for (size_t at = 0; at < text.size();) {
        // At the end of the text, mark is the size. The null there fits no branch but the last,
        // which moves past the end.
        const size_t mark = Next(text, "#/\"'", at);
        code.append(text, at, mark - at);
        const auto skipPast = [&](std::string_view end, size_t from) {
            const size_t found = text.find(end, from);
            at = found == text.npos ? text.size() : found + end.size();
        };
        if (text[mark] == '#' || text.compare(mark, 2, "//") == 0) {
            // The line break goes too. A line that ends with a backslash runs on, hence the loop
            // below.
            skipPast("\n", mark);
            while (text[at - 2] == '\\' && at < text.size()) skipPast("\n", at);
        } else if (text.compare(mark, 2, "/*") == 0) {
            skipPast("*/", mark);
        } else if (text[mark] == '"' && code.ends_with('R')) {
            // A raw string ends only at its own delimiter: R"x(...)x" is skipped up to )x". Quotes
            // and backslashes inside it mean nothing.
            const size_t open = text.find('(', mark);
            skipPast(Format("){0}\"", text.substr(mark + 1, open - mark - 1)), open);
        } else if (text[mark] == '"' || (text[mark] == '\'' && !std::isalnum(code.back()))) {
            // Steps over a backslash together with the character after it, so '\'' ends at its
            // third quote. The apostrophe in 1'000 doesn't come here, as it follows a digit; it is
            // merely dropped.
            for (at = mark + 1; at < text.size() && text[at] != text[mark]; ++at) at += text[at] == '\\';
            ++at;
        } else {
            if (text[mark] == '/') code += '/';
            at = mark + 1;
        }
    }
    return code;
}

// To the bracket that closes the one there.
size_t EndOfBracket(const std::string& code, size_t at) {
    // Counts only brackets of the kind it starts at. If the closing one is missing, Next stops at
    // the size of the code, and that is returned.
    const char* const brackets = code[at] == '(' ? "()" : "{}";
    for (int depth = 1; depth > 0 && at < code.size();) {
        at = Next(code, brackets, at + 1);
        depth += code[at] == brackets[0] ? 1 : -1;
    }
    return at;
}

// True where the text breaks off inside a template's angles, as in "template <class T" before its
// "= int".
bool EndsInAngles(std::string_view head) {
    return std::ranges::count(head, '<') > std::ranges::count(head, '>');
}

// "const Button& button, int" becomes "const Button&,int".
std::string TypesOf(std::string_view parameters) {
    std::string types;
    // The last word is taken for the parameter's name. The default value goes first: "int times =
    // 1" becomes "int times" and then "int". A lone word stays, which also keeps TEST(Door, Opens)
    // and TEST(Door, Closes) apart.
    for (std::string_view parameter : Split(parameters, ',')) {
        parameter = Trim(parameter.substr(0, parameter.find('=')));
        types += Format("{0}{1}", types.empty() ? "" : ",", parameter.substr(0, parameter.rfind(' ')));
    }
    return types;
}

// What a statement defines that begins so, up to that mark; nothing if it only declares, or if that belongs to a class.
std::string DefinedName(std::string_view head, char mark) {
    // A bracket inside angles belongs to a type such as std::function<void()>, so the loop goes on
    // to the next.
    size_t open = head.find('(');
    while (open != head.npos && EndsInAngles(head.substr(0, open))) open = head.find('(', open + 1);
    std::string_view name = head.substr(0, open);
    // Leaves "struct Door" of "struct Door : Part", and drops the size of an array.
    for (const std::string_view more : {" final", " :", "["}) name = name.substr(0, name.find(more));
    const std::vector<std::string_view> words = Split(name, ' ');
    name = words.back();
    // A k and a capital mean a constant, whatever brackets follow. So const Name kMain("main")
    // isn't taken for a function.
    const bool isConstant = name.size() > 1 && name[0] == 'k' && std::isupper(name[1]);
    const bool isFunction = open != head.npos && !isConstant;
    constexpr std::array kDeclaring = {"struct", "class", "enum", "union", "using", "extern", "template"};
    const bool isDeclared = mark == ';' && std::ranges::count(kDeclaring, words[0]) > 0;
    // A function without a body is only a prototype. "using Id = int" does define a name: its mark
    // is '=', so it isn't held back here.
    if (isDeclared || (isFunction && mark != '{')) return "";
    // Door::Open is a member of Door, and hash<Door> a specialisation of something that stands
    // elsewhere.
    if (name.find("::") != name.npos || name.starts_with(',') || name.ends_with('>')) return "";
    if (!isFunction) return std::string(name);
    // The return type is left out: void Open(Client& client) and int Open(Client& it) both give
    // Open(Client&).
    return Format("{0}({1})", name, TypesOf(head.substr(open + 1, head.rfind(')') - open - 1)));
}

std::vector<Definition> DefinitionsIn(const std::string& text) {
    const std::string code = BareCode(text);
    std::vector<Definition> found;
    // The prefix of each open namespace. The first, empty one stays even if there is a '}' too
    // many.
    std::vector<std::string> scopes = {""};
    size_t begin = 0;
    for (size_t at = 0; (at = Next(code, "({;=}", at)) < code.size(); ++at) {
        const std::string_view head = Trim(Part(code, begin, at));
        const char mark = code[at];
        if (mark == '(') {
            // Jumps over the parameters without moving begin, so the head at the next mark still
            // holds them.
            at = EndOfBracket(code, at);
            continue;
        }
        // The '=' of a default template argument or of operator== doesn't end a head.
        if (mark == '=' && (EndsInAngles(head) || head.find("operator") != head.npos)) continue;
        if (mark == '}') {
            if (scopes.size() > 1) scopes.pop_back();
        } else if (mark == '{' && head.starts_with("namespace")) {
            const std::string_view name = Trim(head.substr(9));
            // A nameless namespace adds nothing to the prefix, so what it holds clashes with the
            // same name in the namespace around it.
            scopes.push_back(scopes.back() + (name.empty() ? "" : Format("{0}::", name)));
        } else {
            const size_t end = at;
            // Bodies are skipped whole. So members and local variables aren't found, and a '}'
            // that the loop meets is taken for the end of a namespace.
            if (mark == '{') at = EndOfBracket(code, at);
            // Goes to the end of the value. A comma outside angles ends it as well, so that in
            // "kQuote = 1, kNext = 2" the second name gets a head of its own.
            while (mark == '=' && code[at] != ';' && (code[at] != ',' || EndsInAngles(Part(code, end, at)))) {
                if (code[at] == '(' || code[at] == '{') at = EndOfBracket(code, at);
                at = Next(code, "({;,", at + 1);
            }
            const std::string name = DefinedName(head, mark);
            const bool isAlias = head.starts_with("using") || head.starts_with("namespace");
            if (!name.empty()) found.push_back({scopes.back() + name, std::string(isAlias ? Part(code, end, at) : "")});
        }
        begin = at + 1;
    }
    return found;
}

// The files of one target, by their names.
using Target = std::map<std::string, std::string>;

std::vector<std::string> Clashes(const Target& target) {
    std::vector<std::string> clashes;
    std::map<std::string, std::pair<std::string, std::string>> known;
    for (const auto& [file, text] : target) {
        for (const auto& [name, alias] : DefinitionsIn(text)) {
            // The first file to define a name keeps the entry, and later files are compared with
            // that one. A name that comes twice in the same file is no clash.
            const auto& [other, otherAlias] = known.try_emplace(name, file, alias).first->second;
            // Compares the text from the '=' on, such as "= int" with "= long".
            const bool isSameAlias = !alias.empty() && alias == otherAlias;
            if (other != file && !isSameAlias)
                clashes.push_back(Format("{0} and {1} both define {2}", other, file, name));
        }
    }
    return clashes;
}

// A folder's CMakeLists.txt makes one target of all that lies below, but in these each folder is one. The descriptions of
// classes are a unit of their own.
std::string TargetOf(const std::filesystem::path& file) {
    // Climbs to the nearest folder with a CMakeLists.txt. There must be one, because the root
    // folder is its own parent.
    std::filesystem::path folder = file.parent_path();
    while (!exists(folder / "CMakeLists.txt")) folder = folder.parent_path();
    if (folder.filename() == "stage" || folder.filename() == "matchcore") folder = file.parent_path();
    return (folder / (file.filename().string().starts_with("Describe") ? "Describe" : "")).string();
}

TEST(PrivateNamesTest, StandInOneFileOfATarget) {
    const std::filesystem::path project = PROJECT_FOLDER;
    std::map<std::string, Target> targets;
    for (const char* top : {"base", "matchcore", "headless", "stage", "client", "standin", "tools", "tests", "bench"}) {
        for (const auto& entry : std::filesystem::recursive_directory_iterator(project / top)) {
            const std::filesystem::path& path = entry.path();
            if (path.extension() != ".cpp") continue;
            targets[TargetOf(path)][path.lexically_relative(project).string()] = *ReadFile(path);
        }
    }
    // Without this, a search that finds hardly any files would pass.
    EXPECT_GT(targets.size(), 50u);
    for (const auto& [folder, target] : targets) {
        for (const std::string& clash : Clashes(target)) ADD_FAILURE() << clash;
    }
}

TEST(PrivateNamesTest, AClashIsFound) {
    const struct {
        const char* one;
        const char* other;
        bool isClash;
    } cases[] = {
        {"void Open(Client& client) {}", "int Open(Client& it) { return 1; }", true},
        {"void Open(Client& client) {}", "void Open(Client& client, int times = 1) {}", false},
        {"void Open(Client& client) {}", "void Open(Client& client);", false},
        {"void Open() {}", "}\nnamespace other {\nvoid Open() {}", false},
        {"void Open() {}", "namespace {\nvoid Open() {}\n}", true},
        {"void Open() {}", "void Door::Open() {}", false},
        {"const char* kWords = \"}{\";\nint count;", "const char kQuote = '\"', kNext = '\\'';\nint count = 1'000;",
         true},
        {"const Name kMain(\"main\");", "constexpr std::array<int, 2> kMain = {1, 2};", true},
        {"struct Door : Part {\n    int width;\n};", "struct Door;\nint width;", false},
        {"struct Door : Part {};", "enum class Door { open };", true},
        {"const bool areListed = [] { return true; }();", "R\"(})\"; bool areListed;", true},
        {"using Id = int;", "using Id = int;", false},
        {"using Id = int;", "using Id = long;", true},
        {"TEST(Door, Opens) {}", "TEST(Door, Closes) {}", false},
        {"template <class T = int>\nbool operator==(T a, T b) { return a.x == b.x; }\nint Next() {}", "int Next() {}",
         true},
    };
    for (const auto& c : cases) {
        // Both snippets stand in hc, so one that begins with '}' leaves hc first. The directive
        // and the apostrophe in the comment must not disturb what follows them.
        const Target target = {{"One.cpp", Format("#include <map>\nnamespace hc {\n{0}\n}\n", c.one)},
                               {"Other.cpp", Format("// It's the other.\nnamespace hc {\n{0}\n}\n", c.other)}};
        EXPECT_EQ(Clashes(target).size(), c.isClash ? 1u : 0u) << c.one << "\n" << c.other;
    }
}

}  // namespace
}  // namespace hc
