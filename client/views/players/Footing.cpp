#include "client/views/players/Footing.h"

#include <algorithm>
#include <utility>

#include "client/views/ViewSpace.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/players/MoveToHelper.h"
#include "matchcore/players/Player.h"
#include "matchcore/players/PlayerStateMachine.h"

namespace hc {

namespace {

constexpr float kOneSlide = 0.25f;  // metres: as far as he goes in a turn, and a little more

}  // namespace

bool Footing::isGuarding() const {
    return m_isStanding && m_player.m_StateMachine->IsIn(PlayerStateType::eDefense);
}

// Whoever runs is seen a little behind his player. One who has stood hurries until he is no further behind than others.
Vector3 Footing::Follow(const Vector3& figure, float deltaTime) {
    constexpr float kHurry = 1.3f, kLeastSpeed = 2;      // metres a second
    constexpr float kUsualLag = 0.033f, kClose = 0.02f;  // seconds, metres
    NoteStep();
    const bool stood = std::exchange(m_isStanding, MayStand(figure));
    if (m_isStanding) return figure;

    const Vector3 place = ToStage(m_player.position());
    const float speed = ToFloat(m_player.velocity);
    m_isLate = (m_isLate || stood) && Distance(figure, place) > std::max(speed * kUsualLag, kClose);
    return MoveTowards(figure, place, (m_isLate ? std::max(speed, kLeastSpeed) * kHurry : speed) * deltaTime);
}

void Footing::NoteStep() {
    if (std::exchange(m_turn, m_player.match->curTurnID) == m_player.match->curTurnID) return;
    const Vector3 place = ToStage(m_player.position());
    const Vector3 step = place - std::exchange(m_place, place);
    m_hasTurnedBack = Dot(step, std::exchange(m_step, step)) < 0;
}

bool Footing::IsNear(const Vector3& place) const {
    return GameUtils::HorizonalDistance(ToStage(m_player.position()), place) < kOneSlide;
}

bool Footing::MayStand(const Vector3& figure) const {
    const MoveToHelper& way = *m_player.m_moveHelper;
    switch (m_player.m_StateMachine->curStateType()) {
        case PlayerStateType::eDefense: {
            const Vector3 goal = ToStage(way.targetPosition);
            const bool isLed = !way.arriveAtTarget;  // by the computer
            return isLed && (m_isStanding || m_hasTurnedBack) && IsNear(goal) &&
                   GameUtils::HorizonalDistance(figure, goal) < kOneSlide;
        }
        // For a moment, between two slides.
        case PlayerStateType::eStand:
            return m_isStanding && IsNear(figure);
        default:
            return false;
    }
}

}  // namespace hc
