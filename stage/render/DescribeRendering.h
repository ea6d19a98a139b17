// Makes cameras, lights and renderers known to templates, and defines the tag "MainCamera" and the layer "GUI".
#pragma once

namespace hc {

void DescribeRendering();

}  // namespace hc
