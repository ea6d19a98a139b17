/*
 * Fills in label texts when a screen comes up. MultiLabel sets its text, translated if asked, and
 * then copies its style to the shadow; LabelReplace translates a plain label once;
 * CheckUILabelText just logs.
 */
#include "client/ui/widgets/Labels.h"

#include "base/Debug.h"
#include "client/common/Hierarchy.h"
#include "client/common/Texts.h"
#include "client/ui/Screens.h"
#include "stage/widgets/Label.h"

namespace hc {

Label& MultiLabel::mainBody() const {
    return PartOf<Label>(object(), ".");
}

// The shadow is optional: callers must expect nullptr.
Label* MultiLabel::shadow() const {
    return GameUtils::GetComponentInChild<Label>(&object(), "Shadow");
}

void MultiLabel::SetText(const std::string& text) {
    mainBody().set_text(text);
    if (shadow()) shadow()->set_text(text);
}

void MultiLabel::SetColor(const Colour& colour) {
    mainBody().set_colour(colour);
}

void MultiLabel::OnStarted() {
    const Label& main = mainBody();
    SetText(IsConstString ? CommonFunction::GetConstString(main.text()) : main.text());
    Label* const copy = shadow();
    if (!copy) return;
    // The style is copied once, so later changes to the main label's font or size don't reach the
    // shadow. The colour is left out on purpose of SetColor()'s rule.
    copy->set_font(main.font());
    copy->set_fontSize(main.fontSize());
    copy->set_fontStyle(main.fontStyle());
    copy->set_overflow(main.overflow());
    copy->set_alignment(main.alignment());
    copy->set_hasGradient(main.hasGradient());
    copy->set_gradientTop(main.gradientTop());
    copy->set_gradientBottom(main.gradientBottom());
    copy->set_spacing(main.spacing());
    copy->set_mostLines(main.mostLines());
    copy->set_alpha(main.alpha());
    // A main label at depth 5 puts its shadow at 4, and so behind it.
    copy->set_depth(main.depth() - 1);
    copy->SetSize(main.width(), main.height());
}

void LabelReplace::OnCreated() {
    // This overwrites the key, so the label can't be translated again from its own text.
    if (Label* const label = object().GetComponent<Label>())
        label->set_text(CommonFunction::GetLanguageTextString(label->text()));
}

void CheckUILabelText::checkText() const {
    // `runGameObj` must be set before this call. Empty labels are skipped but still counted, so
    // the logged numbers can have gaps.
    const std::vector<Label*> labels = runGameObj->GetComponentsBelow<Label>(Inactive::Include);
    for (size_t i = 0; i < labels.size(); ++i) {
        if (!labels[i]->text().empty())
            Debug::LogFormat("I:{0} text:{1} path:{2}", i, labels[i]->text(), labels[i]->object());
    }
}

}  // namespace hc
