// The widgets that all loading screens have, and functions that choose and show a loading screen's background.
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

// The widgets of one loading screen. A Ref is empty if the screen's template lacks that widget.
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
    // Shows a progress from 0 to 1, on the bar and as a whole percentage.
    void ShowProgress(float value) const;
};

// How likely ChooseLoadingBackground() chooses the last entry of its list. Fair: as its weight says. Seldom: as if its
// weight were 1 less, so a last entry with the weight 1 is never chosen, unless it is the only one.
enum class LastEntry { Seldom, Fair };
// Returns a random name from a list of names with weights, such as "dawn:3&dusk:1". Empty if no entry has a weight.
std::string ChooseLoadingBackground(std::string_view setting, LastEntry last = LastEntry::Seldom);
// Displays the image `name` from "Texture/bg/" in the widget, and makes the widget cover the whole screen. If there is
// no such image, returns false, and the widget keeps its current image.
bool ShowBackgroundPicture(TextureWidget& widget, std::string_view name);

}  // namespace hc
