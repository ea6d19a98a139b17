/*
 * Checks the clip data of player animations in two steps. ReadAnimAttr turns a Clip element into
 * an attribute object whose key frames have a type chosen by event id, and PlayerAnimAttribute
 * then finds clips by player state through named families. The second test fills the families by
 * hand, so it needs no XML.
 */
#include "matchcore/config/PlayerAnimAttribute.h"

#include <gtest/gtest.h>

#include "matchcore/config/XmlUtils.h"
#include "tests/config/FakeLoader.h"

namespace hc {
namespace {

TEST(KeyFrameTest, EventIdDeterminesTypeAndParameters) {
    const auto file = LoadXmlConfig(R"(<Clip name="hook" dunkOffSet="x">
        <KeyEvent id="OnShoot" x="9"/>
        <KeyEvent id="Combo" x="4"><Param x="12" y="3"/></KeyEvent>
        <KeyEvent id="Combo" x="5"><Param x="13" y="4"/></KeyEvent>
        <KeyEvent id="MoveToStartPos" x="1"><Param x="1.5"/></KeyEvent>
        <KeyEvent id="RotateToAngle" x="0"><Param x="90"/><WorldSpace x="0.5"/></KeyEvent>
        <KeyEvent id="RotateToBasket" x="15"/>
        <KeyEvent id="blockable" x="2"/></Clip>)");
    const auto clip = ReadAnimAttr(file.document_element());
    EXPECT_EQ(clip->strAnim, Name("hook"));
    // The offset "x" is not a number and reads as zero without an exception.
    EXPECT_EQ(clip->dunkOffSet, IM::Number::zero);
    EXPECT_EQ(clip->keyFrame.size(), 7u);
    EXPECT_EQ(clip->GetKeyFrame(Name("OnShoot"))->frame, 9);
    EXPECT_EQ(clip->GetKeyFrame(Name("OnDunk")), nullptr);
    // Of the two Combo events the first is returned, so 12 and 3 are expected rather than 13 and
    // 4.
    EXPECT_EQ(clip->Get<KeyFrame_Combo>()->blockFrame, 12);
    EXPECT_EQ(clip->Get<KeyFrame_Combo>()->blockableId, 3);
    EXPECT_EQ(clip->Get<KeyFrame_MoveToStartPos>()->toBasketOffset.x, IM::Number::Parts(1, 500));
    EXPECT_EQ(clip->Get<KeyFrame_RotateToAngle>()->angle, IM::Number::FromInt(90));
    EXPECT_FALSE(clip->Get<KeyFrame_RotateToAngle>()->bWorld);
    // This event has no Param, so its type falls back to 1. The blockable event below likewise
    // gets block frame 0.
    EXPECT_EQ(clip->Get<KeyFrame_RotateToBasket>()->rot_type, 1);
    EXPECT_EQ(clip->Get<KeyFrame_Blockable>()->blockFrame, 0);
    // Frame 15 divided by a rate of 30 is 0.5. As raw 512 this means 1024 raw units to a whole.
    EXPECT_EQ(clip->Get<KeyFrame_RotateToBasket>()->TimeAt(IM::Number::FromInt(30)).raw, 512);

    // Unlike the bad offset above, an event that has only an id makes the read throw.
    EXPECT_THROW(ReadAnimAttr(LoadXmlConfig("<Clip><KeyEvent id=\"a\"/></Clip>").document_element()), FormatError);
}

TEST(PlayerAnimAttributeTest, StatesFindTheClipsOfTheirFamilies) {
    // The families hold pointers to these clips, so the clips are declared first and outlive the
    // player.
    const AnimAttr near, far, rebound;
    PlayerAnimAttribute player;
    player.FindFamily("Layup_Near")->InsertUnique(Name("near"), &near);
    player.FindFamily("Layup_Far")->InsertUnique(Name("far"), &far);
    player.FindFamily("Rebound")->InsertUnique(Name("rebound"), &rebound);
    EXPECT_EQ(player.FindFamily("Nothing"), nullptr);

    EXPECT_EQ(player.GetAnimAttrById(PlayerStateType::eLayup, Name("far")), &far);
    EXPECT_EQ(player.GetAnimAttrById(PlayerStateType::eLayup, Name("rebound")), nullptr);
    EXPECT_EQ(player.GetAnimAttrById(PlayerStateType::eRebound, Name("rebound")), &rebound);
    // The layup state covers two families, and their clips come in the order near, far. For
    // rebounds the list is empty although the lookup by id finds a clip.
    EXPECT_EQ(player.GetAnimAttr(PlayerStateType::eLayup), (std::vector{&near, &far}));
    EXPECT_TRUE(player.GetAnimAttr(PlayerStateType::eRebound).empty());

    FakeLoader log;
    EXPECT_EQ(player.GetAnimAttrById(PlayerStateType::eStand, Name("near")), nullptr);
    EXPECT_EQ(log.errors(), std::vector<std::string>{"Unable to find state mapping:eStand"});
}

}  // namespace
}  // namespace hc
