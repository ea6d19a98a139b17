// Makes the previews of models known by name, to templates and scripts.
#pragma once

namespace hc {

void DescribePreview();

}  // namespace hc
