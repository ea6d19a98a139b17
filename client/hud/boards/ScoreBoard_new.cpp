/*
 * Creates the digits once from a prefab and passes each score on to them; if the prefab or its
 * UScore is missing, Refresh() does nothing.
 */
#include "client/hud/boards/ScoreBoard_new.h"

#include "client/hud/HudParts.h"
#include "client/hud/boards/UScore.h"
#include "stage/objects/SceneObject.h"

namespace hc {

void ScoreBoard_new::Initialize() {
    if (m_digits) return;
    const SceneObject* const digits = MakeForMatch("Prefab/GUI/E_Score", &object());
    m_digits = digits ? digits->GetComponent<UScore>() : nullptr;
}

void ScoreBoard_new::Refresh(int32_t score) {
    if (m_digits) m_digits->SetScore(score);
}

}  // namespace hc
