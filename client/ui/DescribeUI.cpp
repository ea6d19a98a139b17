/*
 * Registers the module's classes, one group after the other.
 */
#include "client/ui/DescribeUI.h"

#include "client/ui/widgets/DescribeAnimatedWidgets.h"

namespace hc {

void DescribeUI() {
    DescribeScreens();
    DescribeServices();
    DescribeAnimatedWidgets();
}

}  // namespace hc
