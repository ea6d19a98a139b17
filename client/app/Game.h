// The whole client as one object, for a program or a test. The constructor sets up the 3D engine (module `stage`), and
// loads the first scene. From there the scenes load one another, and EngineFramework runs the rest. The destructor
// saves all changes and destroys all singletons, so that the next Game in the same process starts afresh.
#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <memory>
#include <string>

#include "matchcore/config/ConfigBase.h"

namespace hc {

class IKeyring;
class IPhoneServices;

struct GameOptions {
    std::filesystem::path home;  // folder for everything that is written; empty: "Halfcourt" in the user's data folder
    std::string language;        // "en" or "cn"; empty: the device's
    bool isDeveloper = false;
    // Replaces the packaged "url/serverconfig": three lines with the addresses of the web services.
    std::string serverConfig;
    std::filesystem::path bundles;  // folder of the bundles; empty: the one that came with the program
    IKeyring* keyring = nullptr;    // not owned; nullptr: a login is remembered only until the program ends
    std::string firstScene = "CheckVersion";
    bool hasOtherPlayers = false;  // whether other players use the servers; if so, account names must be unique
    // Returns the version of the engine and of the tables that `files` loads. The servers refuse a match between
    // players with different versions. May be empty if nobody else plays on these servers, or if they don't compare
    // versions.
    std::function<int32_t(ConfigBase::IConfigLoader& files)> version;
};

class Game {
public:
    explicit Game(const GameOptions& options);
    ~Game();
    Game(const Game&) = delete;
    Game& operator=(const Game&) = delete;

private:
    std::unique_ptr<IPhoneServices> m_phone;
};

}  // namespace hc
