/*
 * Finds the scoreboard of the side that last acted with the ball, and starts pooled particle
 * effects there. Play() chooses the board and converts its position, Burst() combines two effects
 * at that place, and ShowSparks() fetches each one from its pool, places it and arranges for its
 * return.
 */
#include "client/hud/numbers/UIMatchScoreEffect.h"

#include "base/Debug.h"
#include "client/account/MainPlayer.h"
#include "client/common/Hierarchy.h"
#include "client/hud/HudParts.h"
#include "client/hud/boards/ScoreBoard_new.h"
#include "client/hud/boards/UIMatch.h"
#include "client/views/RenderQueue.h"
#include "client/views/effects/UEffectSelfDestroy.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/Team.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/players/Player.h"
#include "stage/effects/ParticleSystem.h"

namespace hc {

void UIMatchScoreEffect::Play(GameMatch& match, UIMatch& hud, const UBasketball& ball, int count) {
    if (!ball.m_actor) return;
    const Team& side = *ball.m_actor->m_team;
    // In a PvP match, the left board is for the team of this client's account; otherwise it is for
    // the home team.
    const bool isLeft =
        match.isPVP() ? side.InTeam(MainPlayer::Instance().AccountID()) : side.m_side == TeamSide::eHome;
    const Vector3 board =
        transform().ToLocal((isLeft ? hud.leftScoreBoard() : hud.rightScoreBoard())->transform().position());
    // Only x and y are taken from the board, so the sparks lie at z = 0 in local space. A count of
    // 0 or less shows nothing.
    for (int i = 0; i < count; ++i) Burst({board.x, board.y, 0});
}

void UIMatchScoreEffect::Burst(const Vector3& place) {
    const SceneObject* const trail = ShowSparks("prefab/effect/E_Scoretoboard", place);
    // If the first effect is not available, the second is left out, too.
    if (!trail) return;
    if (auto* const sparks = trail->GetComponentBelow<ParticleSystem>()) sparks->Stop();
    ShowSparks("prefab/effect/E_Scoretoboard2", place);
}

SceneObject* UIMatchScoreEffect::ShowSparks(const std::string& path, const Vector3& place) {
    SceneObject* const effect = ShowFromPool(path, &object());
    if (!effect) {
        Debug::LogError("try to get effect at prefab/effect/E_Scoretoboard2 fail");
        return nullptr;
    }
    effect->transform.set_localPosition(place);
    GameUtils::SetRenderQueue(effect, RenderQueue::ParticleOnGui);
    UEffectSelfDestroy::AddTo(*effect, path);
    if (auto* const sparks = effect->GetComponentBelow<ParticleSystem>()) sparks->Play();
    return effect;
}

}  // namespace hc
