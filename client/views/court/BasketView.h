// The basket as it is seen. Its stand plays a clip for each goal and whenever a ball hits the rim; a spark shows where
// it was hit.
#pragma once

#include <vector>

#include "client/views/ViewBase.h"
#include "matchcore/terms/MatchListeners.h"
#include "matchcore/terms/MatchTypes.h"
#include "stage/objects/SceneObject.h"

namespace hc {

class SceneView;

class BasketView : public ViewBase, public Onlooker<IBasketListener> {
public:
    BasketView(UBasket& basket, SceneView& sceneView) : _basket(basket), _sceneView(sceneView) {}

    std::string name() const override { return "BasketView"; }

    UBasket* basket() const { return &_basket; }
    SceneView* sceneView() const { return &_sceneView; }
    SceneObject* sceneObject() const { return m_stand.get(); }  // nullptr until the court is loaded
    // Finds the basket's stand in the scene.
    SceneObject* FindStand();

    // Adds an effect for the next shot. It is shown in the ring if the shot goes in and the basket's state is
    // `targetState`, and otherwise dropped. If `effect` is `nullptr`, it is taken from the pool.
    void SetEffect(BasketState targetState, SceneObject* effect, const std::string& path);

    void OnGoal(UBasket* basket, UBasketball* ball) override;
    void OnNoGoal(UBasket* basket, UBasketball* ball) override;
    void OnRimCollision(UBasket* basket, UBasketball* ball) override;

protected:
    void OnEnable() override { FindStand(); }
    void RegisterListeners() override;
    void UnregisterListeners() override;
    void OnLoadingCompleteImpl() override { FindStand(); }
    void InitPreloadList(PreloadList& list) override;
    void OnDestroy() override;

private:
    struct BasketStateEffect {
        BasketState targetState;
        Ref<SceneObject> m_goEffect;
        std::string m_strEffect;
    };

    void PlayClip(const std::string& clip, bool isFromStart);
    void ShowSpark(const UBasketball& ball);
    void RunEffects();

    UBasket& _basket;
    SceneView& _sceneView;
    Ref<SceneObject> m_stand;
    Ref<SceneObject> m_collisionSpark;
    std::vector<BasketStateEffect> m_stateEffects;
};

}  // namespace hc
