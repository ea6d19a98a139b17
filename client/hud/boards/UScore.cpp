/*
 * Animates a score change with two labels: SetScore() writes the new number to the second label
 * and restarts the tweens, and OnFinish() writes it to the first and hides the second.
 */
#include "client/hud/boards/UScore.h"

#include "base/Format.h"
#include "stage/objects/SceneObject.h"
#include "stage/play/Tween.h"
#include "stage/widgets/Label.h"

namespace hc {

void UScore::SetScore(int32_t score) {
    // The first label already shows 00 from OnCreated(), so an initial score of 0 needs no
    // animation.
    if (std::exchange(m_curScore, score) == score) return;
    for (const Ref<Tween>& tween : arrAni) {
        tween->PlayForward();
        tween->ResetToBeginning();
    }
    Label& incoming = *arrLab.at(1);
    incoming.set_text(Format("{0:D2}", score));
    incoming.object().SetActive(true);
}

void UScore::OnFinish() {
    Label& resting = *arrLab.at(0);
    resting.transform().set_localPosition({});
    resting.set_text(Format("{0:D2}", m_curScore));
    arrLab.at(1)->object().SetActive(false);
}

}  // namespace hc
