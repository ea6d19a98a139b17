// Makes the components of this folder known by name. They know nothing of a match, so the gallery shows them, too.
#pragma once

namespace hc {

void DescribeScenery();

}  // namespace hc
