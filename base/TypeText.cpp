#include "base/TypeText.h"

namespace hc {

void ThrowNoMember(std::string_view text) {
    throw FormatError(Format("There is no member \"{0}\"", text));
}

}  // namespace hc
