// Registers the cameras and the markers of shows for reflection, so that templates can use them by name.
#pragma once

namespace hc {

void DescribeCameras();

}  // namespace hc
