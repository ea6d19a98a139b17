// Names of the key frames at which an action takes effect, such as the release of a shot.
#pragma once

#include "base/Name.h"

namespace hc {

inline const Name kOnBlock{"OnBlock"};
inline const Name kOnCatch{"OnCatch"};
inline const Name kOnCatchBall{"OnCatchBall"};
inline const Name kOnDunk{"OnDunk"};
inline const Name kOnLayupShot{"OnLayupShot"};
inline const Name kOnLeaveGround{"OnLeaveGround"};
inline const Name kOnPass{"OnPass"};
inline const Name kOnPassBall{"OnPassBall"};
inline const Name kOnPickUp{"OnPickUp"};
inline const Name kOnPrepareToShoot{"OnPrepareToShoot"};
inline const Name kOnRebound{"OnRebound"};
inline const Name kOnShoot{"OnShoot"};

}  // namespace hc
