/*
 * Finds a loading screen's widgets, shows progress on them, and picks and displays a background.
 * Until Initialize() has bound the widgets, ShowProgress() has nothing to update, and it skips
 * those that the template lacks. ChooseLoadingBackground() returns a bare name, which
 * ShowBackgroundPicture() turns into a texture path.
 */
#include "client/ui/UILoadingOld.h"

#include "base/Format.h"
#include "base/ParseNumber.h"
#include "base/Text.h"
#include "client/common/CosmeticRandom.h"
#include "client/resources/loader/CLoaderHelper.h"
#include "stage/objects/SceneObject.h"
#include "stage/play/Animator.h"
#include "stage/widgets/Label.h"
#include "stage/widgets/ProgressBar.h"
#include "stage/widgets/Sprite.h"
#include "stage/widgets/TextureWidget.h"

namespace hc {

namespace {

// Large enough to cover a display with an aspect ratio between 10:9 and 2.8:1.
constexpr int kBackgroundWidth = 2498;
// At 10:9, UIManager::AdaptiveUI() sets the design height to (1728 + 1080) / 2 = 1404. At 2.8:1 it
// sets 882, so the view is about 2470 units wide.
constexpr int kBackgroundHeight = 1404;

template <class T>
void Bind(Ref<T>& widget, const SceneObject& root, std::string_view path) {
    const SceneObject* const part = root.Find(path);
    widget = part ? part->GetComponent<T>() : nullptr;
}

}  // namespace

void UILoadingOld::Initialize(const SceneObject& root) {
    Bind(_loadingBar, root, "Point/Process");
    Bind(_barValue, root, "Point/Num");
    Bind(_tip1, root, "Point/Tip1");
    Bind(_tip2, root, "Point/Tip2");
    Bind(_animator, root, ".");
    Bind(_bg, root, "Bg");
}

void UILoadingOld::ShowProgress(float value) const {
    if (_loadingBar) _loadingBar->set_value(value);
    // The cast cuts off the fraction, so 0.999 shows as 99%.
    if (_barValue) _barValue->set_text(Format("{0}%", static_cast<int>(value * 100)));
}

std::string ChooseLoadingBackground(std::string_view setting, LastEntry last) {
    std::vector<std::pair<int, std::string_view>> bySum;
    int total = 0;
    for (const std::string_view entry : Split(setting, '&')) {
        const std::vector<std::string_view> parts = Split(entry, ':');
        // An entry without exactly one colon gets weight 0 and is left out.
        const int weight = parts.size() == 2 ? ParseOr<uint16_t>(parts[1]) : 0;
        if (weight > 0) bySum.emplace_back(total += weight, parts[0]);
    }
    // For "dawn:3&dusk:1" the running sums are 3 and 4. Range() excludes its upper end, so Fair
    // draws 1 to 4, and 4 gives dusk; Seldom draws 1 to 3, which gives dawn each time.
    const int drawn = CosmeticRandom::Instance().Range(1, last == LastEntry::Fair ? total + 1 : total);
    for (const auto& [sum, name] : bySum) {
        if (sum >= drawn) return std::string(name);
    }
    return {};
}

bool ShowBackgroundPicture(TextureWidget& widget, std::string_view name) {
    const auto picture = Loader::CLoaderHelper::Instance().LoadAsset<Texture>("Texture/bg/" + std::string(name),
                                                                              ResourceTag::etDefault, false);
    if (picture) widget.set_texture(picture);
    widget.SetSize(kBackgroundWidth, kBackgroundHeight);
    return picture != nullptr;
}

}  // namespace hc
