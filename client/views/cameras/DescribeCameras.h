// Registers the cameras and the components of shows for reflection, so that XML templates can use them by name.
#pragma once

namespace hc {

void DescribeCameras();

}  // namespace hc
