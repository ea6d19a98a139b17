// Registers the loading functions whose result may be any kind of asset. Scripts get the template, texture or sound
// itself, or nil.
#pragma once

namespace hc {

void DescribeLoading();

}  // namespace hc
