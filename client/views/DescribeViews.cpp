/*
 * Registers the view classes and the mesh functions under text names, together with the fields,
 * properties and functions that can be reached through those names. DescribeViews() is the single
 * entry point: it runs the three local functions, then the ones for cameras and scenery. Each
 * local function is a list of chained calls, where every call adds entries to the class named at
 * the start of the chain. Components go through DescribeComponent(), and other classes through
 * ClassInfo.
 */
#include "client/views/DescribeViews.h"

#include "client/views/CombineSkin.h"
#include "client/views/cameras/DescribeCameras.h"
#include "client/views/court/SceneDynamicAD.h"
#include "client/views/effects/AnimationEvents.h"
#include "client/views/effects/SpecialEffectManager.h"
#include "client/views/effects/UEffectSelfDestroy.h"
#include "client/views/modes/ConveyorBall.h"
#include "client/views/paths/ArrowLine.h"
#include "client/views/paths/Bezier.h"
#include "client/views/paths/ExtendShape.h"
#include "client/views/paths/Spline.h"
#include "client/views/players/NamePlates.h"
#include "client/views/players/PlaneShadow.h"
#include "client/views/players/PlayerModel.h"
#include "client/views/players/PlayerViewActionEventHandler.h"
#include "client/views/players/StrengthBar.h"
#include "client/views/scenery/DescribeScenery.h"
#include "stage/draw/Material.h"
#include "stage/objects/Describe.h"
#include "stage/play/Animator.h"
#include "stage/play/ClipPlayer.h"
#include "stage/widgets/Label.h"
#include "stage/widgets/Panel.h"

namespace hc {

namespace {

void DescribePlayers() {
    // PlayerModel is registered as a plain class with a constructor, not as a component. The text
    // "player" names the constructor's one parameter. The functions are spread over three calls by
    // topic: loading and bones, appearance, and clothes.
    ClassInfo::Describe<PlayerModel>("PlayerModel")
        .Constructor<PlayerModel::AppearancePtr>({"player"})
        .HC_MEMBERS(PlayerModel, actScale, AutoDressUp)
        .HC_GETTERS(PlayerModel, sceneObject, player, animation, root, ball, catchBall, head, pelvis, hand)
        .HC_PROPERTIES(PlayerModel, layerName, hideFashion)
        .HC_FUNCTIONS(PlayerModel, Init, OnLoadPlayerBody, CheckIsFitting, GetBone, RemoveAnimation,
                      RemoveAllAnimationClip)
        .HC_FUNCTIONS(PlayerModel, Show, EnableGrey, SetGetBallHightLight, SetSparkMaterial, SetMainColor,
                      RestoreMaterial, ChangeRQ)
        .HC_FUNCTIONS(PlayerModel, DressOnFashion, DressDownFashion, ChangeDress, UndressAll, _DressUp, _DressDown,
                      _FittingUp, _FittingDown, WearPointFashion, UnWearPointFashion);
    // GameUtils is a namespace, so there is no type to describe and no constructor. Each free
    // function is passed as a template argument with its name as text beside it, and the two must
    // be kept in step by hand.
    ClassInfo::DescribeNamespace("GameUtils")
        .Function<&GameUtils::CombineSkin>("CombineSkin")
        .Function<&GameUtils::ReSkinning>("ReSkinning")
        .Function<&GameUtils::CombineStaticMesh>("CombineStaticMesh")
        .Function<&GameUtils::CombineScene>("CombineScene")
        .Function<&GameUtils::CompressMesh>("CompressMesh");

    DescribeComponent<PlayerViewActionEventHandler>("PlayerViewActionEventHandler")
        .HC_FUNCTIONS(PlayerViewActionEventHandler, OnBallGrounded, OnLeaveGround, OnBlock);
    DescribeComponent<PlaneShadow>("PlaneShadow").HC_MEMBERS(PlaneShadow, m_color, m_lightDir, m_fallOff);
    DescribeComponent<ModelTagPoint>("ModelTagPoint").HC_MEMBERS(ModelTagPoint, sName);
    // Registered by name alone, with no fields or functions listed.
    DescribeComponent<StrengthBar>("StrengthBar");
    DescribeComponent<NamePlate>("NamePlate").HC_MEMBERS(NamePlate, panel, badge, nameLabel);
}

void DescribeEffectParts() {
    DescribeComponent<UEffectSelfDestroy>("UEffectSelfDestroy").HC_MEMBERS(UEffectSelfDestroy, ReleaseToPool);
    DescribeComponent<AutoDel>("AutoDel").HC_MEMBERS(AutoDel, m_fDelDelay);
    DescribeComponent<UIFinishEvent>("UIFinishEvent").HC_FUNCTIONS(UIFinishEvent, OnFinish);
    // ForScripts() divides the chain, so the position of an entry matters. OnResp and _OnResp come
    // before it; onFinished and the functions that add, set and remove responses come after it.
    // Put a new entry on the side where it belongs.
    DescribeComponent<AnimationResp>("AnimationResp")
        .HC_FUNCTIONS(AnimationResp, OnResp, _OnResp)
        .ForScripts()
        .HC_MEMBERS(AnimationResp, onFinished)
        .HC_FUNCTIONS(AnimationResp, AddResp, SetResp, RemoveResp);
    DescribeComponent<AnimatorAutoDisable>("AnimatorAutoDisable").HC_FUNCTIONS(AnimatorAutoDisable, OnFinish);
    // Operate() is registered under a text that differs from its C++ name, so it needs Function()
    // with the name spelled out. Keep this text when the method is renamed, or lookups by the old
    // name will fail.
    DescribeComponent<AnimatorContrl>("AnimatorContrl")
        .HC_MEMBERS(AnimatorContrl, mAnimator, mParamName, mType, iValue)
        .Function<&AnimatorContrl::Operate>("操作");
    // The advertisement types build on each other: the configuration has a list of scenes' data,
    // and each of those has its ADs. They are data and not components, so they use Describe(). The
    // configuration also states its base class, ConfigBase.
    ClassInfo::Describe<SingleAD>("SingleAD").HC_MEMBERS(SingleAD, node, texture, flag);
    ClassInfo::Describe<SceneDynamicADData>("SceneDynamicADData").HC_MEMBERS(SceneDynamicADData, name, ADs);
    ClassInfo::Describe<SceneDynamicADConfig, ConfigBase>("SceneDynamicADConfig")
        .HC_MEMBERS(SceneDynamicADConfig, configs)
        .Function<&SceneDynamicADConfig::GetSceneDynamicADDataByScene>("GetSceneDynamicADDataByScene", {"scene"});
    DescribeComponent<ConveyorBall>("ConveyorBall")
        .HC_MEMBERS(ConveyorBall, normalBallSprite, specialBallSprite, animSpeed, ballInterval);
}

void DescribePaths() {
    // The parameters are called v0 to v3, although the fields are p0 to p3. The properties
    // lastPosition and curPosition don't belong to a single curve: their functions take no curve
    // and use the one BezierTrail instance. A value set through one curve is therefore seen
    // through all others.
    ClassInfo::Describe<Bezier>("Bezier")
        .Constructor<Vector3, Vector3, Vector3, Vector3>({"v0", "v1", "v2", "v3"})
        .HC_MEMBERS(Bezier, p0, p1, p2, p3, ti)
        .Property(
            "lastPosition", [] { return BezierTrail::Instance().lastPosition; },
            [](const Vector3& point) { BezierTrail::Instance().lastPosition = point; })
        .Property(
            "curPosition", [] { return BezierTrail::Instance().curPosition; },
            [](const Vector3& point) { BezierTrail::Instance().curPosition = point; })
        .HC_FUNCTIONS(Bezier, CalcPoint, GetPointAtTime, GetAngle, Vector2ToAngle, angle_360);
    // As with AnimationResp, the entries after ForScripts() are kept apart from the plain settings
    // before it.
    DescribeComponent<BezierAnimator>("BezierAnimator")
        .HC_MEMBERS(BezierAnimator, delay, duration, s_ctl_pos, e_ctl_pos)
        .ForScripts()
        .HC_MEMBERS(BezierAnimator, eachFinishAct)
        .HC_FUNCTIONS(BezierAnimator, PlayAni, SetFinishCback);
    DescribeComponent<ConstantSpeedPath>("ConstantSpeedPath").HC_MEMBERS(ConstantSpeedPath, amount, distance);
    DescribeComponent<ArcShape>("ArcShape").HC_MEMBERS(ArcShape, angle, radii);
    // Despite their prefix, m_startPos and m_length are registered as properties and not as fields
    // like m_moveSpeed.
    DescribeComponent<ArrowLine>("ArrowLine")
        .HC_MEMBERS(ArrowLine, m_moveSpeed)
        .HC_PROPERTIES(ArrowLine, m_startPos, m_length);
    DescribeComponent<UPlayerToBallArrowLine>("UPlayerToBallArrowLine");
}

}  // namespace

// The functions above are local to this namespace block, so a new one has no effect until it is
// called here.
void DescribeViews() {
    DescribePlayers();
    DescribeEffectParts();
    DescribePaths();
    DescribeCameras();
    DescribeScenery();
}

}  // namespace hc
