/*
 * Feeds the storm modes with balls and runs their delayed steps. FillQueue() creates balls up to
 * the limit, and FetchBall() moves the first of them to a player. It doesn't refill the queue: the
 * mode must call FillQueue() again after it has destroyed a ball.
 */
#include "matchcore/engine/modes/GameMatch_Storm.h"

#include "matchcore/config/ConfigManager.h"
#include "matchcore/config/GameModeConfig.h"
#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/players/Player.h"

namespace hc {

namespace {

class ConditionalAction : public MatchTask {
public:
    ConditionalAction(std::function<bool()> isReady, std::function<void()> action)
        : m_isReady(std::move(isReady)), m_action(std::move(action)) {}

    // Returns true to keep waiting. The action runs once, and false then ends the task.
    bool Step() override {
        if (!m_isReady()) return true;
        m_action();
        return false;
    }

private:
    std::function<bool()> m_isReady;
    std::function<void()> m_action;
};

}  // namespace

GameMatch_Storm::GameMatch_Storm(std::unique_ptr<MatchConfig> config) : GameMatch_MiniGame(std::move(config)) {
    m_maxBallCount = 7;
}

void GameMatch_Storm::RunWhen(std::function<bool()> isReady, std::function<void()> action) {
    StartCoroutine(std::make_unique<ConditionalAction>(std::move(isReady), std::move(action)));
}

void GameMatch_Storm::OnReady() {
    GameMatch_MiniGame::OnReady();
    // Rebound storm's ResetPlayerPos(), which runs during eBegin, makes players drop their balls,
    // so the first ball is handed out only in ePlaying.
    RunWhen([this] { return curState() == MatchStateType::ePlaying; }, [this] { FetchBall(attacker()); });
}

// The limit covers all balls of the scene, not only the queued ones: with 5 of 7 present, two are
// added. CreateBall() must append to the scene's list, because its last entry is what gets queued.
void GameMatch_Storm::FillQueue() {
    while (mCurScene->balls.size() < m_maxBallCount && CreateBall()) ballQ.push_back(mCurScene->balls.back());
}

void GameMatch_Storm::FetchBall(Player* player) {
    if (ballQ.empty()) return;
    // Shares ownership, so m_currBall() stays readable after the scene has let go of the ball.
    currBall = ballQ.front();
    ballQ.erase(ballQ.begin());
    player->GrabBall(currBall.get(), false);
}

// Computes in single precision, one operation at a time, so that all clients round alike.
int32_t GameMatch_Storm::ComboGain(uint32_t combo, int32_t base) const {
    const float bonus = ConfigManager::GetConfig<GameModeConfig>()->GetComboBonus(matchType(), combo);
    const float factor = bonus + 1.0F;
    const float gain = factor * static_cast<float>(base);
    // Drops the fraction: a bonus of 0.33 on a base of 20 gives 26.6, which counts as 26 points.
    return static_cast<int32_t>(gain);
}

}  // namespace hc
