/*
 * Takes a template bubble from the object pool, parks it out of sight and copies it for each
 * message. A bubble is tied to its sender's index: a new message replaces the sender's old bubble,
 * and a finished tween or RemoveCurrnetBlob() removes it. Bubbles move only when UpdateView() is
 * called, which needs matchView and its m_uiMatch to be set.
 */
#include "client/hud/boards/UIMatchMessageBlob.h"

#include "base/Debug.h"
#include "client/common/ClientStatus.h"
#include "client/hud/HudParts.h"
#include "client/hud/IMatchUI.h"
#include "client/resources/pools/ObjectPoolManager.h"
#include "client/views/MatchView.h"
#include "matchcore/config/MatchMsgConfig.h"
#include "matchcore/players/Player.h"
#include "stage/objects/Instantiate.h"
#include "stage/play/Tweens.h"
#include "stage/widgets/Label.h"

namespace hc {

namespace {

constexpr std::string_view kBubble = "Prefab/GUI/ButtonTalk3";

}  // namespace

void UIMatchMessageBlob::OnCreated() {
    ObjectPoolManager& pools = ObjectPoolManager::Instance();
    m_goBlob = pools.TryGetObject(kBubble);
    pools.ResetParent(m_goBlob.get(), nullptr, {-2000, 0, 2000}, Vector3::one);
}

void UIMatchMessageBlob::OnDestroyed() {
    // Existing() can return null, so the template goes back only while there is a pool manager,
    // and not during application exit. The path must be the one it was taken with.
    ObjectPoolManager* const pools = ObjectPoolManager::Existing();
    if (pools && m_goBlob && !ClientStatus::Instance().IsApplicationExit) pools->Release(m_goBlob.get(), kBubble);
}

void UIMatchMessageBlob::AddNewBlob(const MatchMsg& msg, bool home) {
    const auto sender = static_cast<int>(msg.playerId);
    // Comes first so that a sender never has two entries; RemoveBlobOf() would find only one of
    // them.
    RemoveBlobOf(sender);
    if (!m_goBlob) return Debug::Log("pnk-AddNewBlob-m_goBlob is null");
    SceneObject& bubble = Instantiate(*m_goBlob, object().parent());
    // Keeps the bubble off the screen until UpdateView() moves it over its player.
    bubble.transform.set_local({2000, 2000, 2000}, Quaternion::identity, Vector3::one);
    bubble.SetActive(true);
    if (Label* const words = bubble.GetComponentBelow<Label>()) words->set_text(msg.pop_text());
    // The tween serves as a timer of m_dispearTime seconds. Its callback holds the sender's index,
    // not a pointer to the entry, since entries move when the vector grows or erases.
    Tween& time = TweenAlpha::Begin(bubble, m_dispearTime, 1);
    m_goBlobs.push_back({bubble, sender, time.onFinished.Add([this, sender] { RemoveBlobOf(sender); })});
}

void UIMatchMessageBlob::RemoveCurrnetBlob(const Player* player) {
    if (player) RemoveBlobOf(player->index);
}

void UIMatchMessageBlob::RemoveBlobOf(int sender) {
    const auto blob = std::ranges::find(m_goBlobs, sender, &MsgBlob::sender);
    if (blob == m_goBlobs.end()) return;
    if (blob->goBtn) blob->goBtn->Destroy();
    m_goBlobs.erase(blob);
}

void UIMatchMessageBlob::UpdateView() {
    if (!matchView || !matchView->m_uiMatch) return;
    for (const MsgBlob& blob : m_goBlobs) {
        if (const PlayerView* const sender = matchView->GetPlayerView(blob.sender)) {
            PlaceOverHead(*blob.goBtn, *sender, matchView->m_uiMatch->transform());
        } else {
            // The bubble stays where it was and still disappears when its time is up.
            Debug::LogFormat("blob owner: {0} can not be null", blob.sender);
        }
    }
}

}  // namespace hc
