// The time window in which a player's action can be blocked. The player's state reads the window from its clip, and
// then passes the clip's current time to Update(). Leaving the state closes the window.
#pragma once

#include "matchcore/fixmath/Number.h"

namespace hc {

struct AnimAttr;

class Blockable {
public:
    // Reads the window from the clip's "blockable" key frame. Without one it stays closed. The window is moved
    // `beginFrameOffset` frames towards the start of the clip.
    void Init(const AnimAttr* animAttr, IM::Number framerate, int beginFrameOffset = 0);
    void Update(IM::Number fCurTime) { m_fCurTime = fCurTime; }
    void Clear() { *this = Blockable(); }

    bool blockable() const { return m_fBlockableBeginTime < m_fCurTime && m_fCurTime < m_fBlockableEndTime; }
    bool tooEarly() const { return m_fCurTime <= m_fBlockableBeginTime; }
    bool tooLate() const { return m_fCurTime >= m_fBlockableEndTime; }

    IM::Number m_fBlockableBeginTime;
    IM::Number m_fBlockableEndTime;
    IM::Number m_fCurTime;
};

}  // namespace hc
