/*
 * Turns a set of layers into the text of templates and back, by testing or joining the bits of the
 * named layers.
 */
#include "stage/render/LayerMask.h"

#include "base/Text.h"

namespace hc {

std::string TypeText<LayerMask>::Write(const LayerMask& mask) {
    if (mask == LayerMask()) return "all";
    std::string text;
    for (const std::string& name : Layer::Names()) {
        if (mask.Contains(Layer(name))) text += (text.empty() ? "" : " ") + name;
    }
    return text;
}

LayerMask TypeText<LayerMask>::Read(std::string_view text) {
    text = Trim(text);
    if (text == "all") return {};
    // Only a minus at the very start inverts the set, so "-GUI UI" means all layers but these two.
    const bool isAllBut = text.starts_with('-');
    LayerMask mask(0);
    for (const std::string_view word : Split(text, ' ')) {
        const std::string_view name = word.starts_with('-') ? word.substr(1) : word;
        if (!name.empty()) mask = mask | Layer(name);
    }
    return isAllBut ? ~mask : mask;
}

}  // namespace hc
