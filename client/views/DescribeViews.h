// Registers this module's classes for reflection, so that XML templates and scripts can use them by name.
// DescribePreview() does this for the classes in preview/.
#pragma once

namespace hc {

void DescribeViews();

}  // namespace hc
