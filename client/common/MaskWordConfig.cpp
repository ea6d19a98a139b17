#include "client/common/MaskWordConfig.h"

#include "client/common/Texts.h"

namespace hc {

MaskWordConfig::MaskWordConfig() {
    RegisterFile(name, [this](std::string_view text) { ReadConfig(text); });
}

void MaskWordConfig::ReadConfig(std::string_view text) {
    allMaskWord = CommonFunction::SplitLines(text);
    std::erase(allMaskWord, "");
}

}  // namespace hc
