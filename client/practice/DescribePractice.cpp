#include "client/practice/DescribePractice.h"

namespace hc {

void DescribePractice() {}

}  // namespace hc
