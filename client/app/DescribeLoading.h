// Registers the loading functions that can return any type of asset. Scripts don't get the C++ class Asset, but the
// object of the loaded XML template, the texture or the sound itself. If the asset is missing, they get nil.
#pragma once

namespace hc {

void DescribeLoading();

}  // namespace hc
