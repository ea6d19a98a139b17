#include "client/debug/DescribeDebug.h"

#include "client/debug/CheatHandler.h"
#include "client/debug/experiments/Experiments.h"
#include "stage/objects/Describe.h"

namespace hc {

// Doesn't register the developers' windows. Otherwise any script could create them.
void DescribeDebug() {
    DescribeComponent<CheatHandler>("CheatHandler");

    DescribeComponent<DBG_0>("DBG_0").Member<&DBG_0::speed>("speed").Function<&DBG_0::set_y>("set_y", {"y"});
    DescribeComponent<DBG_1>("DBG_1")
        .Member<&DBG_1::speed>("speed")
        .Member<&DBG_1::posx>("posx")
        .Function<&DBG_1::set_y>("set_y", {"y"});
    DescribeComponent<gameTest>("gameTest").Member<&gameTest::count>("count");
    DescribeComponent<AnimationBlenderTester>("AnimationBlenderTester")
        .Member<&AnimationBlenderTester::curAction>("curAction");
    DescribeComponent<BallEditor>("BallEditor").Member<&BallEditor::isConfigLoad>("isConfigLoad");
    DescribeComponent<ModelScale>("ModelScale").Member<&ModelScale::scaleSize>("scaleSize");
    DescribeComponent<UIModelRotate_Hall>("UIModelRotate_Hall").Member<&UIModelRotate_Hall::speed>("speed");
    DescribeComponent<PlayerShowManager>("PlayerShowManager");
    DescribeComponent<texture>("texture");
    DescribeComponent<NewBehaviourScript>("NewBehaviourScript");
    DescribeComponent<PeltoManager>("PeltoManager");
    DescribeComponent<UIChallengeResultLog>("UIChallengeResultLog");
}

}  // namespace hc
