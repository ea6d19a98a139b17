// Registers the first scenes' components for reflection, so that the scenes' XML templates can use them by name.
#pragma once

namespace hc {

void DescribeFirstScenes();

}  // namespace hc
