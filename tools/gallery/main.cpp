// Shows the features of the 3D engine, `stage`, page by page, in a window or as an image file.
#include <cstdlib>
#include <iostream>
#include <string>

#include "GalleryPage.h"
#include "base/CommandLine.h"
#include "base/Debug.h"
#include "base/Errors.h"
#include "base/Files.h"
#include "base/ParseNumber.h"
#include "base/Text.h"
#include "client/common/TagDef.h"
#include "client/hallui/DescribeHallUI.h"
#include "client/hud/DescribeHud.h"
#include "client/resources/PackagedResources.h"
#include "client/views/DescribeViews.h"
#include "headless/DataFolder.h"
#include "matchcore/config/BodyInfoListConfig.h"
#include "stage/effects/DescribeEffects.h"
#include "stage/figures/DescribeFigures.h"
#include "stage/objects/Describe.h"
#include "stage/objects/Templates.h"
#include "stage/objects/World.h"
#include "stage/play/DescribePlay.h"
#include "stage/render/Assets.h"
#include "stage/render/DescribeRendering.h"
#include "stage/render/GlBackend.h"
#include "stage/render/Window.h"
#include "stage/sound/DescribeSound.h"
#include "stage/sound/SoundOutput.h"
#include "stage/text/Font.h"
#include "stage/touch/TouchInput.h"
#include "stage/widgets/DescribeWidgets.h"

namespace hc {
namespace {

constexpr const char* kUsage = R"(Usage: gallery
       gallery --pages
       gallery --picture PAGE FILE.png [WIDTHxHEIGHT [SECONDS]]
Shows the features of the 3D engine, page by page. The left and right arrow keys turn the pages, Escape quits.

  --pages      lists the pages
  --picture    saves a picture of a page (1920x1080), as it looks after some seconds (1); needs no display
)";

// Drops ordinary messages, and prints warnings and errors. Only errors set `hasErrors`, from which
// main() derives the exit code.
class ErrorsToTerminal : public ILogger {
public:
    bool enabled() const override { return true; }
    void Log(std::string_view message) override {}
    void LogWarning(std::string_view message) override { std::cerr << message << '\n'; }
    void LogError(std::string_view message) override {
        std::cerr << message << '\n';
        hasErrors = true;
    }

    bool hasErrors = false;
};

// Replaces the game's LuaComponent, which the courts' templates contain. The gallery runs no scripts.
struct Script : Component {
    // Described in Prepare() under the game's component name, so that templates can set it
    // although nothing here runs it.
    std::string scriptFile;
};

// Describes the components and opens the folders that templates and assets come from. Both callers
// create their window first, and call this before ShowPage(), which needs the page's template and
// its components.
void Prepare() {
    DescribeComponent<Script>("LuaComponent").HC_MEMBERS(Script, scriptFile);
    TagDef::Define();
    DescribeRendering();
    DescribeWidgets();
    DescribePlay();
    DescribeFigures();
    DescribeEffects();
    DescribeSound();
    DescribeViews();
    DescribeHud();
    DescribeSlotMachine();
    PackagedResources::Instance().Open(ProgramFolder() / "../data");
    Fonts::Instance().AddFolder(ProgramFolder() / "../fonts");
    Templates::Instance().AddFolder(GALLERY_SOURCE "/pages");
    Assets::Instance().AddFolder(GALLERY_SOURCE "/art");
    Assets::Instance().AddFolder(GALLERY_ART);
    Assets::Instance().AddFolder(ProgramFolder() / "../data/Audio");
}

int ListPages() {
    // Pads names to a column of 12 characters: a name of 5 gets 7 spaces. A name can't be longer
    // than 12, because the subtraction is unsigned.
    for (const GalleryPage& page : GalleryPages())
        std::cout << page.name << std::string(12 - page.name.size(), ' ') << page.about << '\n';
    return EXIT_SUCCESS;
}

const GalleryPage& FindPage(std::string_view name) {
    for (const GalleryPage& page : GalleryPages()) {
        if (page.name == name) return page;
    }
    // MakePicture() looks for the page before it opens a window, so a misspelt name ends the
    // program early.
    throw MissingError("There is no such page. --pages lists them all.");
}

// Reads its arguments strictly in the order of the usage text, since each call of Text() takes the
// next one. Size and seconds are optional, but seconds can only follow a size.
int MakePicture(CommandLine& line) {
    const GalleryPage& page = FindPage(line.Text());
    const std::string_view file = line.Text();
    const std::vector<std::string_view> size = Split(line.HasMore() ? line.Text() : "1920x1080", 'x');
    if (size.size() != 2) throw ArgumentError("The size must be a width and a height, such as 1920x1080.");
    const double seconds = line.HasMore() ? ParseStrict<double>(line.Text()) : 1;
    line.End();

    Window window("Gallery", ParseStrict<int>(size[0]), ParseStrict<int>(size[1]), Window::Kind::Hidden);
    Prepare();
    ShowPage(page);
    World& world = World::Instance();
    // Runs all frames, but draws only the last one, which is saved.
    constexpr double kDelta = 1.0 / 60;
    // Without a backend the world still advances its clips and components, but spends no time on
    // drawing.
    world.drawBackend = nullptr;
    // The fixed step makes the picture independent of the computer's speed. One second takes about
    // 60 of these frames, and the drawn frame comes on top. With 0 seconds only the drawn frame
    // runs.
    for (double time = 0; time < seconds; time += kDelta) world.Frame(kDelta);
    world.drawBackend = &window.backend();
    world.Frame(kDelta);
    WriteFile(file, window.backend().Read().ToPng());
    // Destroys the world while the window, and with it the drawing backend, still exists.
    // ShowPages() keeps the same order.
    World::Destroy();
    return EXIT_SUCCESS;
}

int ShowPages() {
    Window window("Gallery", 1600, 900);
    Prepare();
    // The result is ignored, so the gallery also runs without a sound card. MakePicture() doesn't
    // ask for one.
    SoundOutput::Instance().UseSoundCard();
    const std::vector<GalleryPage>& pages = GalleryPages();
    const TouchInput& input = TouchInput::Instance();
    size_t shown = 0;
    ShowPage(pages[shown]);
    while (window.BeginFrame() && !input.WentDown(Key::Escape)) {
        // Going left adds size - 1 instead of subtracting 1, because size_t has no negative
        // values. With 10 pages, left from page 0 gives (0 + 9) % 10 = 9, the last page. If both
        // keys go down in one frame, right wins.
        const size_t step = input.WentDown(Key::Right) ? 1 : input.WentDown(Key::Left) ? pages.size() - 1 : 0;
        if (step) ShowPage(pages[shown = (shown + step) % pages.size()]);
        // Uses the real time between frames, unlike the fixed step of MakePicture().
        World::Instance().Frame(window.SecondsSinceLastFrame());
        window.Present();
    }
    World::Destroy();
    return EXIT_SUCCESS;
}

// Loads the tables before it chooses what to do, as AddPlayer() looks up each role's shape in
// them. `tables` stays alive until the chosen function has returned.
int Run(CommandLine& line) {
    DataFolder tables(DataFolder::DefaultFolder(), [](ConfigManager& manager) {
        RegisterMatchConfigs(manager);
        // A match doesn't need to know what players look like, so RegisterMatchConfigs() doesn't include this table.
        manager.RegisterConfig<BodyInfoListConfig>(EnumConfigGroup::Match);
    });
    tables.LoadAll();
    // Comes before End(), because MakePicture() still has to read the arguments after the option
    // and calls End() itself.
    if (line.Take("--picture")) return MakePicture(line);
    const bool isList = line.Take("--pages");
    line.End();
    return isList ? ListPages() : ShowPages();
}

}  // namespace
}  // namespace hc

int main(int count, char** arguments) {
    hc::ErrorsToTerminal logger;
    // The logger is set before the program runs, so that errors while loading tables count too. It
    // lives in main(), and so outlasts everything in Run().
    hc::Debug::set_logger(&logger);
    const int result = hc::RunProgram(count, arguments, hc::kUsage, hc::Run);
    // A run that logged an error fails even if it finished, so a script that makes pictures can
    // notice a page with missing parts. Other failure codes are passed on unchanged.
    return result == EXIT_SUCCESS && logger.hasErrors ? EXIT_FAILURE : result;
}
