// Registers the previews of models for reflection, so that XML templates and scripts can use them by name.
#pragma once

namespace hc {

void DescribePreview();

}  // namespace hc
