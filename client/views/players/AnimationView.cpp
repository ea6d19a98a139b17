#include "client/views/players/AnimationView.h"

#include <algorithm>
#include <cmath>

#include "client/views/ViewSpace.h"
#include "client/views/players/PlayerModel.h"
#include "client/views/players/PlayerView.h"
#include "matchcore/config/CoreConst.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/players/Player.h"
#include "matchcore/players/PlayerState.h"
#include "matchcore/players/PlayerStateMachine.h"
#include "stage/objects/SceneObject.h"
#include "stage/play/ClipPlayer.h"

namespace hc {

namespace {

constexpr std::string_view kStance = "defenseStand@still";  // a clip on a layer above the match engine's clips

}  // namespace

AnimationView::AnimationView(AnimationManager& animMgr, PlayerView& playerView)
    : _animMgr(animMgr), _playerView(playerView), _animation(playerView.model->animation()) {
    CreateMixingClips();
    CreateStance();
}

std::string AnimationView::name() const {
    return Format("AnimationView({0})", *_playerView.player());
}

ClipPlayer* AnimationView::animation() const {
    return _animation.get();
}

void AnimationView::CreateMixingClips() {
    using enum PlayerStateType;
    const SceneObject* const upperBody = _playerView.model->GetBone("Spine1");
    const SceneObject* const ball = _playerView.model->ball();

    for (const PlayerStateType type : {eRequireBall, ePass, eCatch, ePickup, eAlleyoopPass}) {
        const PlayerState* const state = _playerView.player()->m_StateMachine->GetState(type);
        for (const Name clip : state ? state->GetMixingAnimationList() : std::vector<Name>()) {
            const ClipState* const whole = _animation->Find(clip.text());
            if (!whole) {
                Debug::LogErrorFormat("动画：{0}未找到！", clip);
                continue;
            }
            ClipState& mixing = _animation->AddClip(whole->clip, clip.text() + std::string(CoreConst::MIXING_TAG));
            mixing.layer = 1;
            if (upperBody) mixing.AddToMask(*upperBody);
            if (ball && type != eRequireBall) mixing.AddToMask(*ball);
        }
    }
}

void AnimationView::CreateStance() {
    constexpr int kAboveAll = 2;
    const ClipState* const stance = _animation->Find("defenseStand");
    if (!stance) return;
    _animation->AddClip(stance->clip, kStance).layer = kAboveAll;
}

void AnimationView::ShowStance(bool isShown) {
    const ClipState* const stance = _animation ? _animation->Find(kStance) : nullptr;
    if (!stance || isShown == stance->isPlaying()) return;
    if (isShown) {
        _animation->Play(kStance);
    } else {
        _animation->Stop(kStance);
    }
}

void AnimationView::Resume() {
    const AnimationManager::PlayInfo* const playing = _animMgr.curPlayInfo();
    if (!playing) return;
    Play(playing->clipName);
    SetTime(playing->clipName, playing->realTime());
    SetSpeed(playing->clipName, playing->speed);
    VaryIdleTiming(playing->clipName);
}

// Gives each player his own time and speed in the clip "stand", so that waiting players don't move in unison. The match
// isn't affected, because this clip moves neither the player nor the ball.
void AnimationView::VaryIdleTiming(Name clip) {
    static const Name kStand{"stand"};
    ClipState* const stand = _animation && clip == kStand ? _animation->Find(clip.text()) : nullptr;
    if (!stand) return;
    const auto index = static_cast<float>(_playerView.player()->index);
    stand->time = stand->clip->length * std::fmod(0.37f * index, 1.0f);
    stand->speed = 0.55f + 0.05f * index;
}

void AnimationView::ForceSync() {
    const AnimationManager::PlayInfo* const playing = _animMgr.curPlayInfo();
    if (!playing || !_animation) return;
    SetTime(playing->clipName, playing->realTime());
    _animation->Sample();
}

// Play(), CrossFade() and Stop() do nothing while the player poses in a show, because the show chooses his clip.

// Plays a clip for the whole body. So the last clip for the upper body is stopped.
void AnimationView::Play(Name clip) {
    if (!_animation || _playerView.isPosing()) return;
    _animation->Stop(std::exchange(m_upperBody, {}).text());
    _animation->PlayFromStart(clip.text());
    NoteBegin(clip);
}

// Limits cross-fades to kLongest seconds. The match engine requests longer ones, which last longer than a runner's
// stride. Without this limit, the previous clip would still be mixed into the running clip, and bend both of his legs.
void AnimationView::CrossFade(Name lastClip, Name newClip, IM::Number length) {
    constexpr float kLongest = 0.12f;
    if (!_animation || _playerView.isPosing()) return;
    const float seconds = std::min(ToFloat(length), kLongest);
    if (_animation->CrossFade(newClip.text(), seconds)) _animation->Find(newClip.text())->time = 0;
    if (newClip.text().ends_with(CoreConst::MIXING_TAG)) m_upperBody = newClip;
    VaryIdleTiming(newClip);
    NoteBegin(newClip);
}

void AnimationView::NoteBegin(Name clip) {
    m_begun = clip;
    m_turnOfBegin = _playerView.player()->match->curTurnID;
}

// Sets back the time of a clip that began in the middle of a long frame. The model will advance the clip by the whole
// frame, so the clip would run ahead of the match: a dunker's hand would leave the rim before the ball leaves the hand.
void AnimationView::OnUpdate(float deltaTime) {
    const Name begun = std::exchange(m_begun, {});
    ClipState* const clip = _animation && !begun.empty() ? _animation->Find(begun.text()) : nullptr;
    const GameMatch& match = *_playerView.player()->match;
    const float turnLength = static_cast<float>(match.config().turnLength()) / 1000;
    if (!clip || deltaTime <= turnLength) return;
    const float sinceBegin = turnLength * static_cast<float>(match.curTurnID - m_turnOfBegin + 1);
    clip->time -= std::max(deltaTime - sinceBegin, 0.0f) * clip->speed;
}

void AnimationView::Stop() {
    if (_animation && !_playerView.isPosing()) _animation->Stop();
}

void AnimationView::SetTime(Name clip, IM::Number time) {
    if (ClipState* const state = _animation ? _animation->Find(clip.text()) : nullptr) {
        state->time = ToFloat(time);
    } else {
        Debug::LogErrorFormat("Set animation time, {0} {1} {2}", *_playerView.player(), clip, time);
    }
}

void AnimationView::SetSpeed(Name clip, IM::Number speed) {
    if (ClipState* const state = _animation ? _animation->Find(clip.text()) : nullptr) {
        state->speed = ToFloat(speed);
    } else {
        Debug::LogErrorFormat("Set animation speed, {0} {1} {2}", *_playerView.player(), clip, speed);
    }
}

}  // namespace hc
