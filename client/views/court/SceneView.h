// The view of the court. It owns the views of the basket and of every ball. When the court's scene is loaded, it
// creates the spectators, and reads where the teams stand after the match.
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

// Where winners and losers stand after a match, and how the camera flies past them. Also called SceneView::Ending.
struct SceneEnding {
    std::array<Ref<UResultPose>, 3> winPoses;
    std::array<Ref<UResultPose>, 3> losePoses;
    Ref<SceneObject> winLookAt;
    Ref<SceneObject> loseLookAt;
    Ref<Path> winPath;
    Ref<Path> losePath;
    float time = 0;  // duration of the flight in seconds
};

class SceneView : public ViewBase, public Onlooker<IGameSceneListener, IMatchStateListener> {
public:
    using Ending = SceneEnding;
    // Slots of the child views. A ball's slot is `Ball` plus its id.
    struct ViewType {
        static constexpr int Basket = 0, Ball = 1;
    };

    SceneView(GameScene& gameScene, MatchView& matchView);
    std::string name() const override { return "SceneView"; }

    MatchView* matchView() const { return &_matchView; }
    BasketView* basketView() const;
    BallView* GetBallView(uint32_t id) const;
    BallView* GetBallViewByOwner(const Player* owner) const;
    BallView* GetBallViewOwner() const;  // the view of the oldest ball, held or not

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
    std::vector<std::unique_ptr<ViewBase>> m_endedBalls;  // freed in the next frame: their functions may still run
};

}  // namespace hc
