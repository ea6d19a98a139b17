// Tests the game's own clips.
#include <gtest/gtest.h>

#include <cmath>

#include "base/Files.h"
#include "base/Text.h"
#include "tools/dataforge/ClipFiles.h"

namespace hc {
namespace {

using pose::Bone;
using pose::Clip;
using pose::Motion;
using pose::Vec;

// The folder is read once, at the first call, and all tests of this program run share the result.
// It is const, so a test that wants to change a clip must copy it first.
const pose::ClipReader& Clips() {
    static const pose::ClipReader reader = [] {
        pose::ClipReader made;
        made.ReadFolder(std::filesystem::path(DATA_SOURCE) / "clips");
        return made;
    }();
    return reader;
}

TEST(GameClips, AreValidForMatchEngine) {
    // Each fault becomes a failure of its own, so one run shows them all.
    for (const std::string& fault : FindClipFaults(Clips().clips())) ADD_FAILURE() << fault;
}

// The code of the player states names these clips. The clips of skills are named in the skill tables.
TEST(GameClips, ClipsOfAllPlayerStatesExist) {
    // Each piece of this text except the last must end with a space. The compiler joins the pieces
    // directly, so without it runWithBallL_C and runWithBallR_C would become one name.
    constexpr std::string_view NAMES =
        "stand defense standWithBallL standWithBallR standWithBallLR run_C run_PG backward runWithBallL_C "
        "runWithBallR_C runWithBallL_PG runWithBallR_PG runSwitchHandLR runSwitchHandRL rush rushWithBallL "
        "rushWithBallR defenseStand defenseForward defenseLeft defenseRight defenseBackward defencseCrossL "
        "defencseCrossR disturb fallingbig fallingBack fallLostBall knockedWithBallL knockedWithBallR "
        "knockedWithoutBall stolen blockjiangzhi spasticityL spasticityR spasticitybuquL spasticitybuquR "
        "spasticityGroundL spasticityGroundR passBallLRChest passL passR passOne passjiao passBallLRHead passBounce "
        "passBounceR passBounceRL passback runcatchball runcatchballR runcatchballL runcatchballBL runcatchballBR "
        "runJumpCatchBallLHand runJumpCatchBallRHand jieqiujiangzhi jieqiumiss requireBallStand pickuphigh pickup "
        "pickuplow pickWithFoot pickandrollR pickandrollL bepickandrollB bepickandrollL bepickandrollR fall "
        "clutchRunL clutchRunR clutchAdvanceL clutchAdvanceR clutchBlockL clutchBlockR clutchdao backToStandL "
        "backToStandR backTurnRunLL backTurnRunRL backTurnRunLR backTurnRunRR unrebound unrebtouch boxoutStand "
        "boxoutL boxoutR boxoutB boxoutF boxoutPushF boxoutStagger boxoutStaggerBack boxoutPushL boxoutPushR "
        "boxoutFall boxoutFallBack dunkAlleyOopF dunkAlleyOopB dunkAlleyOopL dunkAlleyOopR passAlleyOopMiss "
        "passAlleyOopF passAlleyOopB passAlleyOopL passAlleyOopR";
    for (const std::string_view name : Split(NAMES, ' ')) EXPECT_TRUE(Clips().Find(name)) << name;
}

// In each pick-up clip, the hands take the ball at a different height. A player uses the clip with the lowest height
// that isn't below the ball.
TEST(GameClips, PickUpClipsReachDifferentHeights) {
    // The names are in order from the highest clip to the lowest, and each must be more than 0.2
    // below the one before. The start value 2 requires pickuphigh to be below 1.8; if it took the
    // ball at 1.5, pickup would have to be below 1.3.
    double above = 2;
    for (const char* name : {"pickuphigh", "pickup", "pickuplow"}) {
        const Clip& clip = *Clips().Find(name);
        // The ball is measured at the frame of the mark OnPickUp, so each of these clips must have
        // that mark.
        const double height =
            Motion(clip, pose::Body::normal).At(clip.FindMark("OnPickUp")->frame)[Bone::Ball].position.y;
        EXPECT_LT(height, above - 0.2) << name;
        above = height;
    }
}

// No bone sinks more than 3 cm into the floor.
TEST(GameClips, BonesDontSinkIntoFloor) {
    for (const Clip& clip : Clips().clips()) {
        const Motion motion(clip, pose::Body::normal);
        // The end frame, clip.frames, is included, so a clip of 20 frames is checked at 21 poses.
        for (int frame = 0; frame <= clip.frames; ++frame) {
            const pose::Figure figure = motion.At(frame);
            for (size_t i = 0; i < pose::BONES; ++i) {
                EXPECT_GT(figure.bones[i].position.y, -0.03)
                    << clip.name << " " << frame << " " << pose::BoneName(static_cast<Bone>(i));
            }
        }
    }
}

// Some faces always smile. The camera is close to the losing team, so its players must hide their mouths.
TEST(GameClips, LosersHideTheirMouths) {
    for (const char* name : {"loseshow1", "loseshow2", "loseshow3"}) {
        const Clip& clip = *Clips().Find(name);
        // Only the pose at the end of the clip counts.
        const pose::Figure figure = Motion(clip, pose::Body::normal).At(clip.frames);
        const auto& [place, turn] = figure[Bone::Head];
        // The offset is in the head's own axes. Multiplying by turn brings it into the axes of the
        // figure before the head's position is added, so the point follows each nod and turn.
        const Vec mouth = place + turn * Vec{0, 0.05, 0.14};
        const double hand = pose::Length(figure[Bone::RHand].position - mouth);
        // Either the right hand is within 0.2 of the mouth, or the face points steeply down: for a
        // direction of length 1, y below -0.8 means more than 53 degrees below the horizontal.
        EXPECT_TRUE(hand < 0.2 || turn.forward.y < -0.8) << name << " " << hand << " " << turn.forward.y;
    }
}

// In a mirrored clip, each bone moves as the mirror image of its counterpart.
TEST(GameClips, MirroredClipsAreMirrorImages) {
    // The first bone is looked up in the original and the second in the mirrored clip. Head and
    // ball have no counterpart on the other side, so they are compared with themselves.
    constexpr std::pair<Bone, Bone> PAIRS[] = {{Bone::RHand, Bone::LHand}, {Bone::RForearm, Bone::LForearm},
                                               {Bone::RFoot, Bone::LFoot}, {Bone::RCalf, Bone::LCalf},
                                               {Bone::Head, Bone::Head},   {Bone::Ball, Bone::Ball}};
    for (const Clip& clip : Clips().clips()) {
        // Mirror changes the clip itself, so it works on a copy and the shared clips stay as they
        // are.
        Clip mirror = clip;
        mirror.Mirror();
        const Motion motion(clip, pose::Body::sturdy), mirrored(mirror, pose::Body::sturdy);
        for (int frame = 0; frame < clip.frames; frame += 5) {
            const pose::Figure a = motion.At(frame), b = mirrored.At(frame);
            // A mirror image turns the other way: 30 becomes -30.
            EXPECT_NEAR(a.rootTurn, -b.rootTurn, 1e-9) << clip.name;
            for (const auto& [right, left] : PAIRS) {
                // The ball is compared only in clips that have entries for it.
                if (right == Bone::Ball && clip.ball.empty()) continue;
                const Vec there = b[left].position, here = a[right].position;
                // Mirroring changes the sign of x alone: a right hand at (0.3, 1, 0.2) needs a
                // left hand at (-0.3, 1, 0.2). The tolerance leaves room for rounding errors only.
                EXPECT_LT(pose::Length(here - Vec{-there.x, there.y, there.z}), 1e-9)
                    << clip.name << " " << frame << " " << pose::BoneName(right);
            }
        }
    }
}

}  // namespace
}  // namespace hc
