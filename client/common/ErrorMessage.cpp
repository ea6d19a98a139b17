/*
 * Turns an error code into a text in the player's language in two steps: the code is mapped to a
 * key, and CommonFunction::GetConstString() looks that key up. For one list of codes the key is
 * the code's own name, for the other it is written beside the code.
 */
#include "client/common/ErrorMessage.h"

#include <algorithm>

#include "base/EnumNames.h"
#include "client/common/Texts.h"

namespace hc {

namespace {

using enum msg::ErrorID;

// Error codes whose name is also the key of their text.
// clang-format off
constexpr msg::ErrorID kNamed[] = {
    LOGIN_ACCESS_TOKEN_FAILED, INVALID_SIGNATURE, REACH_MAX, NOT_ENOUGH_MONEY, NOT_ENOUGH_DIAMOND, NOT_ENOUGH_STUFF,
    APPEND_SIGN_COST_FAILED, ROLE_NOT_ALLOWED_TO_BUY, CANNOT_COMPOSITE_GOODS, SKILL_SLOT_LOCK, SKILL_SLOT_UNLOCK,
    SKILL_SLOT_FILLED, SKILL_SLOT_UNFILLED, SKILL_EQUIPED, SKILL_UNEQUIPED, NEED_GROUP_MATCH, GRADE_LIMIT,
    NEED_THREE_TEAM, INVITE_LIMIT, REACH_FRIENDS_MAX, REACH_BLACK_LIST_MAX, ALREADY_PRESEND_FRIEND,
    ALREADY_GET_GIFT_FRIEND, TARGET_NOT_FRIEND, TARGET_NOT_BLACKLIST, TARGET_IN_BLACKLIST, TARGET_IN_FRIENDS,
    TARGET_IS_NOT_EXIST, NOT_FRIEND_CAN_PRESENT, TARGET_IN_SEND_APPLY, IN_TARGET_BLACKLIST, FASHION_EQUIP_LIMIT,
    GAME_NOT_OPEN, ACTIVITY_CLOSE, GAME_COMING_END, MATCH_NOT_START, NOT_OWE_TICKET, MATCH_TIMES_FULL,
    MEMBER_MATCH_TIMES_FULL, WORLD_CHANNEL_COOL, CHAT_CHANNEL_LENGTH, INVALID_OPERATION, NOT_CORPS_CAPTAIN,
    UNKNOW_ERROR};
// clang-format on

// Error codes whose text has a key that differs from the code's name.
constexpr std::pair<msg::ErrorID, const char*> kOtherKeys[] = {
    {GOODS_REACH_MAX, "REACH_MAX_GOODSNUM"},
    {ALREADY_MATCHED, "PVP_ALREADY_MATCHED"},
    {NOT_ENOUGH_ROLES, "PVP_NO_ENOUGH_ROLES"},
    {REACH_FRIEND_PRESENT_MAX, "STR_FRIENDS_NOT_GIVE"},
    {REACH_FRIEND_GET_GIFT_MAX, "STR_FRIENDS_NOT_GET"},
    {ROOM_FULL, "ROOM_FULL2"},
    {FASHION_BELONG_LIMITED, "FASHION_BELONG_LIMIED"},
    {WORLD_CHANNEL_TRUMPET, "TRUMPET_REQUIRED"},
};

}  // namespace

// A code belongs in just one of the two lists. kNamed is searched first, so for a code in both
// lists the key in kOtherKeys would have no effect.
std::string ErrorMessage::GetMessage(msg::ErrorID ID) {
    // The name of the enumerator is the key here, so renaming a code in kNamed also changes the
    // key under which its text is looked up.
    if (std::ranges::count(kNamed, ID) > 0) return CommonFunction::GetConstString(EnumText(ID));
    // For example, ROOM_FULL gets the text with the key ROOM_FULL2.
    for (const auto& [code, key] : kOtherKeys) {
        if (code == ID) return CommonFunction::GetConstString(key);
    }
    return {};
}

}  // namespace hc
