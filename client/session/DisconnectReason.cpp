/*
 * Turns a text key, an error or a logout type into the words for the player and the target of the
 * button. The overload for a key looks up the text, and the other two use it once they have chosen
 * a key. Only a repeated login leads to the choice of account.
 */
#include "client/session/DisconnectReason.h"

#include "base/Find.h"
#include "base/Format.h"
#include "client/common/Texts.h"
#include "schema/ids/ErrorID.h"
#include "schema/msg/Enums.h"

namespace hc {

namespace {

using CommonFunction::GetConstString;
using enum msg::ErrorID;

// The text keys of errors whose key differs from the error's name. GetErrorMessage() finds the texts of all other
// errors.
struct ErrorTextKey {
    msg::ErrorID reason;
    const char* key;
};
constexpr ErrorTextKey kErrorTextKeys[] = {
    {LOGIN_SERVER_BUSY, "SERVER_MAINTENANCE"},
    {ACCOUNT_ALREADY_LOGIN, "STR_ACCOUNT_ALREAY_LOGIN"},
    {INVALID_SESSION, "OUT_OF_SESSION"},
    {LOGIN_ANOTHER_PLAYER, "KICK_OFFLINE"},
    {ERROR_CHEAT, "KICK_CHEAT"},
};

}  // namespace

DisconnectReason DisconnectReason::Of(std::string_view key, LogoutTarget target) {
    return {GetConstString(key), target};
}

DisconnectReason DisconnectReason::Of(msg::ErrorID reason) {
    // Null for an error that isn't in the table, which then gets its text from GetErrorMessage().
    const ErrorTextKey* const textKey = FindBy(kErrorTextKeys, &ErrorTextKey::reason, reason);
    return textKey ? Of(textKey->key) : DisconnectReason{CommonFunction::GetErrorMessage(reason)};
}

DisconnectReason DisconnectReason::Of(msg::LogoutType type) {
    if (type == msg::LogoutType::LOGOUT_REPEATED_LOGIN)
        return Of("LOGIN_ANOTHER_DEVICE", LogoutTarget::ToChoiceOfAccount);
    const std::string key = EnumText(type);
    const DisconnectReason end = Of(key);
    // A text equal to its key counts as missing. The player then reads the LOGOUT_UNKNOWN text,
    // with the key filled in.
    return end.words == key ? DisconnectReason{Format(GetConstString("LOGOUT_UNKNOWN"), key)} : end;
}

}  // namespace hc
