// The client from its start to its end, as a program or a test holds it. It prepares the stage and loads the first
// scene; from there the scenes lead on by themselves, and EngineFramework carries the rest. When it ends, it quits as a
// phone would let it, and leaves nothing behind in the process: the next Game starts afresh.
#pragma once

#include <cstdint>
#include <filesystem>
#include <memory>
#include <string>

namespace hc {

class IKeyring;
class IPhoneServices;

struct GameOptions {
    std::filesystem::path home;  // below which everything is written; empty: the user's data folder
    std::string language;        // "en" or "cn"; empty: the device's
    bool isDeveloper = false;
    // In place of the packaged "url/serverconfig": three lines with the addresses of the web services.
    std::string serverConfig;
    std::filesystem::path bundles;  // in place of those that came with the program
    IKeyring* keyring = nullptr;    // not owned; without one a login lasts for the run
    std::string firstScene = "CheckVersion";
    bool meetsOthers = false;  // whose computers have no phone either: the script's players need names of their own
    int32_t version = 0;       // a friend must have the same; 0 on real servers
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
