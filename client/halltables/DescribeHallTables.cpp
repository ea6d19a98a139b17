/*
 * Runs the three registration groups in turn: goods, growth and progress.
 */
#include "client/halltables/DescribeHallTables.h"

#include "client/halltables/DescribeTable.h"

namespace hc {

void DescribeHallTables() {
    DescribeGoodsTables();
    DescribeGrowthTables();
    DescribeProgressTables();
}

}  // namespace hc
