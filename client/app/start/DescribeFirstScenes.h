// Makes the components of the first scenes known to their templates.
#pragma once

namespace hc {

void DescribeFirstScenes();

}  // namespace hc
