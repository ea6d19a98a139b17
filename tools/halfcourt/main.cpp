// The game's desktop program: runs the client in a window.
#include <fcntl.h>
#include <malloc.h>
#include <sys/file.h>

#include <cerrno>
#include <cstdlib>
#include <iostream>
#include <map>
#include <memory>
#include <optional>
#include <utility>

#include "base/AutosavedFile.h"
#include "base/CommandLine.h"
#include "base/Errors.h"
#include "base/Files.h"
#include "base/Format.h"
#include "base/ParseNumber.h"
#include "base/TerminalLog.h"
#include "base/Text.h"
#include "client/app/Game.h"
#include "client/app/start/NewStartScript.h"
#include "client/common/LanguageConfig.h"
#include "client/net/Links.h"
#include "client/net/sockets/FileHandle.h"
#include "client/platform/DesktopKeyring.h"
#include "client/resources/PackagedResources.h"
#include "headless/MatchVersion.h"
#include "stage/device/Device.h"
#include "stage/draw/Picture.h"
#include "stage/draw/Texture.h"
#include "stage/objects/World.h"
#include "stage/render/Camera.h"
#include "stage/render/GlBackend.h"
#include "stage/render/Window.h"
#include "stage/sound/SoundOutput.h"
#include "stage/widgets/Atlas.h"
#include "standin/StandIns.h"

namespace hc {
namespace {

constexpr const char* kUsage = R"(Usage: halfcourt [OPTION...]
Plays the game in a window.

  --home FOLDER          stores accounts and settings in this folder instead of ~/.local/share/Halfcourt
  --size WIDTHxHEIGHT    size of the window (1280x720)
  --language en|cn       English or Chinese, instead of the desktop's language
  --server HOST[:PORT]   plays on the servers of a `standin` program instead of its own
  --server-config FILE   plays on other servers; the file has the web addresses of their update list, server list and
                         server status, one per line
  --updates FOLDER       installs updates from this folder, to which `dataforge update` writes them
  --skip-introduction    starts new accounts in the hall, without the tutorial; not with --server or --server-config

For developers:
  --developer            adds a console, a GM panel and debug drawing, and prints the whole log
  --packages FOLDER      starts without a version check, from the packages that `dataforge encrypt` wrote there
  --locate PATH          prints where in the window this object of the user interface is, whenever that changes
  --frames N             quits after this number of frames
)";

struct Options {
    GameOptions game;
    std::string server;  // address of its web pages, as in "http://10.0.0.7:8080"; empty: the game's own servers
    std::filesystem::path updates;
    int width = 1280;
    int height = 720;
    bool skipsIntroduction = false;
    std::map<std::string, std::string> located;  // for --locate: the last printed position of each path
    uint32_t frames = 0;                         // number of frames to run; 0: until the player quits
};

void ReadSize(std::string_view text, Options& options) {
    const std::vector<std::string_view> sides = Split(text, 'x');
    options.width = ParseOr<int>(sides.front());
    options.height = ParseOr<int>(sides.back());
    if (sides.size() != 2 || options.width < 160 || options.height < 90) {
        throw ArgumentError("--size needs a width and a height, such as 1280x720, and at least 160x90.");
    }
}

std::string ReadLanguage(std::string_view text) {
    if (text != "en" && text != "cn") throw ArgumentError("--language must be en or cn.");
    return std::string(text);
}

// Lets web requests to this host bypass the web proxy, which may not know the names of the local network.
void BypassProxy(const std::string& host) {
    const char* others = std::getenv("no_proxy");
    if (!others) others = std::getenv("NO_PROXY");
    if (!others) others = "";
    if (std::string_view(others) != "*") setenv("no_proxy", Format("{0},{1}", others, host).c_str(), 1);
}

std::string ReadServer(std::string_view text) {
    const std::vector<std::string_view> parts = Split(text, ':');
    const uint16_t port = parts.size() == 1 ? standin::kWebPort : ParseOr<uint16_t>(parts[1]);
    if (parts.size() > 2 || parts[0].empty() || port == 0)
        throw ArgumentError("--server needs an address, such as 10.0.0.7.");
    BypassProxy(std::string(parts[0]));
    return Format("http://{0}:{1}", parts[0], port);
}

std::string ReadServerConfig(std::string_view file) {
    const std::optional<std::string> text = ReadFile(file);
    // `./play` changes the folder, so the full path shows where the game has looked.
    if (!text) throw ArgumentError(Format("{0} can't be read.", (std::filesystem::current_path() / file).string()));
    if (Split(Trim(*text), '\n').size() < 3) throw ArgumentError("--server-config needs a file with three lines.");
    return *text;
}

std::filesystem::path ReadUpdates(std::string_view folder) {
    if (!std::filesystem::is_directory(folder)) throw ArgumentError(Format("There is no folder {0}.", folder));
    return std::filesystem::absolute(folder);
}

uint32_t BodyKey() {
    const char* const setting = std::getenv("HALFCOURT_BODY_KEY");
    const std::optional<uint32_t> key = setting ? ParseNumber<uint32_t>(setting) : 0;
    if (!key) throw Error("HALFCOURT_BODY_KEY must be a number from 0 to 4294967295.");
    return *key;
}

Options ReadOptions(CommandLine& line) {
    Options options;
    while (line.HasMore()) {
        if (line.Take("--home")) {
            options.game.home = std::filesystem::absolute(line.Text());
        } else if (line.Take("--size")) {
            ReadSize(line.Text(), options);
        } else if (line.Take("--language")) {
            options.game.language = ReadLanguage(line.Text());
        } else if (line.Take("--server")) {
            options.server = ReadServer(line.Text());
            options.game.hasOtherPlayers = true;
        } else if (line.Take("--server-config")) {
            options.game.serverConfig = ReadServerConfig(line.Text());
        } else if (line.Take("--updates")) {
            options.updates = ReadUpdates(line.Text());
        } else if (line.Take("--developer")) {
            options.game.isDeveloper = true;
        } else if (line.Take("--packages")) {
            options.game.bundles = std::filesystem::absolute(line.Text());
            options.game.firstScene = NewStartScript::kScene;
        } else if (line.Take("--skip-introduction")) {
            options.skipsIntroduction = true;
        } else if (line.Take("--locate")) {
            options.located.emplace(line.Text(), "");
        } else if (line.Take("--frames")) {
            options.frames = line.Number(1, UINT32_MAX);
        } else {
            line.Refuse();
        }
    }
    if (options.skipsIntroduction && !(options.server.empty() && options.game.serverConfig.empty()))
        throw ArgumentError(
            "--skip-introduction needs the game's own servers. With --server, pass it to `standin` instead.");
    return options;
}

// Returns the settings of the game's own servers. They use any free ports, and store their accounts in the game's
// folder. With --server they have no accounts: the game then plays on the other servers, and needs its own only for
// updates.
standin::Options OwnServerOptions(const Options& options) {
    standin::Options servers{.updates = options.updates, .port = 0, .skipsIntroduction = options.skipsIntroduction};
    if (options.server.empty()) servers.home = options.game.home / "standin";
    const std::string language = options.game.language.empty() ? LanguageConfig::getLanguage() : options.game.language;
    if (language == "cn") servers.areas = {"港口"};
    if (options.game.isDeveloper) servers.gmAccounts = {standin::kEveryAccount};
    return servers;
}

// Returns where in the window an object is, such as "at 640 360", in pixels from the top left corner.
std::string PlaceOf(const std::string& path, const Vector2& letterbox) {
    const SceneObject* const part = World::Instance().Find(path);
    const Camera* const camera = Camera::Of(Layer("GUI"));
    if (!part || !camera) return "not shown";
    const Vector3 place = camera->WorldToScreen(part->transform.position());
    return Format("at {0:F0} {1:F0}", letterbox.x + place.x, letterbox.y + World::Instance().screenSize.y - place.y);
}

void TellPlaces(std::map<std::string, std::string>& located, const Vector2& letterbox) {
    for (auto& [path, told] : located) {
        const std::string place = PlaceOf(path, letterbox);
        if (std::exchange(told, place) != place) std::cout << path << " is " << place << std::endl;
    }
}

// Locks the game's folder, because two games would overwrite each other's settings. If the disk doesn't support locks,
// the game starts without one.
FileHandle LockFolder(const std::filesystem::path& home) {
    std::error_code ignored;
    std::filesystem::create_directories(home, ignored);
    FileHandle folder(open(home.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC));
    if (flock(folder.get(), LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK) {
        throw Error(
            Format("The game is already running with the accounts and settings in {0}.\n"
                   "To open a second window, choose another folder: --home FOLDER",
                   home.string()));
    }
    return folder;
}

// Uses the ball of the wait screen as the window's icon. Without it the window has the desktop's default icon.
void SetIcon(Window& window) {
    const auto atlas = PackagedResources::Instance().Load("Atlas/ui", AssetKind::Atlas).As<Atlas>();
    const AtlasSprite* const ball = atlas ? atlas->sprites.Find("ball") : nullptr;
    if (!ball) return;
    const Picture all{atlas->texture->width, atlas->texture->height, atlas->texture->pixels()};
    window.set_icon(all.Part(ball->x, ball->y, ball->width, ball->height));
}

int Play(CommandLine& line) {
    Options options = ReadOptions(line);
    if (options.game.home.empty()) options.game.home = Device::Instance().folder();
    const TerminalLog log(options.game.isDeveloper);
    // Waits up to 20 seconds until the login is stored in the desktop's keyring, then deletes the DesktopKeyring
    // object. If the player still hasn't unlocked the keyring, the destructor would wait for him. In that case,
    // the process exits without deleting the object.
    const auto end = [](DesktopKeyring* keyring) {
        if (keyring->WaitUntilStored()) delete keyring;
    };
    const std::unique_ptr<DesktopKeyring, decltype(end)> keyring(new DesktopKeyring(options.game.home), end);
    options.game.keyring = keyring.get();
    // Locks the game's folder until this function returns. `home` is declared after `keyring`, so it is destroyed
    // first. The player can then start the game again while this process still waits for the keyring.
    const FileHandle home = LockFolder(options.game.home);
    std::optional<standin::StandIns> servers;
    if (options.game.serverConfig.empty()) {
        if (options.game.hasOtherPlayers) options.game.version = MatchVersion;
        options.game.serverConfig = servers.emplace(OwnServerOptions(options)).ServerConfig(options.server);
    }
    Window window("Halfcourt", options.width, options.height);
    window.minAspect = 4.0f / 3;  // the narrowest window that the screens fit into
    window.maxAspect = 2.4f;      // the widest window that the screens fit into
    if (!SoundOutput::Instance().UseSoundCard(options.game.isDeveloper))
        std::cout << "No sound card can be used, so the game is silent." << std::endl;
    const Game game(options.game);
    SetIcon(window);
    Links::Instance().defaultKey = BodyKey();
    AutosavedFiles::Instance().hasSaveErrorElsewhere = [&servers] { return servers && servers->hasSaveError(); };

    World& world = World::Instance();
    while (window.BeginFrame()) {
        world.Frame(window.SecondsSinceLastFrame());
        window.Present();
        TellPlaces(options.located, window.backend().letterbox);
        if (world.time().frame == options.frames) break;
    }
    return 0;
}

}  // namespace
}  // namespace hc

int main(int count, char** arguments) {
    // Large blocks, such as images that are being decoded, are returned to the system as soon as they are freed. A
    // lower threshold would cost processor time in each frame. So would the second threshold's default, with which the
    // heap shrinks and grows all the time.
    mallopt(M_MMAP_THRESHOLD, 2 << 20);
    mallopt(M_TRIM_THRESHOLD, 16 << 20);
    return hc::RunProgram(count, arguments, hc::kUsage, hc::Play);
}
