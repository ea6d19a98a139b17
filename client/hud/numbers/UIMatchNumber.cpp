/*
 * Creates a number from a prefab, hands it a spring effector and drives that effector in each
 * frame until its listener destroys the number. DrawUINumberSpring() gets the object from Spawn(),
 * fills the effector with the template's curves and offsets, and lists the number for OnUpdate().
 * OnStarted() has to run first, because it finds the parent and the prefab; without either of
 * them, nothing is drawn.
 */
#include "client/hud/numbers/UIMatchNumber.h"

#include "base/Debug.h"
#include "client/hud/numbers/UINumberEffector.h"
#include "client/hud/numbers/UIPopupElement.h"
#include "client/resources/ResourceLoadManager.h"
#include "client/ui/Screens.h"
#include "stage/objects/Instantiate.h"
#include "stage/objects/World.h"

namespace hc {

void UIMatchNumber::OnStarted() {
    m_NumberRoot = World::Instance().FindByTag("Number");
    if (!m_NumberRoot) Debug::LogError("UI Root is null");
    if (!m_resNumber)
        m_resNumber = ResourceLoadManager::Instance().LoadPrefab("Prefab/GUI/Number", true, ResourceTag::etGameMatch);
    if (!m_resNumber) Debug::LogError("Can not find the number resource");
}

void UIMatchNumber::OnUpdate(const StageTime& time) {
    // The listener destroys a finished number but leaves its entry in the list. Such entries
    // compare equal to an empty Ref and are removed before the loop dereferences them.
    std::erase(m_SpringNumbers, Ref<UINumber>());
    for (const Ref<UINumber>& number : m_SpringNumbers) number->m_effector->Update(time.seconds());
}

UINumber* UIMatchNumber::Spawn(int32_t value) {
    if (!m_NumberRoot || !m_resNumber) return nullptr;
    SceneObject& copy = Instantiate(*m_resNumber, m_NumberRoot.get());
    copy.layer = Layer("GUI");
    copy.transform.set_local({}, Quaternion::identity, Vector3::one * m_SpringNumberSize);
    auto& number = PartOf<UINumber>(copy, ".");
    // Differs from UINumber's initial alignment, left, so digits are built even for the value 0,
    // which equals the initial m_iLastValue.
    number.m_alignMode = UINumber::Alignment::center;
    number.m_value = value;
    number.m_atlas = m_pfNumAtlas;
    number.m_fIntervalAdjust = m_SpringNumberIntervalAdjustment;
    number.SetOrder(m_iDepth);
    // After 1999 comes 2000 % 1000 + 1000 = 1000. With 20 depths reserved for each number, 1000
    // starts at depth 20000 and 1001 at 20020.
    m_iDepth = (m_iDepth + 1) % 1000 + 1000;
    return &number;
}

void UIMatchNumber::DrawUINumberSpring(const Vector3& worldPosition, int32_t value, int32_t direction) {
    UINumber* const number = Spawn(value);
    if (!number) return;
    const auto onEffectDone = [](UINumberEffector& effect) { effect.GetEffectNumber()->Destroy(); };
    auto spring = std::make_unique<UINumberSpringEffector>(
        &number->object(), onEffectDone, m_SpringNumberWorldSpawnOffset, m_SpringRamdonSpawnRange, direction);
    spring->curves = {m_springEffectorOffsetX, m_springEffectorOffsetY, m_springEffectorScale, m_springEffectorRed,
                      m_springEffectorGreen,   m_springEffectorBlue,    m_springEffectorAlpha};
    spring->m_globalNumberSizeAdjust = m_SpringNumberSize;
    spring->m_numberWorldPos = {worldPosition.x + m_SpringNumberPosOffset.x,
                                worldPosition.y + m_SpringNumberPosOffset.y, 0};
    number->m_effector = std::move(spring);
    m_SpringNumbers.emplace_back(number);
}

}  // namespace hc
