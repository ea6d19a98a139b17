/*
 * Builds, places and removes the displays around one player. The constructor creates the screen
 * anchor first, because the state icon and the strength bar are attached relative to it, and the
 * name plate before the icon, which borrows the plate's atlas. Update() decides from the match and
 * the player's states what is visible, and LateUpdate() then places the displays by the positions
 * of body and head. Destroy() detaches the player from the pooled widgets and gives them back.
 */
#include "client/views/players/PlayerInfoVisualizer.h"

#include <cmath>

#include "client/account/AccountHelpers.h"
#include "client/account/MainPlayer.h"
#include "client/common/GlobalConst.h"
#include "client/common/Hierarchy.h"
#include "client/common/Texts.h"
#include "client/ui/widgets/UIStaminaBar.h"
#include "client/views/MatchView.h"
#include "client/views/ViewSpace.h"
#include "client/views/players/NamePlates.h"
#include "client/views/players/PlayerModel.h"
#include "client/views/players/PlayerNames.h"
#include "client/views/players/PlayerView.h"
#include "client/views/players/StrengthBar.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/GameTime.h"
#include "matchcore/players/Player.h"
#include "matchcore/players/PlayerStateMachine.h"
#include "stage/play/Tweens.h"
#include "stage/render/Camera.h"
#include "stage/widgets/Label.h"
#include "stage/widgets/Panel.h"
#include "stage/widgets/Sprite.h"

namespace hc {

namespace {

// Ignores an empty reference, so callers needn't check whether a template or a child object was
// found.
void Switch(const Ref<SceneObject>& object, bool isOn) {
    if (object) object->SetActive(isOn);
}

}  // namespace

PlayerInfoVisualizer::PlayerInfoVisualizer(Player& owner, PlayerView& playerView)
    : m_owner(owner), m_playerView(playerView) {
    const Ref<Panel>& panel = playerView.matchView()->m_uiInGamePanel;
    // Without a panel the anchor has no parent, and FollowOnScreen() then leaves it where it is.
    m_anchor = SceneObject::Create("UIPlayerInfo", panel ? &panel->object() : nullptr);
    m_anchor->layer = Layer("GUI");

    CreatePlate();
    CreateStateIcon();
    CreateCircle();
    CreateStrengthBar();
    m_goCountDown = TakeUnderModel(kCounter);
    if (m_goCountDown) m_uiCountDown = m_goCountDown->GetComponentBelow<Sprite>(Inactive::Include);
}

SceneObject* PlayerInfoVisualizer::TakeUnderModel(const char* path) {
    SceneObject* const taken = ViewBase::TakeFromPool(path, m_playerView.sceneObject());
    GameUtils::SetLayerRecursive(taken, Layer("Player"));
    return taken;
}

void PlayerInfoVisualizer::CreatePlate() {
    m_goPlayerInfo = TakeUnderModel(kPlate);
    if (Label* const name = GameUtils::FindComponent<Label>(m_goPlayerInfo.get(), "Name")) {
        name->set_fontSize(25);
        name->set_text(NameOf(m_owner));
    }
    m_plate = m_goPlayerInfo ? m_goPlayerInfo->GetComponentBelow<NamePlate>(Inactive::Include) : nullptr;
    const Ref<Panel>& panel = m_playerView.matchView()->m_uiInGamePanel;
    NamePlates* const all = panel ? panel->object().GetComponent<NamePlates>() : nullptr;
    // The plate gets its player before it joins the panel's list, so the list doesn't receive a
    // plate without one.
    if (m_plate) m_plate->player = &m_owner;
    if (m_plate && all) all->Add(*m_plate);
    m_uiPosition = GameUtils::FindComponent<Sprite>(m_goPlayerInfo.get(), "Position");
    if (!m_uiPosition) return;
    m_uiPosition->set_spriteName(Format("ui_ty_profession_{0}", static_cast<int>(m_owner.m_position)));
    if (Sprite* const frame = GameUtils::FindComponent<Sprite>(&m_uiPosition->object(), "BG")) {
        // Sprite numbers start one higher than grades: grade 0 uses "ui_career_1".
        frame->set_spriteName(Format("ui_career_{0}", m_owner.m_roleInfo.grade + 1));
    }
}

void PlayerInfoVisualizer::CreateStateIcon() {
    // The icon has two levels. The outer node is a sibling of the anchor, so both can take the
    // same local position; the inner sprite holds the height above the feet. SetActive() switches
    // the outer node and UpdateStateIcon() the inner one, so the icon is visible only while both
    // are on.
    m_goState = SceneObject::Create(Format("{0}_state", m_owner.m_id()), m_anchor->parent());
    SceneObject& icon = SceneObject::Create("sprite", m_goState.get());
    GameUtils::SetLayerRecursive(m_goState.get(), m_anchor->layer);
    icon.SetActive(false);
    icon.transform.set_localScale(Vector3::one * 0.3f);

    m_uiState = icon.AddComponent<Sprite>();
    if (m_uiPosition) m_uiState->set_atlas(m_uiPosition->atlas());
    m_uiState->set_spriteName("Exclam");
    m_uiState->MakePixelPerfect();
}

void PlayerInfoVisualizer::CreateCircle() {
    m_circleGo = TakeUnderModel(kCircle);
    m_uiStaminaBar = GameUtils::FindChildRecursive(m_circleGo.get(), "StaminaBar");
    if (!m_uiStaminaBar) return;
    // The arrow is a child of the stamina bar, so hiding the bar hides the arrow too.
    m_defenceArrow = m_uiStaminaBar->Find("Arrow");
    if (auto* const bar = m_uiStaminaBar->GetComponent<UIStaminaBar>()) bar->m_attachedPlayer = &m_owner;
    Switch(m_defenceArrow, false);
    ShowStaminaBar(false);
}

void PlayerInfoVisualizer::CreateStrengthBar() {
    // As a child of the anchor, the bar follows the player's feet on the screen without any code
    // of its own here.
    m_strengthBar = ViewBase::TakeFromPool(kStrengthBar, m_anchor.get());
    if (auto* const bar = m_strengthBar ? m_strengthBar->GetComponent<StrengthBar>() : nullptr)
        bar->set_player(&m_owner);
}

void PlayerInfoVisualizer::Destroy() {
    // Pooled widgets can be reused after this player is gone, so their pointers to him are cleared
    // before they go back.
    if (auto* const bar = m_uiStaminaBar ? m_uiStaminaBar->GetComponent<UIStaminaBar>() : nullptr) {
        bar->m_attachedPlayer = nullptr;
    }
    if (auto* const bar = m_strengthBar ? m_strengthBar->GetComponent<StrengthBar>() : nullptr)
        bar->set_player(nullptr);

    if (m_plate) m_plate->player = nullptr;
    ViewBase::ReturnToPool(m_circleGo, kCircle);
    ViewBase::ReturnToPool(m_goPlayerInfo, kPlate);
    ViewBase::ReturnToPool(m_goCountDown, kCounter);
    // The bar hangs under the anchor, so it must leave before the anchor is destroyed below.
    ViewBase::ReturnToPool(m_strengthBar, kStrengthBar);
    if (m_goState) m_goState->Destroy();
    if (m_anchor) m_anchor->Destroy();
}

// ---- visibility

// Shows or hides the name plate and the state icon. Also hides the countdown, but never shows it: UpdateCountDown()
// does that when it is due.
void PlayerInfoVisualizer::SetActive(bool isActive) {
    // The recording switch overrides a request to show. It is read at the time of the call, so a
    // later change of the switch has no effect here until the next call.
    const bool isShown = isActive && !GlobalConst::GIS_RECORD_VEDIO_HIDE_PART();
    Switch(m_goPlayerInfo, isShown);
    Switch(m_goState, isShown);
    if (!isShown) Switch(m_goCountDown, false);
}

void PlayerInfoVisualizer::ShowAsRival(bool isRival) {
    constexpr Colour32 kRival = {255, 184, 160, 255};
    if (Label* const name = GameUtils::FindComponent<Label>(m_goPlayerInfo.get(), "Name")) {
        const float alpha = name->alpha();  // kept, because the name is transparent while only the badge is visible
        name->set_colour(isRival ? kRival : Colour32());
        name->set_alpha(alpha);
    }
    if (!m_uiPosition) return;
    // The two badges always get opposite states, so a repeated call or a change of side needs no
    // reset.
    Switch(m_uiPosition->object().Find("Ours"), !isRival);
    Switch(m_uiPosition->object().Find("Theirs"), isRival);
}

// Hides or shows the circle at the player's feet, and the pointer above his name plate.
void PlayerInfoVisualizer::SetCircleHidden(bool isHidden) {
    // Changes the transparency and leaves the circle's active flag alone, because the pointer
    // below depends on that flag: it appears only if the circle is both active and not hidden.
    if (Panel* const circle = m_circleGo ? m_circleGo->GetComponent<Panel>() : nullptr)
        circle->set_alpha(isHidden ? 0 : 1);
    if (m_plate) Switch(m_plate->object().Find("You"), !isHidden && m_circleGo && m_circleGo->activeSelf());
}

void PlayerInfoVisualizer::ShowStrengthBar(bool isShow) {
    constexpr int32_t kWanted = 2;
    // With a value other than 2 the bar stays hidden even if `isShow` is true. The preference is
    // read at each call, so a new setting counts from the next call.
    Switch(m_strengthBar, isShow && CommonFunction::PreferGetInt("ShootHelperEnable") == kWanted);
}

void PlayerInfoVisualizer::ShowStaminaBar(bool isShow) {
    Switch(m_uiStaminaBar, isShow);
}

// ---- updates in each frame

void PlayerInfoVisualizer::Update() {
    UpdateStateIcon();
    UpdateCountDown();
}

void PlayerInfoVisualizer::LateUpdate() {
    const SceneObject* const head = m_playerView.model->head();
    if (m_goCountDown && m_goCountDown->activeSelf() && head)
        m_goCountDown->transform.set_position(head->transform.position());
    if (m_goPlayerInfo && head) PlacePlate(head->transform.position().y);
    // The circle hangs under the player's object and would turn with him. This reset must come
    // before UpdateDefenceMarks(), because the arrow is inside the circle and would lose its
    // direction if the circle turned afterwards.
    if (m_circleGo && m_circleGo->activeSelf()) m_circleGo->transform.set_rotation(Quaternion::identity);
    FollowOnScreen();
    UpdateDefenceMarks();
}

// The plate rises when the player jumps, but doesn't move up and down with each step.
void PlayerInfoVisualizer::PlacePlate(float headHeight) {
    constexpr float kStandingHead = 1.55f, kOverHead = 0.45f;
    const Transform& body = *m_playerView.transform();
    // The greater height wins. At scale 1, a head that dips to 1.5 still counts as 1.55 and the
    // plate stays at 2.0, while a head at 2.1 in a jump lifts it to 2.55. The heights are measured
    // from y = 0, not from the body's position.
    const float height = std::max(headHeight, kStandingHead * body.localScale().y) + kOverHead;
    m_goPlayerInfo->transform.set_position({body.position().x, height, body.position().z});
}

void PlayerInfoVisualizer::UpdateStateIcon() {
    if (!m_uiState) return;
    const PlayerStateMachine& states = *m_owner.m_StateMachine;
    const bool isOutplayed = states.IsIn(PlayerStateType::eStolen) || states.IsIn(PlayerStateType::eCrossed);
    // The icon goes off as soon as the player has the ball, even if he is still in one of the two
    // states.
    m_uiState->object().SetActive(isOutplayed && !m_owner.m_bWithBall());
}

void PlayerInfoVisualizer::UpdateCountDown() {
    constexpr float kLastSeconds = 3;
    const GameMatch& match = *m_owner.match;
    const float left = ToFloat(match.m_gameTime->m_count24Time());
    const bool isCounting = match.curState() == MatchStateType::ePlaying && match.m_gameTime->m_game24CountEnable() &&
                            left >= 0 && left <= kLastSeconds;
    // Counting and showing are separate: the clock can be in its last seconds while this player
    // doesn't have the ball or isn't on the local team.
    const bool isShown = isCounting && m_owner.m_bWithBall() && m_playerView.matchView()->IsOnMyTeam(&m_owner);

    Switch(m_goCountDown, isShown);
    // Rounds up, so 2.3 seconds left shows 3, exactly 2 shows 2, and 0 is reached only when the
    // time is up.
    if (isShown) ShowCountDown(static_cast<int>(std::ceil(left)));
    // Forgets the digit once the countdown ends, so that the next one animates even if it starts
    // with the same digit. While the clock still counts, the digit is kept, so losing and
    // regaining the ball within one second doesn't replay the animation.
    if (!isCounting) m_cur3SecTime = -1;
}

void PlayerInfoVisualizer::ShowCountDown(int seconds) {
    // Runs in each frame of the countdown but goes on only when the digit changes; otherwise the
    // tweens would restart constantly and never finish.
    if (std::exchange(m_cur3SecTime, seconds) == seconds || !m_uiCountDown) return;
    SceneObject& digit = m_uiCountDown->object();
    m_uiCountDown->set_spriteName(Format("daojishi_{0}", seconds));
    // The digit starts transparent and at size zero. Both tweens take half a second, so they are
    // over before the next digit is due.
    m_uiCountDown->set_colour({1, 1, 1, 0});
    digit.transform.set_localScale({});
    TweenScale::Begin(digit, 0.5f, Vector3::one).ease = Ease::Out;
    TweenColour::Begin(digit, 0.5f, Colour()).ease = Ease::Out;
}

void PlayerInfoVisualizer::FollowOnScreen() {
    constexpr float kOverHead = 50;
    const SceneObject* const panel = m_anchor ? m_anchor->parent() : nullptr;
    const auto feet = panel ? PointToUi(m_playerView.transform()->position(), panel->transform) : std::nullopt;
    if (!feet) return;
    // Rounded down to whole units, so 120.7 becomes 120 and the widgets don't sit at fractions.
    const Vector3 place = {std::floor(feet->x), std::floor(feet->y), 0};
    m_anchor->transform.set_localPosition(place);

    const SceneObject* const head = m_playerView.model->head();
    if (!head || !m_uiState || !m_uiState->isOn()) return;
    if (const auto top = PointToUi(head->transform.position(), panel->transform)) {
        m_goState->transform.set_localPosition(place);
        // The outer node is already at the feet, so the sprite needs only the difference. With the
        // feet at 200 and the head at 330 it sits 330 - 200 + 50 = 180 above the feet.
        m_uiState->transform().set_localPosition(Vector3::up * (top->y - place.y + kOverHead));
    }
}

// Marks the opponent whom this player guards: with an arrow that points to him while he is 2 to 3 metres away and, for
// the local account's player, with a circle.
void PlayerInfoVisualizer::UpdateDefenceMarks() {
    Player* const man = m_owner.m_defenseTarget;
    // Comes before the check for the arrow, so the opponent is marked even if this player's circle
    // has no arrow.
    if (man && m_owner.m_roleInfo.acc_id == MainPlayer::Instance().AccountID()) man->defenceCircle = true;
    if (!m_defenceArrow) return;

    // Without an opponent the vector is zero, its length fails the range test below, and the arrow
    // goes off without a special case. An arrow that is on has a vector at least 2 long, so it has
    // a valid direction.
    const Vector3 way = man ? ToStage(man->position() - m_owner.position()) : Vector3();
    const float distance = Length(way);
    m_defenceArrow->SetActive(distance >= 2 && distance <= 3);
    if (m_defenceArrow->activeInHierarchy()) m_defenceArrow->transform.set_forward(way);
}

}  // namespace hc
