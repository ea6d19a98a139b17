/*
 * Tests how message ids lead to the descriptions of their records, how enumerators convert to and
 * from names, and how text columns fill the fields of configuration records. BodyName() joins the
 * first two: it looks up an id by its name and returns the name of its record, or an empty text if
 * it has none.
 */
#include "schema/Bodies.h"

#include <gtest/gtest.h>

#include "base/EnumNames.h"
#include "schema/Namespaces.h"
#include "schema/codec/Columns.h"
#include "schema/codec/RecordInfo.h"
#include "schema/config/Career.h"
#include "schema/config/Rankings.h"
#include "schema/ids/ErrorID.h"
#include "schema/ids/MsgID.h"

namespace hc {
namespace {

std::string BodyName(std::string_view id) {
    // The result of EnumValue() is dereferenced unchecked, so the name must be an existing id.
    const RecordInfo* body = BodyOf(*EnumValue<msg::MsgID>(id));
    return body ? std::string(body->name) : "";
}

TEST(Bodies, AreFoundById) {
    // The usual rule is the id without its "ID". The pairs below deviate from it, including the
    // spelling "Radom".
    EXPECT_EQ(BodyName("ExitGameReqID"), "ExitGameReq");
    EXPECT_EQ(BodyName("BeginGuideReqID"), "BeginGuideModuleReq");
    EXPECT_EQ(BodyName("BeginGuideRespID"), "BeginGuideModuleResp");
    EXPECT_EQ(BodyName("EndGuideReqID"), "EndGuideModuleReq");
    EXPECT_EQ(BodyName("EndGuideRespID"), "EndGuideModuleResp");
    EXPECT_EQ(BodyName("RefreshQualifyingNewInfoID"), "QualifyingNewInfo");
    EXPECT_EQ(BodyName("RefreshLadderInfoID"), "PvpLadderInfo");
    EXPECT_EQ(BodyName("BadgeBookRandomReqID"), "BadgeBookRadomReq");
    EXPECT_EQ(BodyName("BadgeBookRandomRespID"), "BadgeBookRadomResp");
    EXPECT_EQ(BodyName("GetTaskAwardReqID"), "GetTaskAward");
    EXPECT_EQ(BodyName("QueryPlayerShowBaseReqID"), "QueryPlayerBaseShowReq");
    EXPECT_EQ(BodyName("JoinRecruitRespID"), "");
    EXPECT_EQ(BodyName("CheatKickOutID"), "");
    // A number without a name can only be passed by a cast. It must give nullptr.
    EXPECT_EQ(BodyOf(static_cast<msg::MsgID>(60000)), nullptr);
}

TEST(Bodies, MessageIdsAndErrorCodesConvertToAndFromNames) {
    const auto ids = EnumTable(msg::MsgID());
    // Lower bounds let the tables grow without breaking the test.
    EXPECT_GE(ids.size(), 678u);
    EXPECT_GE(EnumTable(msg::ErrorID()).size(), 316u);
    size_t with_body = 0;
    for (const auto& [id, name] : ids) {
        EXPECT_TRUE(name.ends_with("ID")) << name;
        with_body += BodyOf(id) != nullptr;
    }
    // At least 454 ids are named after their message, as "ExitGameReqID" is after "ExitGameReq". 19 have another name.
    EXPECT_GE(with_body, 473u);
    EXPECT_EQ(static_cast<int>(*EnumValue<msg::MsgID>("BeginGuideReqID")), 4864);
    EXPECT_EQ(EnumName(msg::ErrorID::UNKNOW_ERROR), "UNKNOW_ERROR");
}

TEST(Columns, FillTheFieldOfTheirName) {
    cfg::ChapterConfig chapter;
    EXPECT_TRUE(SetColumn(chapter, "id", "12"));
    EXPECT_TRUE(SetColumn(chapter, "name", " First "));
    // The result tells whether the column exists, not whether its text is a number: "x" returns
    // true and leaves 0. Names are case-sensitive, so "ID" is refused and id stays 12.
    EXPECT_TRUE(SetColumn(chapter, "unlock_level", "x"));
    EXPECT_FALSE(SetColumn(chapter, "ID", "13"));
    EXPECT_EQ(chapter.id, 12u);
    EXPECT_EQ(chapter.name, " First ");
    EXPECT_EQ(chapter.unlock_level, 0u);

    cfg::QualifyingNewerConfig grade;
    EXPECT_TRUE(SetColumn(grade, "beyond_percent", "12.5"));
    EXPECT_EQ(grade.beyond_percent, 12.5f);
}

}  // namespace
}  // namespace hc
