// Assembles the game's content from its sources into the package that all programs read.
#include <cstdio>

#include "base/CommandLine.h"
#include "base/Errors.h"
#include "base/Files.h"
#include "base/Format.h"
#include "tools/dataforge/ClipFiles.h"
#include "tools/dataforge/ClipSheet.h"
#include "tools/dataforge/SourceFiles.h"
#include "tools/dataforge/atlases/AtlasPacker.h"
#include "tools/dataforge/bundles/BundleForge.h"
#include "tools/dataforge/bundles/UpdateForge.h"
#include "tools/dataforge/figures/FigureForge.h"
#include "tools/dataforge/flights/FlightForge.h"
#include "tools/dataforge/movie/MovieForge.h"
#include "tools/dataforge/people/PeopleForge.h"
#include "tools/dataforge/props/PropForge.h"
#include "tools/dataforge/sounds/SoundForge.h"

namespace {

namespace fs = std::filesystem;
using namespace hc;

// The kinds repeat those in MAKERS and the commands those in Run(). Nothing compares them, so a
// new one must be added in both places.
constexpr const char* USAGE = R"(Usage: dataforge [KIND]
       dataforge COMMAND ARGUMENT...
Builds the game's data package: all files, or only those of one kind. Flights, figures and sounds are computed. All
others are made from the files in data/.

Kinds: tables, scripts, clips, flights, figures, people, props, moves, atlases, movie, sounds, packages, bundles

Commands:
  update OLD NEW VERSION FOLDER   writes an update to this folder, which turns the data package OLD into NEW
  encrypt FOLDER                  writes encrypted packages, for a game that starts without a version check; their key
                                  is in HALFCOURT_PACKAGE_KEY
  sheet FILE.png [CLIP...]        draws these animation clips, or all that aren't derived from others
  list                            lists all animation clips with their key frames and events
)";

// MakeScripts() finds the schema folder through parent_path(), so this path must not end in a
// slash: the parent of "a/data/" is "a/data", not "a".
const fs::path SOURCE = DATA_SOURCE;

// Reads the whole folder again at each call. Clips that are found in a reader belong to it, so
// callers that keep pointers to them must keep the reader too.
pose::ClipReader ReadClips() {
    pose::ClipReader reader;
    reader.ReadFolder(SOURCE / "clips");
    return reader;
}

// Without overwrite_existing, the second build would fail at the first file that is already there.
void Copy(const fs::path& from, const fs::path& to) {
    fs::create_directories(to.parent_path());
    fs::copy_file(from, to, fs::copy_options::overwrite_existing);
}

// Replaces the content of `to` with all files in `from` that have this extension.
void Mirror(const fs::path& from, std::string_view extension, const fs::path& to) {
    // Clearing the target first removes files whose sources have been deleted or renamed.
    fs::remove_all(to);
    // With an error code, a source folder that can't be opened counts as empty instead of
    // throwing. The target is gone by then, so it stays absent.
    std::error_code missing;
    for (const fs::path& file : fs::recursive_directory_iterator(from, missing)) {
        // The relative path keeps subfolders: "scripts/ui/a.lua" becomes "lua/ui/a.lua". The
        // extension is compared with its dot.
        if (file.extension() == extension && !IsHidden(file)) Copy(file, to / file.lexically_relative(from));
    }
}

// Tables go straight into the package's root, which other kinds share, so it can't be cleared as
// Mirror() does, and a table deleted from the sources stays in the package. The source folder must
// hold only files, apart from hidden entries, because copy_file() throws for a folder.
void MakeTables(const fs::path& package) {
    for (const fs::path& file : fs::directory_iterator(SOURCE / "tables")) {
        if (!IsHidden(file)) Copy(file, package / file.filename());
    }
}

// Copies the scripts, and the files of the wire schema, which scripts can read as text.
void MakeScripts(const fs::path& package) {
    Mirror(SOURCE / "scripts", ".lua", package / "lua");
    Mirror(SOURCE.parent_path() / "schema", ".proto", package / "proto");
}

void MakeClips(const fs::path& package) {
    WriteClipFiles(ReadClips(), package);
}

void MakeFigures(const fs::path& package) {
    WriteFigures(package / "art");
}

void MakePeople(const fs::path& package) {
    // This folder lies beside the package, so what is in it isn't part of the package.
    // MakeAtlases() passes on the same photos folder, and MakeMovie() reads pictures from the
    // Atlas folder next to it.
    const fs::path between = package.parent_path() / "sprites";
    WritePeople({SOURCE / "people", package / "art", between / "photos", between / "people"}, ReadClips());
}

void MakeProps(const fs::path& package) {
    WriteProps(SOURCE / "props", package / "art");
}

void MakeAtlases(const fs::path& package) {
    WriteAtlases(SOURCE / "art/Atlas", package.parent_path() / "sprites/Atlas",
                 package.parent_path() / "sprites/photos", package / "art/Atlas");
}

void MakeMoves(const fs::path& package) {
    WriteBoneClips(ReadClips(), SOURCE / "tables", package / "art");
}

void MakeMovie(const fs::path& package) {
    // A picture that can't be read reaches Decode() as empty text, so the lambda itself doesn't
    // report it.
    const auto picture = [](const fs::path& file) { return Picture::Decode(ReadFile(file).value_or("")); };
    const fs::path sprites = package.parent_path() / "sprites/Atlas";
    Copy(SOURCE / "movies/gameMovie.txt", package / "streaming/movies/gameMovie.txt");
    WriteFile(package / "streaming/movies/harbour.ogv",
              MakeStartMovie(picture(package / "art/Texture/bg/harbour.png"), picture(sprites / "ui/ball.png"),
                             picture(sprites / "logo/halfcourt.png")));
}

void MakeSounds(const fs::path& package) {
    WriteSounds(package / "Audio");
}

void MakePackages(const fs::path& package) {
    Copy(SOURCE / "url/serverconfig.txt", package / "url/serverconfig.txt");
    // The server configuration is copied before this call, so that the package folder already
    // contains it.
    Bundles packages = MakeStartPackages(package);
    // The version is added as one more entry, to be written beside the packages. Here value()
    // throws if the file can't be read, so no packages are written without a version.
    packages["version.txt"] = ReadFile(SOURCE / "version.txt").value();
    WriteBundles(packages, package / "streaming");
}

void MakeBundles(const fs::path& package) {
    WriteBundles(MakeAssetBundles(package), package / "streaming");
}

// Every maker gets the package's root and picks its own subfolder. WriteFlights() fits this
// signature and is entered directly, so its files land in the root.
struct Maker {
    std::string_view kind;
    void (*make)(const fs::path& package);
};
// A full build runs these from top to bottom, so a kind must come after those whose results it
// reads. The movie takes pictures from the package and the sprites folder, and packages and
// bundles are made from the package folder, so they come last.
constexpr Maker MAKERS[] = {
    {"tables", MakeTables},   {"scripts", MakeScripts}, {"clips", MakeClips},   {"flights", WriteFlights},
    {"figures", MakeFigures}, {"people", MakePeople},   {"props", MakeProps},   {"moves", MakeMoves},
    {"atlases", MakeAtlases}, {"movie", MakeMovie},     {"sounds", MakeSounds}, {"packages", MakePackages},
    {"bundles", MakeBundles},
};

// If the program's folder is "build/bin", the package is "build/data", and the sprites folder
// beside it is "build/sprites".
fs::path OwnPackage() {
    return ProgramFolder().parent_path() / "data";
}

// An empty kind selects all makers. An unknown one runs none and returns false, which Run() turns
// into an error. Building a single kind doesn't build what it depends on, but uses what earlier
// runs have left.
bool MakePackage(std::string_view kind) {
    bool known = false;
    for (const Maker& maker : MAKERS) {
        if (!kind.empty() && kind != maker.kind) continue;
        maker.make(OwnPackage());
        known = true;
    }
    return known;
}

void DrawSheet(const fs::path& file, const std::vector<std::string>& names) {
    // The list below points into this reader, which must therefore live until the sheet is
    // written.
    const pose::ClipReader reader = ReadClips();
    std::vector<const pose::Clip*> clips;
    // Named clips are drawn in the order given, and a name given twice is drawn twice. An unknown
    // name throws before anything is drawn.
    for (const std::string& name : names) {
        const pose::Clip* clip = reader.Find(name);
        if (!clip) throw MissingError(Format("There is no clip {0}.", name));
        clips.push_back(clip);
    }
    for (const pose::Clip& clip : reader.clips()) {
        // This adds clips only if no names were given. A clip with an origin is derived from
        // another one and is left out.
        if (names.empty() && clip.origin.empty()) clips.push_back(&clip);
    }
    WriteClipSheet(clips, file);
}

// A mark "grab" at frame 8 with the numbers a and b becomes "grab 8 (a) (b)". Marks are separated
// by commas.
std::string MarksOf(const pose::Clip& clip) {
    std::string text;
    for (const pose::Mark& mark : clip.marks) {
        text += Format("{0}{1} {2}", text.empty() ? "" : ", ", mark.name, mark.frame);
        for (const double number : mark.numbers) text += Format(" ({0})", number);
    }
    return text;
}

std::string EventsOf(const pose::Clip& clip) {
    std::string text;
    for (const pose::ClipEvent& event : clip.AllEvents()) {
        text += Format("{0}{1} {2}", text.empty() ? "" : ", ", event.name, event.frame);
    }
    return text;
}

void ListClips() {
    // The list is a Markdown table, so this header, its separator row and the format of the rows
    // below must keep the same seven columns.
    std::puts("| clip | frames | wrap | families | key frames | events | for |\n|---|---|---|---|---|---|---|");
    const pose::ClipReader reader = ReadClips();
    for (const pose::Clip& clip : reader.clips()) {
        std::string families;
        for (const std::string& family : clip.families) families += (families.empty() ? "" : ", ") + family;
        std::puts(Format("| {0} | {1} | {2} | {3} | {4} | {5} | {6} |", clip.name, clip.frames,
                         clip.loop ? "loop" : "once", families, MarksOf(clip), EventsOf(clip), clip.about)
                      .c_str());
    }
}

void RunUpdate(CommandLine& line) {
    // Each argument is taken in a statement of its own, because C++ doesn't fix the order in which
    // the arguments of a single call are evaluated, and OLD and NEW could be swapped.
    const fs::path before = line.Text();
    const fs::path after = line.Text();
    // The limits are those of a positive int32_t, so the cast doesn't change the value.
    const auto version = static_cast<int32_t>(line.Number(1, INT32_MAX));
    const fs::path updates = line.Text();
    line.End();
    std::fputs(MakeUpdate(before, after, version, updates).c_str(), stdout);
}

int Run(CommandLine& line) {
    if (line.Take("sheet")) {
        const fs::path file = line.Text();
        std::vector<std::string> clips;
        while (line.HasMore()) clips.emplace_back(line.Text());
        DrawSheet(file, clips);
    } else if (line.Take("list")) {
        line.End();
        ListClips();
    } else if (line.Take("update")) {
        RunUpdate(line);
    } else if (line.Take("encrypt")) {
        const fs::path folder = line.Text();
        line.End();
        // This encrypts what is already in the program's own package and builds nothing first, so
        // the package must have been made before.
        WriteBundles(MakeEncryptedPackages(OwnPackage()), folder);
    } else {
        // Any word that isn't a command is taken as a kind. No word at all gives an empty kind,
        // which builds everything.
        const std::string_view kind = line.HasMore() ? line.Text() : "";
        line.End();
        if (!MakePackage(kind)) throw ArgumentError(Format("There is no command or kind of file '{0}'.", kind));
    }
    return 0;
}

}  // namespace

int main(int count, char** arguments) {
    return RunProgram(count, arguments, USAGE, Run);
}
