// Owns the client and its network for as long as the frame object lives, and steps them. Nobody below includes it: what
// it owns is reached by its own name, and a table through ConfigManager. Scripts find both here, too.
#pragma once

#include <memory>

#include "base/Singleton.h"
#include "stage/objects/Ref.h"
#include "stage/objects/StageTime.h"

namespace hc {

class Client;
class EngineFramework;
class NetworkManager;

class GameSystem : public Singleton<GameSystem> {
public:
    GameSystem();
    ~GameSystem();

    void Start();
    void Update(const StageTime& time);
    void LateUpdate(const StageTime& time);
    void FixedUpdate(const StageTime& time);
    void OnLevelWasLoaded(int level);
    // The application quits.
    void Exit();
    // Ends what Start has made. It can be started again.
    void Destroy();

    Ref<EngineFramework> mEngineFramework;
    // From Start to Destroy.
    std::unique_ptr<Client> mClient;
    std::unique_ptr<NetworkManager> mNetworkManager;
};

}  // namespace hc
