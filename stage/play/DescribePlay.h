// Makes tweens, clip players and animators known to templates.
#pragma once

namespace hc {

void DescribePlay();

}  // namespace hc
