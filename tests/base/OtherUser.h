// While this object exists, this process may not use files that only their owner may use, even if root runs the tests.
#pragma once

#include <unistd.h>

#include <cstdlib>

#include "base/Errors.h"

namespace hc {

class OtherUser {
public:
    OtherUser() {
        if (geteuid() == 0 && seteuid(kNobody) != 0) throw Error("Can't change the user.");
    }
    ~OtherUser() {
        if (getuid() == 0 && seteuid(0) != 0) std::abort();
    }
    OtherUser(const OtherUser&) = delete;
    OtherUser& operator=(const OtherUser&) = delete;

private:
    static constexpr uid_t kNobody = 65534;
};

}  // namespace hc
