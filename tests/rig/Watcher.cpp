/*
 * Turns the state of the client into short lines of text and passes them to TestClient::Note().
 * Messages are noted by the two subscriptions as Links reports them; everything else is polled by
 * Look(), which compares it with the values of the previous call and notes only differences.
 * Traveller::Read() recognizes such lines by their beginnings, such as "scene " or "popup ", so
 * their wording must stay in step with it.
 */
#include "tests/rig/Watcher.h"

#include <algorithm>

#include "client/common/ClientStatus.h"
#include "client/common/GameSystemSateManager.h"
#include "client/net/Links.h"
#include "client/session/Client.h"
#include "client/session/match/MatchMsgCenter.h"
#include "client/session/match/MatchReplayer.h"
#include "client/ui/NetLoadingBase.h"
#include "client/ui/UIManager.h"
#include "client/ui/UIWait.h"
#include "client/ui/audio/AudioManager.h"
#include "matchcore/engine/GameMatch.h"
#include "stage/objects/SceneObject.h"
#include "stage/play/Scenes.h"
#include "stage/sound/AudioClip.h"
#include "stage/sound/AudioSource.h"
#include "stage/widgets/Label.h"
#include "tests/rig/Matches.h"
#include "tests/rig/TestClient.h"

namespace hc {

namespace {

// "PopupMessage(Clone)" becomes "PopupMessage". Without the suffix, find() returns npos and the
// whole name remains.
std::string NameOf(const SceneObject& object) {
    return object.name.substr(0, object.name.find("(Clone)"));
}

std::string ActiveForm() {
    const UIForm* const form = UIManager::Current() ? UIManager::Current()->GetActiveForm() : nullptr;
    return form ? NameOf(form->object()) : "none";
}

bool IsPopup(const SceneObject& object) {
    return object.activeSelf() && (object.tag.name() == "Popups" || object.name.starts_with("PopupMessage") ||
                                   object.name == "accreditPrompt");
}

// Returns the line for a popup, such as "popup PopupMessage: The server is closed."
std::string PopupLine(const SceneObject& popup) {
    // The first of these places that has a label supplies the text. Without one, the line has no
    // colon, and a reader can tell that there was no text.
    for (const char* path : {"Window/Message", "Window/Scroll/Message", "Info"}) {
        const SceneObject* const part = popup.Find(path);
        const Label* const message = part ? part->GetComponent<Label>() : nullptr;
        if (message) return Format("popup {0}: {1}", NameOf(popup), message->text());
    }
    return "popup " + NameOf(popup);
}

// Returns a line for each screen and popup on the base panel, and for each popup on one of these screens.
std::vector<std::string> Screens() {
    std::vector<std::string> lines;
    const UIManager* const manager = UIManager::Current();
    // While there is no manager or panel, the list is empty. Screens that are there afterwards are
    // therefore noted as new.
    if (!manager || !manager->m_uiRootBasePanel) return lines;
    for (const SceneObject* screen : manager->m_uiRootBasePanel->children()) {
        if (!screen->activeSelf()) continue;
        lines.push_back(IsPopup(*screen) ? PopupLine(*screen) : "screen " + NameOf(*screen));
        // Looks only one level deep: a popup further down inside a screen isn't listed.
        for (const SceneObject* part : screen->children()) {
            if (IsPopup(*part)) lines.push_back(PopupLine(*part));
        }
    }
    if (manager->m_uiWait && manager->m_uiWait->m_bWaiting) lines.push_back("spinner");
    if (manager->m_uiNetLoading && manager->m_uiNetLoading->play()) lines.push_back("wait screen");
    return lines;
}

std::vector<std::string> Sounds() {
    std::vector<std::string> lines;
    AudioManager* const audio = AudioManager::Existing();
    // Channels are numbered from 0 without gaps as far as this loop is concerned: the first number
    // without a channel ends it.
    for (uint32_t number = 0; audio && audio->FindChannel(number); ++number) {
        for (const Ref<AudioSource>& source : audio->FindChannel(number)->sources) {
            if (!source || !source->isPlaying() || source->mute()) continue;
            const std::string& name = source->clip()->name;
            const char* const kind = number == AudioManager::kMusic ? "music" : "sound";
            // A clip named "ui/Click" is noted as "Click". Without a slash, rfind() returns npos,
            // and npos + 1 wraps to 0, which keeps the whole name.
            lines.push_back(Format("{0} {1}", kind, name.substr(name.rfind('/') + 1)));
        }
    }
    return lines;
}

// Notes a message, such as "sent EnterPlat". Leaves out frequent ones.
void NoteMessage(TestClient& client, std::string_view what, msg::MsgID id) {
    // Cuts the name at its last "ID", so that EnterPlatID is noted as "EnterPlat".
    const std::string name = EnumText(id);
    if (!MsgHandler::IsFrequent(id)) client.Note(Format("{0} {1}", what, name.substr(0, name.rfind("ID"))));
}

std::string StateOfMatch() {
    const GameMatch* const match = CurrentMatch();
    if (!match) return "none";
    // The order decides when several states apply: a match that is over is reported with its
    // score, even if it is also replaying or paused. The score is part of the text, so a later
    // correction of it gives another line.
    if (MatchMsgCenter::Instance().isMatchOver())
        return Format("over {0}:{1}", match->m_homeScore(), match->m_awayScore());
    if (MatchReplayer::Instance().Replaying()) return "catches up";
    return !match->running ? "made" : Client::Current()->pause() ? "paused" : "runs";
}

}  // namespace

// The handlers capture the client and not the watcher, so the client has to exist for as long as
// they are subscribed.
Watcher::Watcher(TestClient& client)
    : m_client(client)
    , m_sent(Links::Instance().onSent.Add([&client](msg::MsgID id) { NoteMessage(client, "sent", id); }))
    , m_received(Links::Instance().onReceived.Add([&client](msg::MsgID id) { NoteMessage(client, "received", id); })) {}

void Watcher::Look() {
    // The order of these calls is the order of the lines within a frame: a new scene is noted
    // before the popups that appear with it.
    Follow("scene", m_scene, Scenes::Instance().active());
    Follow("client", m_clientState, EnumText(ClientStatus::Instance().curClientState));
    Follow("application", m_applicationState, EnumText(GameSystemSateManager::Instance().GameState()));
    Follow("match", m_matchState, StateOfMatch());
    FollowAll(m_screens, Screens());
    Follow("form", m_form, ActiveForm());
    FollowAll(m_sounds, Sounds());
}

void Watcher::FollowAll(std::vector<std::string>& known, std::vector<std::string> now) {
    for (const std::string& line : now) {
        const auto old = std::ranges::find(known, line);
        if (old == known.end()) {
            m_client.Note(line);
        } else {
            // Each known line can account for only one current line. If "sound Click" was known
            // once and is now there twice, the second is noted. Lines that have vanished leave no
            // note, but are noted again when they return.
            known.erase(old);
        }
    }
    known = std::move(now);
}

void Watcher::Follow(std::string_view what, std::string& known, std::string now) {
    if (now == known) return;
    // The new value is moved into known first, so the note has to be built from known; now is no
    // longer usable.
    known = std::move(now);
    m_client.Note(Format("{0} {1}", what, known));
}

}  // namespace hc
