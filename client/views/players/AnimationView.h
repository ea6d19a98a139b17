// Plays animation clips on a player's model. The match engine chooses each clip by its name. For a pass or a catch on
// the run, this view copies the clips, and masks the copies to the upper body.
#pragma once

#include "client/views/ViewBase.h"
#include "matchcore/players/AnimationManager.h"

namespace hc {

class ClipPlayer;
class ClipState;
class PlayerView;

class AnimationView : public ViewBase, public Onlooker<IAnimationView> {
public:
    enum class AnimBlendType { eFullBody, eUppderBody, eAdditive };

    // The player's view must have a body.
    AnimationView(AnimationManager& animMgr, PlayerView& playerView);
    std::string name() const override;

    ClipPlayer* animation() const;  // nullptr once the model is gone
    // Plays the match engine's current clip, from the time that this clip has reached in the engine.
    void Resume();
    // Sets the current clip to its time in the match engine, and applies its pose immediately.
    void ForceSync();
    // Shows the defensive stance instead of the match engine's clips, or stops showing it. Call this in each frame.
    void ShowStance(bool isShown);

    void Play(Name clip) override;
    void CrossFade(Name lastClip, Name newClip, IM::Number length) override;
    void Stop() override;
    void SetTime(Name clip, IM::Number time) override;
    void SetSpeed(Name clip, IM::Number speed) override;

protected:
    void OnEnable() override { Resume(); }
    void RegisterListeners() override { _animMgr.AddListener(this, 0); }
    void UnregisterListeners() override { _animMgr.RemoveListener(this); }
    void OnUpdate(float deltaTime) override;

private:
    void CreateMixingClips();
    void CreateStance();
    void VaryIdleTiming(Name clip);
    void NoteBegin(Name clip);

    AnimationManager& _animMgr;
    PlayerView& _playerView;
    Ref<ClipPlayer> _animation;
    Name m_upperBody;  // the last clip that was masked to the upper body
    Name m_begun;      // the last clip that has begun since the last frame; may be empty
    int32_t m_turnOfBegin = 0;
};

}  // namespace hc
