// Attributes that the match engine reads, by their symbols in the table AttrName. The list isn't complete: a block
// also reads the attribute anti_block.
#pragma once

#include "base/Name.h"

namespace hc {

struct AttrSymbol {
    static inline const Name speed{"speed"};
    static inline const Name ph{"ph"};  // stamina
    static inline const Name strength{"strength"};
    static inline const Name jump{"jump"};
    static inline const Name control{"control"};
    static inline const Name shoot_near{"shoot_near"};
    static inline const Name shoot_middle{"shoot_middle"};
    static inline const Name shoot_far{"shoot_far"};
    static inline const Name shoot_far_dist{"shoot_far_dist"};
    static inline const Name layup{"layup"};
    static inline const Name dunk{"dunk"};
    static inline const Name pass{"pass"};
    static inline const Name rebound{"rebound"};
    static inline const Name block{"block"};
    static inline const Name steal{"steal"};
    static inline const Name disturb{"disturb"};
    static inline const Name anti_disturb{"anti_disturb"};
};

}  // namespace hc
