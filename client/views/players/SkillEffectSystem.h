// The particle effects of one player's skills and buffs. The tables define which effects belong to a skill's action or
// to a buff. They also define where each effect appears: at a bone from a certain frame of the clip on, or when the
// basket or the ball reaches a certain state. Until then the effect waits here. A visible effect removes itself when it
// has ended.
#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "base/Name.h"
#include "stage/objects/Ref.h"

namespace hc {

class BallView;
class PlayerView;
class SceneObject;
class SkillBuff;
class SkillInstance;
class UEffectSelfDestroy;
struct SkillAction;
struct SkillEffectData;
enum class BuffName : int32_t;

// One effect of an action or a buff, from one row of the table.
class SkillEffect : public std::enable_shared_from_this<SkillEffect> {
public:
    static std::string PathOf(const SkillEffectData& data);

    SkillEffect(const SkillEffectData& row, PlayerView& playerView, bool isOfBuff);

    // Shows the effect if it is due. `frames` is the number of frames of the action's clip that have been played.
    void TrySpawn(const PlayerView& playerView, float frames);
    // Moves the visible effects with the bone, basket or ball. Does nothing if `moveWithTagPoint` is set in the table,
    // in spite of that name.
    void ViewUpdate();
    void End();
    // Returns whether the effect appears only after a shot has gone in or missed. By then its action may be over.
    bool waitsForResult() const;

private:
    struct Shown {
        Ref<UEffectSelfDestroy> life;
        Ref<SceneObject> tagPoint;
    };

    void SpawnAtBones(const PlayerView& playerView);
    void SpawnAtBasket(const PlayerView& playerView);
    void SpawnAtBall(const PlayerView& playerView);
    UEffectSelfDestroy* AddEffect(SceneObject* tagPoint);

    const SkillEffectData& data;
    Ref<BallView> ballView;  // the ball that the player held when the effect was created
    bool isApplyToBuff;
    bool spawned = false;
    std::vector<Shown> m_shown;
};

class SkillEffectSystem {
public:
    // Returns the table's rows for the effects of an action. Missing rows are logged and omitted.
    static std::vector<const SkillEffectData*> RowsOf(const SkillAction& action);

    explicit SkillEffectSystem(PlayerView& playerView) : m_playerView(playerView) {}

    // Creates the effects of an action that begins.
    void GenerateEffects(const SkillInstance* skill, Name clip);
    // Creates the effects of a buff that has become active, or ends the effects of a buff that is no longer active.
    void GenerateEffects(const SkillBuff& buff);
    // Drops the action's effects. Those that are already visible play to their end, but the others no longer appear.
    // Unless `clearAll` is set, keeps the effects that wait for the result of a shot.
    void ClearEffects(bool clearAll);
    void ClearBuffEffects(BuffName buff);
    // Drops the action's effects, and ends those of all buffs. Called when the view is destroyed.
    void ClearAll();

    void ViewUpdate(float deltaTime);

private:
    using Effects = std::vector<std::shared_ptr<SkillEffect>>;

    PlayerView& m_playerView;
    Effects m_skillEffects;
    std::map<BuffName, Effects> m_buffEffects;
    float m_time = 0;  // seconds since the action began
    float m_actionFramerate = 30;
};

}  // namespace hc
