// The direction and the button that a person holds. Clients send only changes, so a server keeps this for each player
// and copies it into every turn. A press that is released before the next turn is still part of that turn, unless
// another button is pressed before that turn.
#pragma once

#include "matchcore/terms/TurnInfo.h"

namespace hc {

class HeldInput {
public:
    // Applies a change of direction, button or both. If the direction or the button is Null, that part stays unchanged.
    void Change(TurnInput input) {
        Merge(input.dir, InputDirection::Null, InputDirection::None, m_last.dir, m_now.dir, m_later.dir);
        Merge(input.cmd, Command::Null, Command::None, m_last.cmd, m_now.cmd, m_later.cmd);
    }

    TurnInput TakeTurn() {
        m_last = m_now;
        if (m_later.dir != InputDirection{}) m_now.dir = m_later.dir;
        if (m_later.cmd != Command::Null) m_now.cmd = m_later.cmd;
        m_later = {};
        return m_last;
    }

private:
    template <class T>
    static void Merge(T value, T null, T none, T last, T& now, T& later) {
        if (value == null) return;
        const bool isNew = now != none && now != last;  // not part of any turn yet
        if (value == none && isNew) {
            later = none;
        } else {
            // The new value also replaces a pending release.
            now = value;
            later = {};
        }
    }

    TurnInput m_last;   // input in the last turn
    TurnInput m_now;    // input for the next turn
    TurnInput m_later;  // a release that has to wait for the turn after the next
};

}  // namespace hc
