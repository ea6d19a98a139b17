// Registers this folder's components for reflection. They don't depend on a match, so the tool `gallery` shows them,
// too.
#pragma once

namespace hc {

void DescribeScenery();

}  // namespace hc
