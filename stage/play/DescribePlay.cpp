/*
 * Registers the components for playing under the names that templates use, with the members and
 * functions that can be reached by name. The TypeText specialisations come first, because they
 * must be declared before a description uses them to turn clips and plans into text or back.
 */
#include "stage/play/DescribePlay.h"

#include "stage/objects/Describe.h"
#include "stage/play/Animator.h"
#include "stage/play/AnimatorPlan.h"
#include "stage/play/ClipPlayer.h"
#include "stage/play/Tweens.h"
#include "stage/render/Assets.h"

namespace hc {

template <>
struct TypeText<std::shared_ptr<const Clip>> : AssetFileText<Clip> {};
template <>
struct TypeText<std::shared_ptr<const AnimatorPlan>> : AssetFileText<AnimatorPlan> {};

// A list of clips. In XML templates, the clips' paths are separated by ";".
template <>
struct TypeText<std::vector<std::shared_ptr<const Clip>>> {
    // Every pointer in the list must be set, since its path is read without a check. A path can't
    // contain ";", as Read() would split it there.
    static std::string Write(const std::vector<std::shared_ptr<const Clip>>& clips) {
        std::string text;
        for (const auto& clip : clips) text += (text.empty() ? "" : ";") + clip->path;
        return text;
    }
    static std::vector<std::shared_ptr<const Clip>> Read(std::string_view text) {
        std::vector<std::shared_ptr<const Clip>> clips;
        if (Trim(text).empty()) return clips;
        // Trimming allows spaces around the separator, as in "a; b". The clips keep the order of
        // the text.
        for (const std::string_view path : Split(text, ';')) clips.push_back(Assets::Instance().file<Clip>(Trim(path)));
        return clips;
    }
};

namespace {

template <class T>
void DescribeTween(std::string_view name) {
    // `from` and `to` are taken from T itself, as their type may differ between tweens. The word
    // `template` is needed because the type of the expression before it depends on T.
    DescribeComponent<T, Tween>(name).template Member<&T::from>("from").template Member<&T::to>("to");
}

}  // namespace

void DescribePlay() {
    static bool isDone = false;
    // Sets the flag and tests its old value in one step, so that each later call returns here and
    // nothing is described twice.
    if (std::exchange(isDone, true)) return;

    DescribeComponent<Tween>("Tween")
        .Member<&Tween::duration>("duration")
        .Member<&Tween::delay>("delay")
        .Member<&Tween::ease>("ease")
        .Member<&Tween::style>("style")
        .Member<&Tween::group>("group")
        .Member<&Tween::ignoresTimeScale>("ignoresTimeScale")
        .Member<&Tween::finishCalls>("finishCalls")
        .Function<&Tween::PlayForward>("PlayForward")
        .Function<&Tween::PlayReverse>("PlayReverse")
        .Function<&Tween::ResetToBeginning>("ResetToBeginning");
    DescribeTween<TweenPosition>("TweenPosition");
    DescribeTween<TweenScale>("TweenScale");
    DescribeTween<TweenRotation>("TweenRotation");
    DescribeTween<TweenAlpha>("TweenAlpha");
    DescribeTween<TweenColour>("TweenColour");
    DescribeTween<TweenWidth>("TweenWidth");

    // `clips` is a pair of accessors, clips() and set_clips(), whereas `firstClip` is a plain
    // field.
    DescribeComponent<ClipPlayer>("ClipPlayer")
        .HC_PROPERTIES(ClipPlayer, clips)
        .Member<&ClipPlayer::firstClip>("firstClip");
    // Parameter names are listed in the order of the C++ parameters, because a function pointer
    // doesn't carry them.
    DescribeComponent<Animator>("Animator")
        .HC_PROPERTIES(Animator, plan)
        .Member<&Animator::speed>("speed")
        .Function<&Animator::SetFloat>("SetFloat", {"name", "value"})
        .Function<&Animator::SetInt>("SetInt", {"name", "value"})
        .Function<&Animator::SetBool>("SetBool", {"name", "value"})
        .Function<&Animator::SetTrigger>("SetTrigger", {"name"});
}

}  // namespace hc
