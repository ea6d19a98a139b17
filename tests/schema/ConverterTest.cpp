/*
 * Converts message and configuration records to their core counterparts and back, and checks what
 * survives. The round trips compare encoded bytes, so one comparison covers whatever the codec
 * writes. Other cases look at single values: fields that are missing, attributes that turn from a
 * list into a map, and enumerators whose names differ on the two sides.
 */
#include "schema/Converter.h"

#include <gtest/gtest.h>

#include "base/Errors.h"
#include "schema/Namespaces.h"
#include "schema/codec/Codec.h"
#include "schema/codec/RecordInfo.h"
#include "schema/config/Match.h"
#include "schema/core/MatchData.h"
#include "schema/core/NpcConfig.h"
#include "schema/core/Trace.h"
#include "schema/msg/MatchData.h"
#include "schema/msg/MatchTrace.h"
#include "tests/schema/RecordFiller.h"

namespace hc {
namespace {

using core::conv::Converter;

TEST(Converter, PreservesFieldsInRoundTrip) {
    msg::MatchTraceData trace;
    // The filler sets every field, nested records too, so the loops below may dereference
    // detail_data and badge_info without a check.
    RecordFiller(3).Fill(msg::MatchTraceData::Description, &trace);
    for (auto& player : trace.detail_data->role_players) {
        for (auto& book : player.badge_info->badge_book) {
            // The engine's own record has no level for a slot, so the conversion loses the level.
            for (auto& slot : book.slot_list) slot.level = 0;
        }
    }
    EXPECT_EQ(Encode(Converter::ToOrigin(Converter::ToCore(trace))), Encode(trace));
}

TEST(Converter, MissingOptionalFieldsStayMissing) {
    const core::PlayerData player = Converter::ToCore(msg::PlayerData{.name = "Ann"});
    EXPECT_EQ(player.name, "Ann");
    EXPECT_FALSE(player.badge_info);
    // Shows the other direction: a core record that nobody has filled must not produce an acc_id.
    EXPECT_FALSE(Converter::ToOrigin(core::PlayerMatchData{}).acc_id);
}

TEST(Converter, ExtraAttributesBecomeMapInSameOrder) {
    msg::RoleInfoCore role{.ext_attrs = {{.id = 3, .value = 10}, {.id = 1, .value = 20}}};
    const core::RoleInfoCore twin = Converter::ToCore(role);
    EXPECT_EQ(*twin.ext_attrs.Find(1), 20u);
    EXPECT_EQ(Encode(Converter::ToOrigin(twin)), Encode(role));

    // Now both attributes have the id 3. A map can hold only one of them, so ToCore must throw
    // instead of dropping a value.
    role.ext_attrs[1].id = 3;
    EXPECT_THROW(Converter::ToCore(role), ArgumentError);
}

TEST(Converter, ConvertsEnumerationsByNumber) {
    // The two enumerators have different names but the same number, and only the number counts.
    EXPECT_EQ(Converter::ToCore(msg::BadgeSlotStatus::UNLOCK), core::BadgeSlotStatus::LOCKED_CANPRE_OPEN);
    EXPECT_EQ(static_cast<int>(Converter::ToOrigin(core::Area::eSpecialPass)), 5);
}

TEST(Converter, CopiesComputerPlayers) {
    cfg::NPCConfig npc{.name = "Bob", .skills = {4, 5}, .attrs = cfg::AttrValueConfig{.steal = 9}};
    const cfg::core::NPCConfig twin = cfg::core::conv::Converter::ToCore(npc);
    EXPECT_EQ(twin.attrs->steal, 9u);
    EXPECT_EQ(Encode(cfg::core::conv::Converter::ToOrigin(twin)), Encode(npc));
    npc.attrs.reset();
    EXPECT_FALSE(cfg::core::conv::Converter::ToCore(npc).attrs);
}

}  // namespace
}  // namespace hc
