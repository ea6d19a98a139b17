// Owns Client and NetworkManager while EngineFramework exists, and updates them. Lower modules never include this file:
// they call Client::Current(), NetworkManager::Current() or ConfigManager::GetConfig<T>(). Scripts get all of these
// from GameSystem.
#pragma once

#include <functional>
#include <memory>

#include "base/Singleton.h"
#include "matchcore/config/ConfigBase.h"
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
    // Called when the application quits.
    void Exit();
    // Destroys what Start() has created. Start() may be called again.
    void Destroy();

    Ref<EngineFramework> mEngineFramework;
    std::function<int32_t(ConfigBase::IConfigLoader& files)> matchVersion;  // GameOptions::version
    // Both exist from Start() to Destroy().
    std::unique_ptr<Client> mClient;
    std::unique_ptr<NetworkManager> mNetworkManager;

private:
    void ReadBackKey(const StageTime& time);

    double m_quitTipEnd = 0;  // until then, in StageTime::realNow, the back key quits
};

}  // namespace hc
