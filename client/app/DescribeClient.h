// Makes every class of the stage and the client known by name, to templates and scripts.
#pragma once

namespace hc {

// Once for the process: descriptions never change.
void DescribeClient();

}  // namespace hc
