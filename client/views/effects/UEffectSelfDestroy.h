// Lets an effect clear itself away: when the last of its particles has died, its object goes back to the pool that has
// its name, and this component leaves it. Particles that would go on for ever are stopped after two seconds, unless
// they belong to a buff.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "stage/maths/Vector.h"
#include "stage/objects/Component.h"

namespace hc {

class BallView;
class ParticleSystem;
class SkillEffect;

class UEffectSelfDestroy : public Component {
public:
    // Takes an effect from its pool, and shows it there. None when there is no such template.
    static UEffectSelfDestroy* Show(const std::string& path, const Vector3& position, bool isOfBuff = false);
    // For one that was taken from the pool of that path already.
    static UEffectSelfDestroy& AddTo(SceneObject& effect, const std::string& path);

    std::function<void(SceneObject&)> onFinish;  // when it is back
    bool ReleaseToPool = true;                   // or only switched off
    bool isApplyToBuff = false;
    std::shared_ptr<SkillEffect> skillEffect;  // moves it along, after its action is over too

    // It stops when somebody holds that ball again, when that isn't seen, or two seconds after it has come loose.
    void WatchBall(const BallView& ball);
    // No new particles come after so many seconds.
    void SetDuration(float seconds) { m_lifeTime = seconds; }
    void OnTimer();
    void DoDestory();

protected:
    void OnCreated() override;
    void OnFixedStep(const StageTime& time) override;
    void OnUpdate(const StageTime& time) override;
    void OnLateUpdate(const StageTime& time) override;

private:
    void FollowBallState();

    std::vector<Ref<ParticleSystem>> m_ps;
    std::optional<float> m_lifeTime;  // seconds left
    Ref<const BallView> m_ballDetecting;
    bool m_wasBallHeld = false;
    bool m_targetDetecting = true;  // the ball hasn't come loose yet
};

}  // namespace hc
