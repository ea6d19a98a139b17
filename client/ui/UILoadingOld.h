// The widgets that all loading screens have, found below a screen's root; and the choice of their backgrounds.
#pragma once

#include <string>
#include <string_view>

#include "stage/objects/Ref.h"

namespace hc {

class Animator;
class Label;
class ProgressBar;
class SceneObject;
class Sprite;
class TextureWidget;

// What a template lacks stays none.
class UILoadingOld {
public:
    static constexpr std::string_view UIName = "UILoadingOld";

    Ref<ProgressBar> _loadingBar;
    Ref<Label> _barValue;
    Ref<Label> _tip1;
    Ref<Label> _tip2;
    Ref<Animator> _animator;
    Ref<Sprite> _bg;

    void Initialize(const SceneObject& root);
    void Uninitialize() {}
    // From 0 to 1, on the bar and in whole per cent.
    void ShowProgress(float value) const;
};

// Whether the draw stays below the sum of the weights, so that the last entry comes one time too seldom.
enum class LastEntry { Seldom, Fair };
// Draws a name from a setting like "dawn:3&dusk:1". Empty when no entry has a weight.
std::string ChooseLoadingBackground(std::string_view setting, LastEntry last = LastEntry::Seldom);
// Fills the screen with that picture of "Texture/bg/". False when there is none: the widget keeps its own.
bool ShowBackgroundPicture(TextureWidget& widget, std::string_view name);

}  // namespace hc
