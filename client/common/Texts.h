// Texts for players by their key, and the small conversions between texts and numbers that screens and scripts share.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "schema/Namespaces.h"
#include "stage/maths/Vector.h"

namespace zarn::proto::msg {
enum class ErrorID : int32_t;
}

namespace hc {

class DirtyWordFilter;

namespace CommonFunction {

// --- in the player's language; a backslash and an n become a line break
std::string GetConstString(std::string_view key);
// The same, also while the version is checked.
std::string GetLanguageTextString(std::string_view key);
std::string GetLanguageAtlas();
std::string GetErrorMessage(msg::ErrorID code);

// Without line feeds, and with asterisks for forbidden words.
std::string FilterDirtyWordFilter(std::string_view text, bool extended);
// Made from the table when it is first asked for.
DirtyWordFilter& dirtyWordFilter();

// The two halves of a quality's name: "BLUE" and "plus" for "blue_Plus". The first throws RangeError when it is short.
std::string GetQualityString(std::string_view text);
std::string GetQualitySymbolString(std::string_view text);
// At each carriage return and each line feed: so CR LF leaves an empty piece.
std::vector<std::string> SplitLines(std::string_view text);
// The lowest first, filled up with zeros to `count`.
std::vector<uint32_t> GetDigits(uint32_t number, uint32_t count);
bool isEmail(std::string_view text);

}  // namespace CommonFunction

namespace GameUtils {

// In units of UTF-16, as servers count.
int32_t GetStringLength(std::string_view text);
// Empty, or "0".
bool CheckStringInvalid(std::string_view text);

// 0 for what is no number.
float String2Float(std::string_view text);
// These throw FormatError for a piece that is no number.
std::vector<float> String2FloatList(std::string_view text, char separator);
std::vector<int32_t> String2IntList(std::string_view text, char separator);
// Zero unless there are just as many numbers.
Vector2 String2Vector2(std::string_view text, char separator);
Vector3 String2Vector3(std::string_view text, char separator);
std::string Vector22String(Vector2 vector, char separator);
std::string Vector32String(const Vector3& vector, char separator);

}  // namespace GameUtils

}  // namespace hc
