/*
 * Plays the effects of one star and keeps its lit state. OnCreated() finds the parts, silences
 * them and links the end of the position tween to PlayExplode(), so ShowUpGrade() only has to
 * start the flight and its trail. The effects for winning and losing need the clip player: without
 * it they log and leave the star unchanged.
 */
#include "client/hallui/ranked/StarEffect.h"

#include "base/Debug.h"
#include "client/common/Hierarchy.h"
#include "client/hallui/HallParts.h"
#include "stage/effects/ParticleSystem.h"
#include "stage/play/ClipPlayer.h"
#include "stage/play/Tweens.h"

namespace hc {

namespace {

constexpr Vector3 kBadgePlace = {0, 240, 0};

}  // namespace

void StarEffect::OnCreated() {
    explodeParticleS = PartOf<ParticleSystem>(object(), "xingxing_baokai");
    tailParticles = PartOf<ParticleSystem>(object(), "ui_shengxing/xingxinglz");
    getParticles = PartOf<ParticleSystem>(object(), "ui_shengxing/baofa_lizi");
    fullStar = PartOf(object(), "ui_shengxing/xingxing");
    anim = PartOf(object(), "ui_shengxing").GetComponent<ClipPlayer>();
    for (const auto& particles : {explodeParticleS, tailParticles, getParticles}) particles->Stop();
    if (anim) anim->Stop();

    tweenPos = PartOf<TweenPosition>(object(), ".");
    // The callback captures `this`, so its subscription is kept in a member of the star.
    m_arrival = tweenPos->onFinished.Set([this] { PlayExplode(); });
    tweenPos->from = transform().localPosition();
    tweenPos->to = kBadgePlace;
    // Keeps the star in its row until ShowUpGrade() plays the tween.
    tweenPos->set_enabled(false);
}

// Reads the star's position again, because the row has moved the star since OnCreated().
void StarEffect::OnStarted() {
    tweenPos->from = transform().localPosition();
}

void StarEffect::ShowDefaultStatus(bool lit) {
    fullStar->SetActive(lit);
    isHas = lit;
}

bool StarEffect::HasClips() const {
    if (!anim) Debug::LogError("获取星星特效不存在,请检查ui_xingxing上的动画资源");
    return static_cast<bool>(anim);
}

void StarEffect::GetNewStar() {
    Debug::Log("播放加星动画");
    if (!HasClips()) return;
    // Lights the star before the clip starts, so that the clip plays on an active object.
    ShowDefaultStatus(true);
    anim->Play("getxing");
    getParticles->Play();
    PlayHallSound("UI/getStar");
}

// The animation clip hides the lit star, so this function doesn't.
void StarEffect::LostStar() {
    Debug::Log("播放消星动画");
    if (!HasClips()) return;
    isHas = false;
    anim->Play("lostxing");
    PlayHallSound("UI/lostStar");
}

void StarEffect::ShowUpGrade() {
    Debug::Log("播放升级动画");
    tweenPos->PlayForward();
    tailParticles->Play();
    PlayHallSound("UI/moveStar");
}

void StarEffect::PlayExplode() {
    tailParticles->Stop();
    explodeParticleS->Play();
}

}  // namespace hc
