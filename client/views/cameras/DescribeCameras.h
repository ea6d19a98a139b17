// Makes the cameras and the markers of shows known by name, to templates.
#pragma once

namespace hc {

void DescribeCameras();

}  // namespace hc
