// Makes all test programs draw with Mesa's software renderer, in its usual quality. So a test has the same result on
// every computer.
#include <cstdlib>

namespace {

[[maybe_unused]] const bool kIsChosen = [] {
    setenv("LIBGL_ALWAYS_SOFTWARE", "1", 1);
    unsetenv("HALFCOURT_QUALITY");
    return true;
}();

}  // namespace
