/*
 * Feeds AnimationSampleManager binary clip files that are built value by value, and checks the
 * resulting clips, their events and the logged errors. The fixture first parses an AnimInfo1
 * table, whose key event for the clip "shot" is later merged with the events of the binary file.
 * The bytes must come in the order in which they are read: the number of clips, then for each clip
 * its head, its samples, the number of events and the events.
 */
#include "matchcore/config/AnimationSampleManager.h"

#include <gtest/gtest.h>

#include "matchcore/config/GameMatchConfig.h"
#include "tests/config/FakeLoader.h"

namespace hc {
namespace {

using Errors = std::vector<std::string>;

// Writes a clip file value by value.
struct Bytes {
    std::string text;

    // Appends the lowest byte first. The cast to uint64_t extends the sign, so a negative value
    // keeps its two's complement bytes: an int32_t of -1 becomes four bytes of 0xFF.
    template <class T>
    Bytes& Put(T value) {
        for (size_t i = 0; i < sizeof(T); ++i) text += static_cast<char>(static_cast<uint64_t>(value) >> (8 * i));
        return *this;
    }
    // Writes the length in groups of seven bits, lowest group first, with the high bit set on all
    // bytes but the last. A length of 200 becomes 0xC8 0x01.
    Bytes& Text(std::string_view value) {
        size_t length = value.size();
        for (; length >= 0x80; length >>= 7) text += static_cast<char>(length | 0x80);
        text += static_cast<char>(length);
        text += value;
        return *this;
    }
    // Writes the head of a clip that plays once, at 30 frames a second.
    Bytes& Clip(std::string_view name, int32_t samples) {
        return Text(name).Put<int16_t>(1).Put<int32_t>(30 * 1024).Put(samples);
    }
    // Writes a sample with one node, by default the ball, at (raw, 0, 0) and without an angle.
    Bytes& Sample(int32_t time, int32_t raw, int16_t node = 2) {
        Put(time).Put<int32_t>(1).Put(node).Put<uint8_t>(1);
        return Put(raw).Put<int32_t>(0).Put<int32_t>(0);
    }
};

class ClipFileTest : public testing::Test {
protected:
    // GameMatchConfig comes first, because tables are parsed in this order and the clips need its
    // key events.
    ClipFileTest() { files.Register<GameMatchConfig, AnimationSampleManager>(); }
    // Runs before the member files is destroyed, so the manager doesn't outlive the loader that it
    // was initialized with.
    ~ClipFileTest() override { ConfigManager::Destroy(); }

    static constexpr core::BodyType kNormal = core::BodyType::BT_NORMAL;
    FakeLoader files = {{"AnimInfo1",
                         "<Root><AnimAttribute><Shoot><Clip name=\"shot\"><KeyEvent id=\"RotateToBasket\" x=\"15\"/>"
                         "</Clip></Shoot></AnimAttribute></Root>"}};

    AnimationSampleManager& clips() { return *AnimationSampleManager::Instance(); }
};

TEST_F(ClipFileTest, ClipsHaveNodesAndEventsInTheOrderOfTime) {
    Bytes file;
    file.Put<int32_t>(1).Clip("shot", 2);
    file.Put<int32_t>(0).Put<int32_t>(0);                                     // a sample without nodes
    file.Put<int32_t>(1024).Put<int32_t>(2).Put<int16_t>(0).Put<uint8_t>(0);  // a node without position and angle
    file.Put<int16_t>(1).Put<uint8_t>(2).Put<int32_t>(90 * 1024);             // a node with only an angle
    file.Put<int32_t>(2);                                                     // number of events
    // The byte 5 announces an int and a number in steps of 1/1024, so 512 is read as 0.5. The byte
    // 2 in the next event announces a text. The later event is written first, so the order
    // expected below needs sorting.
    file.Put<int32_t>(900).Text("OnGround").Put<uint8_t>(5).Put<int32_t>(7).Put<int32_t>(512);
    file.Put<int32_t>(100).Text("OnBeginShoot").Put<uint8_t>(2).Text("14");

    clips().ReadConfigB(0, file.text);
    // The look-up ignores the suffix "_mixing" and finds the clip "shot".
    const AnimData* clip = clips().GetAnimData(kNormal, Name("shot_mixing"));
    ASSERT_NE(clip, nullptr);
    // The duration is the time of the last sample, here 1024 steps of 1/1024.
    EXPECT_EQ(clip->duration, IM::Number::one);
    EXPECT_EQ(clip->wrapMode, AnimationWrapMode::Once);
    EXPECT_EQ(clip->sampleDatas[1].node(SampleNode::RHand).horiAngle, IM::Number::FromInt(90));
    EXPECT_EQ(clip->sampleDatas[1].node(SampleNode::RHand).position, IM::Vector3::zero);

    Errors events;
    for (const AnimEventData& event : clip->eventDatas) {
        events.push_back(Format("{0} {1} {2} {3} {4}", event.time.raw, event.funcName, event.stringParameter,
                                event.intParameter, event.floatParameter));
    }
    // RotateToBasket comes from the XML. Its frame 15 at 30 frames a second is 0.5 seconds, or 512
    // steps, which puts it between the two events of the file.
    EXPECT_EQ(events, (Errors{"100 OnBeginShoot 14 0 0", "512 RotateToBasket  0 0", "900 OnGround  7 0.5"}));
    const auto* turn = dynamic_cast<const KeyFrame_RotateToBasket*>(clip->eventDatas[1].objParameter);
    ASSERT_NE(turn, nullptr);
    EXPECT_EQ(turn->frameRate, IM::Number::FromInt(30));
    EXPECT_EQ(turn->rot_type, 1);
}

TEST_F(ClipFileTest, InvalidClipIsSkippedAndTruncatedFileKeepsEarlierClips) {
    Bytes file;
    file.Put<int32_t>(6);
    file.Clip("good", 1).Sample(5, 1).Put<int32_t>(0);
    // Node 3 doesn't exist. The clip must still be read to its end, or the next one would start at
    // a wrong byte.
    file.Clip("fourHands", 1).Sample(5, 1, 3).Put<int32_t>(0);
    file.Clip("empty", 0).Put<int32_t>(0);
    file.Clip("good", 1).Sample(6, 2).Put<int32_t>(0);
    // A negative number of events counts as none, and the clip is kept.
    file.Clip("alsoGood", 1).Sample(5, 1).Put<int32_t>(-1);
    // The head promises a million samples but one follows, so reading runs past the end and
    // throws.
    file.Clip("cut", 1000000).Sample(5, 1);

    EXPECT_THROW(clips().ReadConfigB(0, file.text), FormatError);
    EXPECT_EQ(files.TakeErrors(),
              (Errors{": clip fourHands is dropped: it has a node that doesn't exist.",
                      ": clip empty is dropped: it has no sample.", "Already have clip data: good"}));
    // A duration of 5 belongs to the first "good". The repeated one would have 6.
    EXPECT_EQ(clips().GetAnimData(kNormal, Name("good"))->duration.raw, 5);
    EXPECT_NE(clips().GetAnimData(kNormal, Name("alsoGood")), nullptr);

    EXPECT_EQ(clips().GetAnimData(kNormal, Name("cut_mixing")), nullptr);
    EXPECT_EQ(clips().GetAnimData(core::BodyType::BT_THIN, Name("good")), nullptr);
    EXPECT_EQ(clips().GetAnimData(core::BodyType::BT_NONE, Name("good")), nullptr);
    EXPECT_EQ(files.errors(), (Errors{"AnimationSampleManager, no animation data for clip: cut",
                                      "AnimationSamplerManager, bodytype input: BT_THIN is out of range",
                                      "AnimationSamplerManager, bodytype input: BT_NONE is out of range"}));
}

TEST_F(ClipFileTest, TruncatedFileThrowsWhereverItEnds) {
    Bytes file;
    file.Put<int32_t>(1).Clip("shot", 1).Sample(5, 1).Put<int32_t>(1);
    file.Put<int32_t>(3).Text(std::string(200, 'x')).Put<uint8_t>(2).Text("14");
    // The loop stops short of the full size, which is valid. The name of 200 characters has two
    // length bytes, so one of the cuts falls between them.
    for (size_t size = 0; size < file.text.size(); ++size) {
        EXPECT_THROW(clips().ReadConfigB(0, std::string_view(file.text).substr(0, size)), FormatError) << size;
    }
    // In each byte of 0xFF the high bit says that the length goes on, so the length of the name
    // never ends.
    EXPECT_THROW(clips().ReadConfigB(0, Bytes().Put<int32_t>(1).Put<uint64_t>(~0ull).text), FormatError);
    clips().ReadConfigB(0, file.text);
    // One event is from the file and the other is RotateToBasket from the XML.
    EXPECT_EQ(clips().GetAnimData(kNormal, Name("shot"))->eventDatas.size(), 2u);
}

}  // namespace
}  // namespace hc
