// UIManager: the two stacks of forms. One has the modal forms, which cover the others. Only the top form of each stack
// is shown.
#include <algorithm>

#include "client/ui/CatchAndLog.h"
#include "client/ui/UIManager.h"

namespace hc {

namespace {

// Returns the top form. Skips forms that no longer exist, since a change of scenes destroys them without removing
// them from the stack.
UIForm* TopOf(const std::vector<Ref<UIForm>>& stack) {
    for (auto form = stack.rbegin(); form != stack.rend(); ++form) {
        if (*form) return form->get();
    }
    return nullptr;
}

}  // namespace

UIForm* UIManager::GetActiveForm() const {
    UIForm* const modal = TopOf(lstModalForms);
    return modal ? modal : GetActiveNonModalForm();
}

UIForm* UIManager::GetActiveNonModalForm() const {
    return TopOf(lstForms);
}

void UIManager::ShowUIForm(UIForm& fr, ShowHideDirection dir) {
    UIForm* const last = GetActiveForm();
    std::erase(lstForms, Ref<UIForm>(fr));
    UIForm* const previous = TopOf(lstForms);
    lstForms.push_back(fr);
    CatchAndLog([&] {
        fr.DoShowUI(dir);
        if (previous) previous->DoHideUI(ShowHideDirection::left);
        TellIfActiveFormChanged(last);
    });
}

void UIManager::ShowUIFormModal(UIForm& fr, ShowHideDirection dir) {
    UIForm* const last = GetActiveForm();
    std::erase(lstModalForms, Ref<UIForm>(fr));
    CatchAndLog([&] {
        if (UIForm* const previous = TopOf(lstModalForms)) previous->DoHideUI(ShowHideDirection::left);
        lstModalForms.push_back(fr);
        fr.DoShowUI(dir);
        TellIfActiveFormChanged(last);
    });
}

void UIManager::HideUIForm(UIForm& fr, ShowHideDirection dir) {
    UIForm* const last = GetActiveForm();
    FormStack& stack = std::ranges::count(lstModalForms, Ref<UIForm>(fr)) > 0 ? lstModalForms : lstForms;
    const bool isTop = TopOf(stack) == &fr;
    if (isTop) fr.DoHideUI(dir);
    std::erase(stack, Ref<UIForm>(fr));
    if (UIForm* const next = TopOf(stack); next && isTop) next->DoShowUI(ShowHideDirection::left);
    TellIfActiveFormChanged(last);
}

void UIManager::HideAllNonModal() {
    UIForm* const last = GetActiveForm();
    if (UIForm* const top = TopOf(lstForms)) top->DoHideUI(ShowHideDirection::right);
    lstForms.clear();
    TellIfActiveFormChanged(last);
}

void UIManager::RemoveAll() {
    lstModalForms.clear();
    lstForms.clear();
    lstListeners.clear();
}

void UIManager::TellIfActiveFormChanged(UIForm* last) {
    UIForm* const active = GetActiveForm();
    if (active == last) return;
    // Iterates by index, because a listener may add another listener.
    for (size_t i = 0; i < lstListeners.size(); ++i) lstListeners[i]->OnActiveFormChanged({last, active});
}

}  // namespace hc
