// Gives scripts those loads whose result may be of any kind: they get the template, picture or sound itself, or nil.
#pragma once

namespace hc {

void DescribeLoading();

}  // namespace hc
