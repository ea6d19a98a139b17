// The view of the basket. Its stand plays a clip for each goal and whenever a ball hits the rim. A spark shows the
// point where the ball has hit the rim.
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

    // Adds an effect for the next shot. If the shot goes in and the basket's state is then `targetState`, the effect is
    // shown in the ring. Otherwise it is dropped. If `effect` is `nullptr`, an object is taken from the pool of `path`.
    void SetEffect(BasketState targetState, SceneObject* effect, const std::string& path);

    void OnGoal(UBasket* basket, UBasketball* ball) override;
    void OnNoGoal(UBasket* basket, UBasketball* ball) override;
    void OnRimCollision(UBasket* basket, UBasketball* ball) override;

protected:
    void OnEnable() override { FindStand(); }
    void RegisterListeners() override;
    void UnregisterListeners() override;
    void OnLoadingCompleteImpl() override;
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
