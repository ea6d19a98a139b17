// One star in the row below a grade's badge. It is lit or dark, and has effects for being won, being lost, and flying
// into the badge.
#pragma once

#include "base/Event.h"
#include "stage/objects/Component.h"

namespace hc {

class ClipPlayer;
class ParticleSystem;
class TweenPosition;

class StarEffect : public Component {
public:
    static constexpr const char* kTemplate = "Prefab/Effect/UiUse/ui_xingxing";

    bool isHas = false;  // whether the star is lit

    // Shows the star lit or dark immediately, without an effect.
    void ShowDefaultStatus(bool lit);
    // These play effects: the star is won, is lost, flies into the badge, or explodes there.
    void GetNewStar();
    void LostStar();
    void ShowUpGrade();
    void PlayExplode();

protected:
    void OnCreated() override;
    void OnStarted() override;

private:
    bool HasClips() const;

    Ref<ParticleSystem> explodeParticleS, tailParticles, getParticles;
    Ref<TweenPosition> tweenPos;
    Ref<ClipPlayer> anim;
    Ref<SceneObject> fullStar;
    Subscription m_arrival;
};

}  // namespace hc
