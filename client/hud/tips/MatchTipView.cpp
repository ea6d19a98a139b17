/*
 * Shows, places and removes the short-lived tips of a match. InitTips() takes one object for each
 * Kind, and a Show method fetches it with Find(), hangs it under a parent, restarts its tween or
 * clip and leaves a handler that hides it at the end. Texts over the court are cloned from a
 * template instead, and the words that stay are created on demand. The latter hang in m_tipPanel
 * with the cards and the basket tip, so HideAllTip() can clear them together. OnUpdate() keeps the
 * basket tip in place and hides the staying words while a text is over the court.
 */
#include "client/hud/tips/MatchTipView.h"

#include "base/Debug.h"
#include "base/ProfileTool.h"
#include "client/common/ClientStatus.h"
#include "client/common/GlobalConst.h"
#include "client/common/Hierarchy.h"
#include "client/common/Texts.h"
#include "client/hud/HudParts.h"
#include "client/hud/boards/TimerBoard.h"
#include "client/hud/boards/UIMatch.h"
#include "client/hud/tips/MatchAchievementItem.h"
#include "client/hud/tips/UITracePlayer.h"
#include "client/resources/ResourceLoadManager.h"
#include "client/ui/Screens.h"
#include "client/ui/UIManager.h"
#include "client/ui/widgets/UICurveAnimator.h"
#include "client/views/MatchView.h"
#include "client/views/court/BasketView.h"
#include "client/views/court/SceneView.h"
#include "client/views/effects/AnimationEvents.h"
#include "client/views/players/PlayerInfoVisualizer.h"
#include "client/views/players/PlayerView.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/players/Player.h"
#include "stage/objects/Instantiate.h"
#include "stage/objects/World.h"
#include "stage/play/Tweens.h"
#include "stage/widgets/Grid.h"
#include "stage/widgets/Label.h"
#include "stage/widgets/Panel.h"
#include "stage/widgets/Sprite.h"

namespace hc {

namespace {

// Not part of kPaths, because it is a template to clone and not a tip that is shown itself.
constexpr const char* kFloatingText = "Prefab/GUI/UIMatchTips";
constexpr const char* kCard = "Prefab/GUI/MatchAchievementItem";
// The paths of the XML templates, in the order of the enumeration Kind.
constexpr std::array kPaths = {
    "Prefab/GUI/PlayerTip",   "Prefab/GUI/MatchTipAnim", "Prefab/GUI/MatchTipScoreDiff", kCard, kCard,
    "Prefab/GUI/ButtonTalk4", "Prefab/GUI/UIGoal",       "Prefab/GUI/SkillTip"};

// The position and scale are set after the parent because they are relative to it. Callers rely on
// the tip being active afterwards.
void Hang(SceneObject& tip, SceneObject* parent, const Vector3& position = {}) {
    tip.SetParent(parent);
    tip.transform.set_localPosition(position);
    tip.transform.set_localScale(Vector3::one);
    tip.SetActive(true);
}

// Moves the hidden tip to the base panel, so that it doesn't depend on the parent under which it
// was shown.
void PutAway(SceneObject& tip) {
    tip.SetActive(false);
    tip.SetParent(&BasePanel());
}

// An empty name leaves the previous picture in place. The size is adjusted after the name, since
// it depends on the new sprite.
void ShowWord(Sprite* sprite, const std::string& spriteName) {
    if (!sprite || spriteName.empty()) return;
    sprite->set_spriteName(spriteName);
    sprite->MakePixelPerfect();
}

// Restarts a tip's first tween of class T. Returns nullptr if the tip has none.
template <class T>
T* TryRestart(const SceneObject& tip) {
    T* const tween = tip.GetComponentBelow<T>(Inactive::Include);
    if (!tween) return nullptr;
    tween->PlayForward();
    tween->ResetToBeginning();
    return tween;
}

// For tips whose template must have such a tween. Without it no end would ever be reported and the
// tip would stay, so this fails at once.
template <class T>
T& Restart(const SceneObject& tip) {
    if (T* const tween = TryRestart<T>(tip)) return *tween;
    ThrowWrongPart(tip);
}

}  // namespace

MatchTipView::MatchTipView(MatchView& matchView) : _matchView(matchView) {}
MatchTipView::~MatchTipView() = default;

// --- life cycle

void MatchTipView::InitPreloadList(PreloadList& list) {
    list.InsertOrAssign(kFloatingText, 1);
    // The path of the card occurs twice in kPaths, so its count rises by 2: one object for each
    // reusable card.
    for (const char* path : kPaths) ++list.GetOrAdd(path);
}

void MatchTipView::OnLoadingCompleteImpl() {
    m_resTips = TryGetObject(kFloatingText);
    m_atlas = ResourceLoadManager::Instance().GetAtlas(CommonFunction::GetLanguageAtlas());
    m_tipPanel = SceneObject::Create("TipPanel", &BasePanel());
    m_tipPanel->layer = BasePanel().layer;
    m_tipPanel->AddComponent<Panel>();
    // Raises the panel, so that its tips are drawn over the other panels.
    UIManager::Current()->BringPanelForward(m_tipPanel.get());
    InitTips();
    m_tipPanel->SetActive(!GlobalConst::GIS_RECORD_VEDIO_HIDE_PART());
}

void MatchTipView::InitTips() {
    // The value of a Kind is also the index into kPaths, so a new Kind needs a path at the same
    // position.
    static_assert(kPaths.size() == kKinds);
    for (size_t kind = 0; kind < kKinds; ++kind) {
        SceneObject* const tip = TryGetObject(kPaths[kind]);
        // A missing template leaves `root` empty. Find() reports that when the tip is needed.
        if (!tip) continue;
        tip->SetActive(false);
        // The parent is set before Origion is read, so that the stored position is relative to the
        // root of the UI. ShowFinalGoalTip() later shows the banner under this same parent.
        tip->SetParent(UIManager::Current()->goUIRoot.get());
        m_matchTips[kind].root = tip;
        m_matchTips[kind].Origion = tip->transform.localPosition();
    }
}

void MatchTipView::OnUpdate(float deltaTime) {
    UpdateBasketTip();
    if (!m_tipPanel) return;
    // A text over the court appears where the words of AddSpriteTip() are, and is soon gone. They wait for that.
    for (SceneObject* child : m_tipPanel->children()) {
        // The prefix comes from AddSpriteTip(). The basket tip and the cards have names that start
        // differently, so they stay visible.
        if (child->name.starts_with("Tip")) child->SetActive(!m_floatingText);
    }
}

void MatchTipView::OnDestroy() {
    ReturnToPool(m_resTips, kFloatingText);
    for (size_t kind = 0; kind < kKinds; ++kind) {
        // Drops the handler before the object goes back to the pool, because it refers to the tip
        // and to this view's data.
        m_matchTips[kind].finished = {};
        ReturnToPool(m_matchTips[kind].root, kPaths[kind]);
    }
    ResourceLoadManager::Instance().UnLoadResource("Atlas/Match/MatchUI");
    m_atlas.reset();
    m_basketTipNode = nullptr;
    // The panel goes last: a reusable tip may have been shown below it and must be back in the
    // pool by then.
    if (m_tipPanel) m_tipPanel->Destroy();
}

MatchTipView::TipShow* MatchTipView::Find(Kind kind, std::string_view complaint) {
    if (m_matchTips[kind].root) return &m_matchTips[kind];
    // An empty complaint means that the tip may be missing without a message.
    if (!complaint.empty()) Debug::LogError(complaint);
    return nullptr;
}

// --- a sprite that rises and fades

bool MatchTipView::ValidState() const {
    const MatchStateType state = _matchView.match()->curState();
    return state != MatchStateType::eFoul && state != MatchStateType::eOver && state != MatchStateType::eOverTime;
}

bool MatchTipView::MayShowFor(const Player* player) const {
    return player && player == _matchView.mainRole() && _matchView.EnablePlayerTips() && ValidState();
}

void MatchTipView::ShowPlayerTip(const Player* player, const std::string& spriteName) {
    const ProfileTool section("ShowPlayerTip");
    const PlayerView* const view = MayShowFor(player) ? _matchView.GetPlayerView(player->index) : nullptr;
    if (view && view->infoVisualizer() && !spriteName.empty())
        ShowRisingTip(view->infoVisualizer()->infoNode(), spriteName);
}

void MatchTipView::ShowBasketTip(const Player* player, const std::string& spriteName) {
    if (!MayShowFor(player) || !m_tipPanel) return;
    // Created on first use, and again after HideAllTip() has destroyed it.
    if (!m_basketTipNode) m_basketTipNode = SceneObject::Create("BasketTip", m_tipPanel.get());
    ShowRisingTip(m_basketTipNode.get(), spriteName);
    // Places the node at once instead of waiting for the next OnUpdate(), so that the tip doesn't
    // start at a wrong spot.
    UpdateBasketTip();
}

// Runs on each update, because the basket's place on the screen changes with the camera. Does
// nothing until the first basket tip has created the node.
void MatchTipView::UpdateBasketTip() {
    const SceneView* const court = m_basketTipNode ? _matchView.sceneView() : nullptr;
    const SceneObject* const basket = court && court->basketView() ? court->basketView()->sceneObject() : nullptr;
    if (basket) PlaceOverCourt(*m_basketTipNode, basket->transform.position(), 2);
}

void MatchTipView::ShowCenterTip(const std::string& spriteName) {
    // The match may have a HUD of another class, which has no such anchor. Then no tip is shown.
    const auto* const hud = dynamic_cast<const UIMatch*>(_matchView.m_uiMatch.get());
    if (hud && !spriteName.empty()) ShowRisingTip(hud->mCenterAnchor.get(), spriteName);
}

// Player, basket and centre tips share the one object of kPlayerTip. A new tip of any of these
// takes it away from the one still shown.
void MatchTipView::ShowRisingTip(SceneObject* parent, const std::string& spriteName) {
    TipShow* const tip = Find(kPlayerTip, "PlayerTip is not loaded yet!");
    if (!tip) return;
    SceneObject& root = *tip->root;
    Hang(root, parent);
    ShowWord(root.GetComponentBelow<Sprite>(), spriteName);
    // Both tweens are optional. Without any, one that moves nothing serves as a timer.
    constexpr float kSecondsToRead = 1.3f;
    // The fade decides when the tip ends, even if the movement takes longer. The movement decides
    // only if there is no fade, and the timer of 1.3 seconds only if there is neither. The timer's
    // target is the origin, where Hang() has just put the tip.
    Tween* last = TryRestart<TweenPosition>(root);
    if (Tween* const fade = TryRestart<TweenAlpha>(root)) last = fade;
    if (!last) last = &TweenPosition::Begin(root, kSecondsToRead, {});
    // Replaces the handler of the previous showing, so that only one is connected however often
    // the tip is reused.
    tip->finished = last->onFinished.Add([&root] { PutAway(root); });
}

// --- below the clock

void MatchTipView::ShowMatchTip(const std::string& spriteName, bool showBackground) {
    SceneObject* const tip = ShowBelowClock(kMatchTipAnim, "MatchTipAnim is not loaded yet!", {});
    if (!tip) return;
    ShowWord(tip->GetComponentBelow<Sprite>(), spriteName);
    // Relies on the template having its background as the first child. at() throws if the tip has
    // no children.
    tip->children().at(0)->SetActive(showBackground);
}

void MatchTipView::ShowMatchTipScoreDiff(int32_t scoreDiff) {
    // Captures nothing, because ShowBelowClock() takes a plain function pointer.
    const auto clearNumbers = [](SceneObject& tip) { CommonFunction::ClearChild(&tip.child(0)); };
    if (SceneObject* const tip = ShowBelowClock(kScoreDiff, "MatchTipScoreDiff was not loaded!", clearNumbers)) {
        PartOf<Table>(*tip->children().at(0), ".").LayOutLater();
    }
}

// Hangs a tip under the clock and returns it, so that the caller can fill it in. Returns nullptr
// if the mode has no such tips, there is no HUD or the tip is missing. `afterwards` may be null;
// otherwise it runs once the tip is hidden.
SceneObject* MatchTipView::ShowBelowClock(Kind kind, std::string_view complaint, void (*afterwards)(SceneObject&)) {
    TipShow* const tip = _matchView.EnableMatchTips() && _matchView.m_uiMatch ? Find(kind, complaint) : nullptr;
    if (!tip) return nullptr;
    SceneObject& root = *tip->root;
    Hang(root, &_matchView.m_uiMatch->timerBoard()->object(), {0, -72, 0});
    tip->finished = Restart<Tween>(root).onFinished.Add([&root, afterwards] {
        PutAway(root);
        if (afterwards) afterwards(root);
    });
    return &root;
}

// The prompt belongs to the HUD and not to m_matchTips, so it is looked up each time and is never
// put away.
SceneObject* MatchTipView::FindPrompt() const {
    return _matchView.m_uiMatch ? _matchView.m_uiMatch->gameObject().Find("Top/Prompt") : nullptr;
}

void MatchTipView::ShowMatchPromptTip(bool isScore, const std::string& key, int32_t scoreDiff) {
    SceneObject* const prompt = FindPrompt();
    Label* const words = prompt ? prompt->GetComponentBelow<Label>(Inactive::Include) : nullptr;
    if (!words) return;
    prompt->SetActive(true);
    // The sign selects the text, and the number is shown without it: 5 gives the first text with
    // 5, and -3 the second with 3. A difference of 0 takes the second text too.
    words->set_text(!isScore        ? CommonFunction::GetConstString(key)
                    : scoreDiff > 0 ? Format(CommonFunction::GetConstString("STR_FIELD_PROMPT80"), scoreDiff)
                                    : Format(CommonFunction::GetConstString("STR_FIELD_PROMPT81"), -scoreDiff));
    // The tween moves nothing: it only serves as a timer.
    Tween& time = TweenPosition::Begin(*prompt, 2, prompt->transform.localPosition());
    m_promptOver = time.onFinished.Add([prompt] { prompt->SetActive(false); });
}

bool MatchTipView::HideMatchPromptTip() {
    SceneObject* const prompt = FindPrompt();
    if (!prompt || !prompt->activeSelf()) return false;
    // The timer of ShowMatchPromptTip() isn't stopped. Its end merely hides the prompt once more.
    prompt->SetActive(false);
    return true;
}

// --- over the court

// Hides the last word of the count-down, which is still shown for a moment when play begins. Texts over the court, and
// the words of AddSpriteTip(), would overlap it.
void MatchTipView::HideCountDown() const {
    if (_matchView.match()->curState() == MatchStateType::ePlaying) {
        ShowPart(BasePanel(), "UIBeginCounter(Clone)", false);
    }
}

void MatchTipView::ShowTips(const Vector3& worldPosition, const std::string& text, const Colour& colour, bool show) {
    // While a hint is on screen, other texts are dropped and not shown later.
    if (show && _matchView.EnablePlayerTips() && !m_hint) AddFloatingText(worldPosition, text, colour);
}

void MatchTipView::ShowHint(const Vector3& worldPosition, const std::string& text, const Colour& colour) {
    // Remembers the old text first, because AddFloatingText() overwrites m_floatingText. It is
    // destroyed only when the hint has really been created; if the same text is already shown, it
    // stays.
    const Ref<SceneObject> covered = m_floatingText;
    SceneObject* const hint = AddFloatingText(worldPosition, text, colour);
    if (!hint) return;
    m_hint = hint;
    if (covered) covered->Destroy();
}

// Returns nullptr if the same text is still shown, or if its template is missing.
SceneObject* MatchTipView::AddFloatingText(const Vector3& worldPosition, const std::string& text,
                                           const Colour& colour) {
    if (!m_resTips) m_resTips = TryGetObject(kFloatingText);
    // Each clone is named after its text, so comparing names finds a text that is still shown. The
    // lookup covers all children of the base panel.
    if (!m_resTips || std::ranges::count(BasePanel().children(), text, &SceneObject::name) > 0) return nullptr;
    SceneObject& tip = InstantiateAs(text, *m_resTips);
    Hang(tip, &BasePanel());
    PlaceOverCourt(tip, worldPosition, 2);
    if (auto* const flight = tip.GetComponentBelow<UICurveAnimator>()) flight->mRoot = tip;
    if (Label* const words = tip.GetComponentBelow<Label>()) {
        words->set_text(text);
        words->set_colour(colour);
    }
    m_floatingText = tip;
    HideCountDown();
    return &tip;
}

void MatchTipView::ShowHeadTip(PlayerView* playerView, const std::string& spriteName) {
    // A missing tip is passed over silently, hence the empty complaint.
    TipShow* const tip = _matchView.EnableEventTip() && _matchView.m_uiMatch ? Find(kHeadTip, {}) : nullptr;
    if (!tip) return;
    SceneObject& root = *tip->root;
    Hang(root, &_matchView.m_uiMatch->gameObject());
    ShowWord(&PartOf<Sprite>(root, "LeftSprite"), spriteName);
    PartOf<UITracePlayer>(root, ".").Reset(&_matchView, playerView);
    // Only hides the tip and leaves it under the HUD; the next call hangs it there again.
    tip->finished = Restart<TweenAlpha>(root).onFinished.Add([&root] { root.SetActive(false); });
}

void MatchTipView::ShowFinalGoalTip() {
    const TipShow* const tip = Find(kGoal, "UIGoal is not loaded yet!");
    if (!tip) return;
    SceneObject& banner = *tip->root;
    // Keeps the parent from InitTips(). The call is there to reset the position and scale and to
    // activate the banner before its clip plays.
    Hang(banner, banner.parent());
    PartOf<UIFinishEvent>(banner, ".").onFinish = [&banner] { banner.SetActive(false); };
    PlayOnlyClip(banner);
}

// --- achievements

void MatchTipView::ShowMatchAchievement(const Player* player, const MatchAchievement& achievement) {
    if (!_matchView.enabled() || !m_tipPanel || !player) return;
    // Must come before the new card is hung in the panel, or that card would move up as well. Free
    // cards aren't affected, because PutAway() has taken them out of the panel.
    for (MatchAchievementItem* shown : m_tipPanel->GetComponentsBelow<MatchAchievementItem>()) shown->MoveUp();
    Vector3 home;
    SceneObject* const card = TakeCard(home);
    if (!card) return;
    // Gives extra cards the same name as the reusable ones. It doesn't start with "Tip", so
    // OnUpdate() leaves the card alone.
    card->name = "MatchAchievementItem";
    Hang(*card, m_tipPanel.get(), home - Vector3{0, 140, 0});
    PartOf<MatchAchievementItem>(*card, ".").ReStart(*player, achievement);
}

// Returns one of the two reusable cards, if one is free. Otherwise returns a new card, which is destroyed after it has
// faded.
SceneObject* MatchTipView::TakeCard(Vector3& home) {
    for (const Kind kind : {kFirstCard, kSecondCard}) {
        const bool isGaming = ClientStatus::Instance().curClientState == ClientState::gaming;
        TipShow* const tip = Find(kind, kind == kSecondCard ? "MatchAchievementItem1 was not loaded yet!"
                                        : isGaming          ? "MatchAchievementItem was not loaded yet!"
                                                            : "");
        // If a reusable card is missing altogether, no extra card is made in its place.
        if (!tip) return nullptr;
        // An active card is still in use. It becomes free when its fade has finished and PutAway()
        // has deactivated it.
        if (tip->root->activeSelf()) continue;
        home = tip->Origion;
        // Capturing the pointer works because m_matchTips is a fixed array, whose elements don't
        // move.
        tip->finished = PartOf<MatchAchievementItem>(*tip->root, ".").fadeAway().onFinished.Add([tip] {
            PutAway(*tip->root);
            tip->root->transform.set_localPosition(tip->Origion);
        });
        return tip->root.get();
    }
    SceneObject* const extra = MakeForMatch(kCard, m_tipPanel.get());
    if (!extra) return nullptr;
    home = extra->transform.localPosition();
    // The subscription is stored so that the handler stays connected until the card has faded.
    m_extraCards.push_back(
        PartOf<MatchAchievementItem>(*extra, ".").fadeAway().onFinished.Add([extra] { extra->Destroy(); }));
    return extra;
}

// --- words that stay until they are hidden

void MatchTipView::ShowCanShoot() {
    AddSpriteTip("CanShoot", "gameInterface_text_shoot");
}

void MatchTipView::ShowAnimTip(const std::string& spriteName) {
    // The sprite's name also serves as the name of the tip, so HideAnimTip() can find it. If the
    // tip is already shown, its pulse just goes on.
    Sprite* const words = AddSpriteTip(spriteName, spriteName);
    if (!words) return;
    // Set before the tween begins, as its starting value: the words pulse between 0.3 and 1, one
    // second each way.
    words->set_alpha(0.3f);
    Tween& pulse = TweenAlpha::Begin(words->object(), 1, 1);
    pulse.ease = Ease::InOut;
    pulse.style = TweenStyle::PingPong;
}

// Adds a tip, or returns nullptr if it is already shown. So each tip exists only once, and hiding it once is enough.
// The tip is below the middle of the screen, where the camera keeps the local player.
Sprite* MatchTipView::AddSpriteTip(const std::string& tipName, const std::string& spriteName) {
    constexpr Vector3 kBelowPlayer = {0, -255, 0};
    if (!m_tipPanel || m_tipPanel->Find("Tip" + tipName)) return nullptr;
    Sprite& words = SceneObject::Create("Tip" + tipName, m_tipPanel.get()).AddComponent<Sprite>();
    words.transform().set_localPosition(kBelowPlayer);
    words.set_atlas(m_atlas);
    ShowWord(&words, spriteName);
    HideCountDown();
    return &words;
}

void MatchTipView::HideSpriteTip(const std::string& tipName) {
    // Destroys the tip immediately, so that AddSpriteTip() doesn't find it if the same words are
    // shown again right away.
    if (SceneObject* const tip = m_tipPanel ? m_tipPanel->Find("Tip" + tipName) : nullptr) tip->DestroyNow();
}

void MatchTipView::HideAllTip() {
    if (!m_tipPanel) return;
    // Moves the reusable tips out of the panel first, because all its children are destroyed.
    for (const TipShow& tip : m_matchTips) {
        // Also catches the tip of ShowBasketTip(), which hangs one level deeper, under the basket
        // node. Tips below the clock or over a head aren't in the panel and stay.
        if (tip.root && tip.root->IsBelow(*m_tipPanel)) PutAway(*tip.root);
    }
    CommonFunction::ClearChild(m_tipPanel.get());
    // The node was destroyed with the other children. ShowBasketTip() makes a new one.
    m_basketTipNode = nullptr;
}

}  // namespace hc
