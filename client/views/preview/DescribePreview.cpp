/*
 * Binds the preview components, one enum and a helper function to the names by which they are
 * looked up at run time. DescribePreview() does it all in one call and creates no preview itself.
 * Most entries bind a member directly, and small lambdas adapt the rest where a signature needs
 * it.
 */
#include "client/views/preview/DescribePreview.h"

#include "client/views/players/PlayerModel.h"
#include "client/views/preview/ModelShowItem.h"
#include "client/views/preview/ModelsShow.h"
#include "client/views/preview/UI3DTouchTool.h"
#include "client/views/preview/UIModelRotate.h"
#include "stage/objects/Describe.h"
#include "stage/render/Assets.h"
#include "stage/render/Camera.h"
#include "stage/sound/AudioSource.h"
#include "stage/widgets/TextureWidget.h"

namespace hc {

void DescribePreview() {
    using Item = ModelShowItem;
    // The enum is declared outside the class, but is registered under the alias that ModelShowItem
    // gives it.
    ClassInfo::DescribeEnum<CameraAlignment>("ModelShowItem.CameraAlignmentType");
    // Two entries need a lambda. RenderCamera() returns a reference, which is passed on as a
    // pointer. PlayAnimationSound() takes a string, so a missing name becomes an empty one, which
    // that method ignores.
    DescribeComponent<Item>("ModelShowItem")
        .HC_MEMBERS(Item, isHideFashion, IsFashion, AutoDressUp, is_show_fashion, AccID, stageModel, isMvp,
                    isFashionShow)
        .HC_MEMBERS(Item, playInitAudio, resetPlaySound, IsDynamicScale, IsHall, showBall, isRenderTexture)
        .HC_MEMBERS(Item, renderTextureWidth, _layerName)
        .HC_PROPERTIES(Item, Rotation, ModelScale, ModelID)
        .ForScripts()
        .HC_MEMBERS(Item, fashion_slot_info, modelAudio)
        .HC_PROPERTIES(Item, ModelRotation, Mute)
        .HC_GETTERS(Item, playerModel, CameraRenderTexture)
        .Property("RenderCamera", [](const Item& item) { return &item.RenderCamera(); })
        .HC_FUNCTIONS(Item, HideExcept, ResumeHidden, EffectScale, GetSkeleton, AlignmentCamera, SetPlaneShadow)
        .HC_FUNCTIONS(Item, SetAnimationSeqReset, OnStage, RefreshAnimations, PlayFashionAnimation)
        .Function(
            "PlayAnimationSound",
            [](Item& item, const std::optional<std::string>& name) { item.PlayAnimationSound(name.value_or("")); })
        .HC_FUNCTIONS(Item, isHaveFashionAnation, PlayDefalutDisplayAnimation, GetFashionId, isHaveFashionAudio);
    DescribeComponent<ModelsShow>("ModelsShow")
        .HC_MEMBERS(ModelsShow, models, widgetTexture, targetPos)
        .HC_FUNCTIONS(ModelsShow, RefreshCamera, ChangeModePos);
    DescribeComponent<UIModelRotate>("UIModelRotate").HC_MEMBERS(UIModelRotate, speed);
    DescribeComponent<UI3DTouchTool>("UI3DTouchTool")
        .ForScripts()
        .HC_MEMBERS(UI3DTouchTool, On3DTouch, OnPressExit)
        .HC_FUNCTIONS(UI3DTouchTool, Trigger3DTouch);
    ClassInfo::DescribeNamespace("LuaHelper")
        .Function("Add3DTouchAction", [](SceneObject& object, std::function<void()> callback) {
            // An object that already has a UI3DTouchTool keeps it, and the new callback takes the
            // place of the earlier one.
            object.GetOrAdd<UI3DTouchTool>().On3DTouch = std::move(callback);
        });
}

}  // namespace hc
