// Makes spring bones and their colliders known to templates.
#pragma once

namespace hc {

void DescribeFigures();

}  // namespace hc
