#include "base/TypeText.h"

namespace hc {

void ThrowNoMember(std::string_view text) {
    throw FormatError(Format("\"{0}\" is not a value of this enumeration", text));
}

}  // namespace hc
