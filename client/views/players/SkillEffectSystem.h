// The particles of one player's skills and buffs. The tables say which effects belong to an action or a talent, and
// where each appears: at a bone from some frame of the clip on, or at the basket or the ball when that comes into some
// state. Each waits here for its moment; from then on its object ends by itself.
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

// One row of the table, for one action or buff.
class SkillEffect : public std::enable_shared_from_this<SkillEffect> {
public:
    static std::string PathOf(const SkillEffectData& data);

    SkillEffect(const SkillEffectData& row, PlayerView& playerView, bool isOfBuff);

    // Shows it if its moment has come. `frames` is how far the action's clip is.
    void TrySpawn(const PlayerView& playerView, float frames);
    // Its objects go along with what they are shown at, unless the table says that they stay.
    void ViewUpdate();
    void End();
    // It outlives its action: the basket answers a shot later.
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
    Ref<BallView> ballView;  // the one that he held when it was made
    bool isApplyToBuff;
    bool spawned = false;
    std::vector<Shown> m_shown;
};

class SkillEffectSystem {
public:
    // Those without a row are logged and left out.
    static std::vector<const SkillEffectData*> RowsOf(const SkillAction& action);

    explicit SkillEffectSystem(PlayerView& playerView) : m_playerView(playerView) {}

    // An action begins.
    void GenerateEffects(const SkillInstance* skill, Name clip);
    // A buff has become active, or has ceased to be.
    void GenerateEffects(const SkillBuff& buff);
    // Forgets those of the action; what is shown already goes on.
    void ClearEffects(bool clearAll);
    void ClearBuffEffects(BuffName buff);
    // With the view's end.
    void ClearAll();

    void ViewUpdate(float deltaTime);

private:
    using Effects = std::vector<std::shared_ptr<SkillEffect>>;

    PlayerView& m_playerView;
    Effects m_skillEffects;
    std::map<BuffName, Effects> m_buffEffects;
    float m_time = 0;  // since the action began
    float m_actionFramerate = 30;
};

}  // namespace hc
