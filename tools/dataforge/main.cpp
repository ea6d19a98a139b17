// Assembles the game's content from its sources into the package that all programs read.
#include <cstdio>
#include <exception>

#include "base/Errors.h"
#include "base/Files.h"
#include "base/Format.h"
#include "tools/dataforge/ClipFiles.h"
#include "tools/dataforge/ClipSheet.h"
#ifdef HAS_FIGURES
#include "tools/dataforge/figures/FigureForge.h"
#endif
#ifdef HAS_FLIGHTS
#include "tools/dataforge/flights/FlightForge.h"
#endif

namespace {

namespace fs = std::filesystem;
using namespace hc;

constexpr const char* USAGE =
    "dataforge                     makes the whole package\n"
    "dataforge tables|clips|flights|figures|moves   makes that kind of file only\n"
    "dataforge sheet FILE.png [CLIP...]   draws the clips that have an author, or those named\n"
    "dataforge list                lists all clips with their moments\n";

const fs::path SOURCE = DATA_SOURCE;

pose::ClipReader ReadClips() {
    pose::ClipReader reader;
    reader.ReadFolder(SOURCE / "clips");
    return reader;
}

void MakeTables(const fs::path& package) {
    for (const auto& entry : fs::directory_iterator(SOURCE / "tables")) {
        const auto content = ReadFile(entry.path());
        if (!content) throw MissingError(Format("{0} can't be read.", entry.path().string()));
        WriteFile(package / entry.path().filename(), *content);
    }
}

void MakeClips(const fs::path& package) {
    WriteClipFiles(ReadClips(), package);
}

#ifdef HAS_FIGURES
void MakeFigures(const fs::path& package) {
    WriteFigures(package / "art");
}

void MakeMoves(const fs::path& package) {
    WriteBoneClips(ReadClips(), package / "art");
}
#endif

struct Maker {
    std::string_view kind;
    void (*make)(const fs::path& package);
};
constexpr Maker MAKERS[] = {
    {"tables", MakeTables},
    {"clips", MakeClips},
#ifdef HAS_FLIGHTS
    {"flights", WriteFlights},
#endif
#ifdef HAS_FIGURES
    {"figures", MakeFigures},
    {"moves", MakeMoves},
#endif
};

bool MakePackage(std::string_view kind) {
    const fs::path package = ProgramFolder().parent_path() / "data";
    bool known = false;
    for (const Maker& maker : MAKERS) {
        if (!kind.empty() && kind != maker.kind) continue;
        maker.make(package);
        known = true;
    }
    return known;
}

void DrawSheet(const fs::path& file, const std::vector<std::string>& names) {
    const pose::ClipReader reader = ReadClips();
    std::vector<const pose::Clip*> clips;
    for (const std::string& name : names) {
        const pose::Clip* clip = reader.Find(name);
        if (!clip) throw MissingError(Format("There is no clip {0}.", name));
        clips.push_back(clip);
    }
    for (const pose::Clip& clip : reader.clips()) {
        if (names.empty() && clip.origin.empty()) clips.push_back(&clip);
    }
    WriteClipSheet(clips, file);
}

std::string MomentsOf(const pose::Clip& clip) {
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
    std::puts("| clip | frames | wrap | families | key frames | events | for |\n|---|---|---|---|---|---|---|");
    const pose::ClipReader reader = ReadClips();
    for (const pose::Clip& clip : reader.clips()) {
        std::string families;
        for (const std::string& family : clip.families) families += (families.empty() ? "" : ", ") + family;
        std::puts(Format("| {0} | {1} | {2} | {3} | {4} | {5} | {6} |", clip.name, clip.frames,
                         clip.loop ? "loop" : "once", families, MomentsOf(clip), EventsOf(clip), clip.about)
                      .c_str());
    }
}

int Run(const std::vector<std::string>& words) {
    const std::string command = words.empty() ? "" : words[0];
    if (command == "sheet" && words.size() > 1) {
        DrawSheet(words[1], {words.begin() + 2, words.end()});
    } else if (command == "list") {
        ListClips();
    } else if (!MakePackage(command)) {
        std::fputs(USAGE, stderr);
        return 2;
    }
    return 0;
}

}  // namespace

int main(int argc, char** argv) {
    try {
        return Run({argv + 1, argv + argc});
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
