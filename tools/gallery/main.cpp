// Shows what the stage can do, page by page, in a window or as a picture.
#include <cstdlib>
#include <iostream>
#include <span>
#include <string>

#include "GalleryPage.h"
#include "base/Debug.h"
#include "base/Errors.h"
#include "base/Files.h"
#include "base/ParseNumber.h"
#include "base/Text.h"
#include "stage/effects/DescribeEffects.h"
#include "stage/figures/DescribeFigures.h"
#include "stage/objects/Templates.h"
#include "stage/objects/World.h"
#include "stage/play/DescribePlay.h"
#include "stage/render/Assets.h"
#include "stage/render/DescribeRendering.h"
#include "stage/render/GlScreen.h"
#include "stage/render/Window.h"
#include "stage/sound/DescribeSound.h"
#include "stage/sound/SoundOutput.h"
#include "stage/text/Font.h"
#include "stage/touch/TouchInput.h"
#include "stage/widgets/DescribeWidgets.h"

namespace hc {
namespace {

constexpr const char* kUsage = R"(gallery                                  shows the pages; the arrow keys turn them
gallery --pages                          lists them
gallery --picture PAGE FILE.png [WIDTHxHEIGHT] [SECONDS]
                                         draws one, as it is after so many seconds; needs no display
)";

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

void Prepare() {
    // By which a match finds its things on the court.
    for (const char* tag : {"playground", "basketStand", "basketBall"}) Tag::Define(tag);
    DescribeRendering();
    DescribeWidgets();
    DescribePlay();
    DescribeFigures();
    DescribeEffects();
    DescribeSound();
    Fonts::Instance().AddFolder(ProgramFolder() / "../fonts");
    const std::filesystem::path game = ProgramFolder() / "../data/art";
    Templates::Instance().AddFolder(game);
    Assets::Instance().AddFolder(game);
    Templates::Instance().AddFolder(GALLERY_SOURCE "/pages");
    Assets::Instance().AddFolder(GALLERY_SOURCE "/art");
    Assets::Instance().AddFolder(GALLERY_ART);
    Assets::Instance().AddFolder(ProgramFolder() / "../data/Audio");
}

int ListPages() {
    for (const GalleryPage& page : GalleryPages())
        std::cout << page.name << std::string(12 - page.name.size(), ' ') << page.about << '\n';
    return EXIT_SUCCESS;
}

const GalleryPage& FindPage(std::string_view name) {
    for (const GalleryPage& page : GalleryPages()) {
        if (page.name == name) return page;
    }
    throw MissingError("There is no such page; --pages lists them.");
}

int MakePicture(std::span<char*> arguments) {
    const GalleryPage& page = FindPage(arguments[0]);
    const std::vector<std::string_view> size = Split(arguments.size() > 2 ? arguments[2] : "1920x1080", 'x');
    if (size.size() != 2) throw FormatError("The size must look like 1920x1080.");
    const double seconds = arguments.size() > 3 ? ParseStrict<double>(arguments[3]) : 1;

    Window window("Gallery", ParseStrict<int>(size[0]), ParseStrict<int>(size[1]), Window::Kind::Hidden);
    Prepare();
    ShowPage(page);
    World& world = World::Instance();
    // Only the last frame is looked at.
    constexpr double kDelta = 1.0 / 60;
    world.screen = nullptr;
    for (double time = 0; time < seconds; time += kDelta) world.Frame(kDelta);
    world.screen = &window.screen();
    world.Frame(kDelta);
    WriteFile(arguments[1], window.screen().Read().ToPng());
    World::Destroy();
    return EXIT_SUCCESS;
}

int ShowPages() {
    Window window("Gallery", 1600, 900);
    Prepare();
    SoundOutput::Instance().UseSoundCard();
    const std::vector<GalleryPage>& pages = GalleryPages();
    const TouchInput& input = TouchInput::Instance();
    size_t shown = 0;
    ShowPage(pages[shown]);
    while (window.BeginFrame() && !input.WentDown(Key::Escape)) {
        const size_t step = input.WentDown(Key::Right) ? 1 : input.WentDown(Key::Left) ? pages.size() - 1 : 0;
        if (step) ShowPage(pages[shown = (shown + step) % pages.size()]);
        World::Instance().Frame(window.SecondsSinceLastFrame());
        window.Present();
    }
    World::Destroy();
    return EXIT_SUCCESS;
}

int Run(std::span<char*> arguments) {
    if (arguments.empty()) return ShowPages();
    const std::string_view what = arguments[0];
    if (what == "--pages") return ListPages();
    if (what == "--picture" && arguments.size() >= 3) return MakePicture(arguments.subspan(1));
    std::cout << kUsage;
    return what == "--help" ? EXIT_SUCCESS : EXIT_FAILURE;
}

}  // namespace
}  // namespace hc

int main(int count, char** arguments) {
    hc::ErrorsToTerminal logger;
    hc::Debug::set_logger(&logger);
    try {
        const int result = hc::Run({arguments + 1, static_cast<size_t>(count - 1)});
        return logger.hasErrors ? EXIT_FAILURE : result;
    } catch (const hc::Error& error) {
        std::cerr << error.what() << '\n';
        return EXIT_FAILURE;
    }
}
