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

// --- texts in the player's language. A "\n" in the table becomes a line break.
std::string GetConstString(std::string_view key);
// Like GetConstString, but also works during the version check.
std::string GetLanguageTextString(std::string_view key);
std::string GetLanguageAtlas();
std::string GetErrorMessage(msg::ErrorID code);

// Removes line feeds, and masks forbidden words with asterisks.
std::string FilterDirtyWordFilter(std::string_view text, bool extended);
// Returns the filter for forbidden words. The first call creates it from the table.
DirtyWordFilter& dirtyWordFilter();

// These split the name of a quality: for "blue_Plus" they return "BLUE" and "plus". GetQualityString throws RangeError
// for fewer than four characters.
std::string GetQualityString(std::string_view text);
std::string GetQualitySymbolString(std::string_view text);
// Splits the text at each carriage return and each line feed, so CR LF results in an additional empty line.
std::vector<std::string> SplitLines(std::string_view text);
// Returns the decimal digits, the ones digit first, padded with zeros to `count`.
std::vector<uint32_t> GetDigits(uint32_t number, uint32_t count);
bool isEmail(std::string_view text);

}  // namespace CommonFunction

namespace GameUtils {

// Returns the length in UTF-16 units, as servers count it.
int32_t GetStringLength(std::string_view text);
// Returns true for an empty text and for "0".
bool CheckStringInvalid(std::string_view text);

// Returns 0 if the text isn't a number.
float String2Float(std::string_view text);
// These throw FormatError if a part isn't a number.
std::vector<float> String2FloatList(std::string_view text, char separator);
std::vector<int32_t> String2IntList(std::string_view text, char separator);
// These return a zero vector unless the text has exactly as many numbers as the vector.
Vector2 String2Vector2(std::string_view text, char separator);
Vector3 String2Vector3(std::string_view text, char separator);
std::string Vector22String(Vector2 vector, char separator);
std::string Vector32String(const Vector3& vector, char separator);

}  // namespace GameUtils

}  // namespace hc
