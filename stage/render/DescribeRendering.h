// Registers cameras, lights and renderers for reflection, so that XML templates and scripts can use them by name.
// Also defines the tag "MainCamera" and the layer "GUI".
#pragma once

namespace hc {

void DescribeRendering();

}  // namespace hc
