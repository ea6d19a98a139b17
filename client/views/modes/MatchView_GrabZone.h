// The view of the mode in which two sides fight for zones of the court. Each zone is painted on the floor in its
// owner's colour.
#pragma once

#include "base/Event.h"
#include "client/views/modes/MatchView_MiniGame.h"

namespace hc {

class GameMatch_GrabZone;
class Material;
class Renderer;

class MatchView_GrabZone : public MatchView_MiniGame {
public:
    explicit MatchView_GrabZone(GameMatch_GrabZone& match);

    bool EnableScreenShotAnim() const override { return true; }

protected:
    void RegisterListeners() override;
    void UnregisterListeners() override;
    void InitPreloadList(PreloadList& list) override;
    void OnLoadingCompleteImpl() override;
    void OnDestroy() override;

private:
    void OnTakeOwnership(int32_t zone, int32_t owner);

    GameMatch_GrabZone& m_fight;
    Subscription m_ownerChanges;
    Ref<SceneObject> zoneIndicator;
    std::map<int32_t, Ref<Renderer>> zoneRenderer;
    std::shared_ptr<Material> matSelf, matRival;
};

}  // namespace hc
