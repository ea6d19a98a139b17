// Tests the files that dataforge makes from clips: their bytes, which are the same on every machine, and reported
// faults.
#include "tools/dataforge/ClipFiles.h"

#include <gtest/gtest.h>

#include "base/Errors.h"

namespace hc {
namespace {

// Only the test of the animation info uses these lines. Of the two numbers for RunSpeed, it looks
// for the first, 4.1, as WithoutBall.
constexpr const char* SPEEDS =
    "speed RunSpeed 4.1 3.9\nspeed RushSpeed 5 4.5\nspeed DefenseSpeed 3\n"
    "speed BackToBackRunSpeed 1\nspeed TurningSpeed 12\nspeed PassBallSpeed 10\n";

// The name test.clip has no file behind it. It comes back in front of the line number in reading
// errors, which ReadingErrorsNameTheLine checks.
pose::ClipReader Read(std::string_view text) {
    pose::ClipReader reader;
    reader.ReadText("test.clip", text);
    return reader;
}

// The temporary reader lives until the whole return expression is done, so its clips stay valid
// while the bytes are made.
std::string Samples(std::string_view text) {
    return MakeClipSamples(Read(text).clips(), pose::Body::normal);
}

// Reads the little-endian number at an offset of the file.
int32_t Int32At(const std::string& bytes, size_t at) {
    uint32_t value = 0;
    // Goes from the highest byte, at + 3, down to the lowest, so 66 00 00 00 gives 102. The cast
    // to uint8_t keeps bytes from 0x80 on from being extended with their sign, and at() throws if
    // the file is too short.
    for (size_t i = 4; i-- > 0;) value = value << 8 | static_cast<uint8_t>(bytes.at(at + i));
    return static_cast<int32_t>(value);
}

TEST(ClipFiles, SamplesAreWrittenInEngineFormat) {
    const std::string bytes = Samples(
        "clip hop once 3\n"
        "3 root 0.5 1 90 rhand 0 0 0.4\n"
        "event 3 OnSteal now\n");
    // The file has one clip. It plays once, at 30 frames a second, and has 3 samples.
    const std::string start("\x01\0\0\0\x03hop\x01\0\0\x78\0\0\x03\0\0\0", 18);
    // The length 18 is given explicitly because a plain C string would end at the first zero byte.
    // The frame rate is in steps of 1/1024 too: 30 * 1024 = 0x7800, stored as 00 78 00 00 just
    // before the number of samples.
    EXPECT_EQ(bytes.substr(0, 18), start);

    // Time and frame take 8 bytes, the root 3 bytes and four numbers, and two more entries 3 bytes
    // and three numbers each: 8 + 19 + 30 = 57. The last of the three samples thus begins at 18 +
    // 2 * 57 = 132.
    constexpr size_t SAMPLE = 8 + (3 + 16) + 2 * (3 + 12);
    const size_t last = 18 + 2 * SAMPLE;
    EXPECT_EQ(Int32At(bytes, last), 102);  // frame 3, at 30 frames a second: 0.1 s in steps of 1/1024
    EXPECT_EQ(Int32At(bytes, last + 4), 3);
    EXPECT_EQ(bytes.substr(last + 8, 3), std::string("\0\0\x03", 3));  // the root, with position and angle
    // The 0.5 and 1 of the clip's root become the first and third numbers, 512 and 1024, with a 0
    // between them.
    EXPECT_EQ(Int32At(bytes, last + 11), 512);
    EXPECT_EQ(Int32At(bytes, last + 15), 0);
    EXPECT_EQ(Int32At(bytes, last + 19), 1024);
    EXPECT_EQ(Int32At(bytes, last + 23), 90 * 1024);

    // The hand is 0.4 m in front of the shoulders. The second coordinate points back, the third up.
    EXPECT_EQ(bytes.substr(last + 27, 3), std::string("\x01\0\x01", 3));
    EXPECT_NEAR(Int32At(bytes, last + 30), 0, 1);
    // In front means a negative second coordinate: -0.4 * 1024 = -409.6. The height below may
    // differ by 20 steps, which is about 2 cm.
    EXPECT_NEAR(Int32At(bytes, last + 34), -410, 2);
    EXPECT_NEAR(Int32At(bytes, last + 38), 1.39 * 1024, 20);

    const std::string event("\x01\0\0\0\x66\0\0\0\x07OnSteal\x02\x03now", 21);
    // No length is passed to substr, so this also checks that nothing follows the event. Its time,
    // 0x66 = 102, equals that of the sample at frame 3, and a length byte precedes each text.
    EXPECT_EQ(bytes.substr(last + SAMPLE), event);
}

// Every compiler, optimisation level and machine must produce this hash. A change of the skeleton changes it.
TEST(ClipFiles, BytesAreTheSameEverywhere) {
    const std::string bytes = Samples(
        "pose low\n hips 0 -0.3 -0.1 tilt 33 7 -21 spine 12 5 9 hold 0.1 -0.2 0.3 rfoot 0.2 0 0.1 rtoes 17 11\n"
        "clip jump once 40\n 0 low\n 11 root 0.1 0.7 33 rhand 0.2 0.5 0.1 relbow 23\n 30 low\n jump 9 27 0.7\n"
        "ball both 0..8 floor 13 0.1 0.2 left 17..40\n"
        "clip other of jump 37 mirrored\n");
    // This is the 32-bit FNV-1a hash. Unsigned arithmetic wraps in a defined way, and the cast to
    // uint8_t removes the difference between platforms with signed and unsigned char.
    uint32_t hash = 2166136261u;
    for (const char c : bytes) hash = (hash ^ static_cast<uint8_t>(c)) * 16777619u;
    EXPECT_EQ(hash, 1765515005u);
}

TEST(ClipFiles, AnimInfoHoldsSpeedsAndKeyFrames) {
    const auto reader = Read(std::string(SPEEDS) +
                             "clip slam once 30\nfamily Dunk_Near\ndunkOffSet 8\n"
                             "0 rhand 0.2 0.3 0.4 rpalm 0 1 0\nmark 12 OnDunk\nmark 12 Root2BallOffSet\n"
                             "mark 3 RotateToBasket 1 6\nmark 5 Combo 10 2\n");
    const std::string text = MakeAnimInfo(reader, pose::Body::normal);
    // The numbers of a mark are spread over elements: RotateToBasket 1 6 gives RotateType 1 and
    // Duration 6, while Combo 10 2 gives one Param with x and y.
    for (const char* line : {
             "<WithoutBall>4.1</WithoutBall>", "<TurningSpeed x=\"12\" />", "<Dunk_Near>",
             "<Clip name=\"slam\" dunkOffSet=\"8\">", "<KeyEvent id=\"OnDunk\" x=\"12\" />", "<RotateType x=\"1\" />",
             "<Duration x=\"6\" />", "<Param x=\"10\" y=\"2\" />",
             "<Param x=\"-0.",  // the ball is in front of the root
         }) {
        EXPECT_NE(text.find(line), std::string::npos) << line << "\n" << text;
    }
}

TEST(ClipFiles, ArchBendsVisibleBodyButDoesntChangeSamples) {
    const std::string plain = "clip leap once 30\n0 rhand 0.2 0.4 0\njump 2 18 1\nball right 0..18\n";
    // The arch is given in groups of three that begin with a frame. The middle group, 10 0.1 30,
    // makes the distance from chest to foot 1.1 times as long at frame 10, and the zeros at frame
    // 18 must leave no trace of it.
    const std::string arched = plain + "arch 2 0 0  10 0.1 30  18 0 0\n";
    EXPECT_EQ(Samples(arched), Samples(plain));

    const auto chestToFoot = [](const std::string& text, int frame) {
        const pose::ClipReader reader = Read(text);
        const pose::Figure figure = pose::Motion(reader.clips().front(), pose::Body::normal).At(frame);
        return figure[pose::Bone::LFoot].position - figure[pose::Bone::Spine2].position;
    };
    EXPECT_NEAR(Length(chestToFoot(arched, 10)) / Length(chestToFoot(plain, 10)), 1.1, 0.01);
    EXPECT_LT(chestToFoot(arched, 10).z, -0.5);
    EXPECT_EQ(Length(chestToFoot(arched, 18) - chestToFoot(plain, 18)), 0);
}

TEST(ClipFiles, InvalidClipsAreReported) {
    constexpr struct {
        const char* lines;
        const char* fault;
    } CASES[] = {
        {"clip a loop 20\nevent 19 OnStep", "OnStep at frame 19 must be between 0 and 18"},
        {"clip a once 20\nfamily Pass\nmark 15 OnPass", "OnPass at frame 15 must be between 0 and 9"},
        {"clip a once 20\njump 2 14 0.4", "The landing at frame 14"},
        {"clip a once 20\nfamily Pass\nmark 5 OnPas", "the engine has no mark OnPas"},
        {"clip a once 20\nfamily Shoot\nmark 5 blockable", "the mark blockable takes 1 numbers"},
        {"clip a once 20\nmark 5 OnPass", "needs a family"},
        {"clip a once 20\nfamily Pas", "the engine has no family Pas"},
        {"clip a once 20\nfamily Shoot\nmark 9 OnShoot\nevent 5 OnPrepareToShoot", "after it OnBeginShoot"},
        {"clip a once 20\nfamily Layup_Near\nmark 4 OnLeaveGround\nmark 9 OnLayupShot 0.5\nmark 4 MoveToStartPos 1\n"
         "4 root 0 0 0\n9 root 0 1 0",
         "MoveToStartPos must be 1.5"},
        {"clip a once 20\n0 root 0 1 0", "the root must begin at 0 0 0"},
    };
    for (const auto& wrong : CASES) {
        const auto faults = FindClipFaults(Read(wrong.lines).clips());
        // Each case must have exactly one fault, so the rest of its clip has to be valid. ASSERT
        // leaves the test here, because faults[0] mustn't be read from an empty list.
        ASSERT_EQ(faults.size(), 1u) << wrong.lines;
        EXPECT_NE(faults[0].find(wrong.fault), std::string::npos) << faults[0];
    }
}

TEST(ClipFiles, ReadingErrorsNameTheLine) {
    for (const char* text : {"\nclip a once x", "\nclip a of b", "pose low\nknee 1 2 3", "clip a once 20\n5 rhand 1 2",
                             "clip a once 20\narch 9 0 0 4 0 0"}) {
        try {
            Read(text);
            ADD_FAILURE() << text;
        } catch (const FormatError& error) {
            EXPECT_TRUE(std::string(error.what()).starts_with("test.clip:2: ")) << error.what();
        }
    }
}

}  // namespace
}  // namespace hc
