/*
 * Keeps the state and the timer of one buff and tells the player's listeners when the state
 * changes. An expired timer and a request for None both end in Reset.
 */
#include "matchcore/players/SkillBuff.h"

#include "base/Debug.h"
#include "matchcore/players/Player.h"

namespace hc {

using IM::Number;

void SkillBuff::UpdateTime(Number ftime) {
    // InActive buffs age too.
    if (m_type == Type::Permanent || m_buffState == BState::None) return;
    m_time += ftime;
    // The comparison is strict: with a duration of 3 and steps of 1, the buff survives the third
    // step and ends on the fourth.
    if (m_time > m_duration) SetState(BState::None);
}

void SkillBuff::Reset() {
    m_buffState = BState::None;
    m_duration = m_time = Number::zero;
    m_player.Notify(&IPlayerListener::OnBuffStateChanged, this);
}

void SkillBuff::SetState(BState state) {
    if (state == BState::None) {
        Reset();
        return;
    }
    m_buffState = state;
    m_player.Notify(&IPlayerListener::OnBuffStateChanged, this);
}

void SkillBuff::SetState(BState state, Number duration) {
    if (duration <= Number::zero) {
        Debug::LogError("设置时间小于0为无效操作");
    } else if (state == BState::None) {
        Debug::LogError("如果想设置None状态，请使用另一个接口SetState(BState state)");
    } else {
        m_duration = duration;
        // Set before SetState, so that listeners already see the full remaining time.
        m_time = Number::zero;
        SetState(state);
    }
}

void SkillBuff::SetDuration(Number time) {
    if (m_buffState == BState::None) {
        Debug::LogError("BUFF不存在的情况下,设置Buff持续时间为无效操作！");
        return;
    }
    m_duration = time;
    m_time = Number::zero;
}

}  // namespace hc
