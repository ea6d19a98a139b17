// The court's side of a match: it owns the views of the basket and of every ball, and once the court's scene is there,
// seats the spectators and reads where the teams stand at the end.
#pragma once

#include <array>
#include <vector>

#include "client/views/ViewBase.h"
#include "matchcore/terms/MatchListeners.h"
#include "schema/Namespaces.h"
#include "schema/core/Scene.h"

namespace hc {

class BallView;
class BasketView;
class GameScene;
class MatchView;
class Path;
class UResultPose;

// SceneView::Ending: where winners and losers stand after a match, and how the camera flies past them.
struct SceneEnding {
    std::array<Ref<UResultPose>, 3> winPoses;
    std::array<Ref<UResultPose>, 3> losePoses;
    Ref<SceneObject> winLookAt;
    Ref<SceneObject> loseLookAt;
    Ref<Path> winPath;
    Ref<Path> losePath;
    float time = 0;  // seconds of the flight
};

class SceneView : public ViewBase, public Onlooker<IGameSceneListener, IMatchStateListener> {
public:
    using Ending = SceneEnding;
    // The slots of its children; a ball's is `Ball` plus its id.
    struct ViewType {
        static constexpr int Basket = 0, Ball = 1;
    };

    SceneView(GameScene& gameScene, MatchView& matchView);
    std::string name() const override { return "SceneView"; }

    MatchView* matchView() const { return &_matchView; }
    BasketView* basketView() const;
    BallView* GetBallView(uint32_t id) const;
    BallView* GetBallViewByOwner(const Player* owner) const;
    BallView* GetBallViewOwner() const;  // the oldest

    void ShowAudiences(bool isShow);
    void ShowAudiencesShadows(bool isShow);
    static Ending ParseEnding(const SceneObject& root);

    void OnBallCreated(UBasketball* ball) override;
    void OnBallDestroyed(UBasketball* ball) override;
    void OnEnterState(MatchState* lastState, MatchState* state) override;

    std::vector<Ending> m_endings;
    const core::Scene* mSceneInfo;
    bool mDebugDraw = true;

protected:
    void OnEnable() override;
    void RegisterListeners() override;
    void UnregisterListeners() override;
    void OnDrawGizmos() override;
    void OnLoadingCompleteImpl() override { InitObjects(); }
    void OnUpdate(float deltaTime) override { m_endedBalls.clear(); }

private:
    void Init();
    void InitObjects();
    void _CreateAudiences();
    void SeatSpectator(SceneObject& point, SceneObject& shadows);

    GameScene& _gameScene;
    MatchView& _matchView;
    std::vector<Ref<SceneObject>> _audiences;
    Ref<SceneObject> _audiencesShadow;
    std::vector<BallView*> _ballViews;                    // oldest first
    std::vector<std::unique_ptr<ViewBase>> m_endedBalls;  // a ball may end while its view hears of something else
};

}  // namespace hc
