/*
 * Plays the client by reading its notes and tapping its buttons. Each Act() lets half a second of
 * frames pass, hands the noted lines to Read(), lets WatchCourt() check that the match moves on,
 * and then taps what NextButton() finds. During a guided lesson, the Pupil decides before each
 * frame instead, and no button is looked for. Read() and WatchCourt() refresh m_lastNews, from
 * which FindMatch() concludes that he is stuck, and both record only the first mystery.
 */
#include "tests/rig/Traveller.h"

#include <algorithm>
#include <array>
#include <utility>

#include "client/common/ClientStatus.h"
#include "client/common/GlobalConst.h"
#include "matchcore/engine/GameMatch.h"
#include "stage/objects/World.h"
#include "stage/play/Scenes.h"
#include "stage/touch/BoxCollider.h"
#include "tests/rig/Login.h"
#include "tests/rig/Matches.h"
#include "tests/rig/TestClient.h"

namespace hc {

namespace {

constexpr double kLongestWait = 60;        // seconds without a new event, after which he is stuck
constexpr double kLongestWay = 400;        // seconds; he may first have to sit out a match between people
constexpr double kLongestStandstill = 15;  // seconds that a match may stand still if the screen doesn't say why

constexpr const char* kStart = "Window/Start";
constexpr const char* kAccountField = "InputAcc";
constexpr const char* kSuggestion = "Suggest";  // the button that suggests a name to a newcomer

// The buttons that he taps, in order of priority. Popups come first, because they cover everything else. The way back
// comes last.
constexpr std::array kNextButtons = {kAccountField,
                                     "Window/Out",
                                     "Window/OK",
                                     "Window/ButtonOK",
                                     "Window/Start",
                                     "Window/Continue",
                                     "Window/Button",
                                     "Window/ButtonClose",
                                     "Window/Close",
                                     "UIChallengeResult(Clone)/Continue",
                                     "Middle/ButtonOK",
                                     "ButtonPause(Clone)",
                                     "Ways/Solo/Career",
                                     "Section101",
                                     "Ready",
                                     "Search/Cancel",
                                     "FBLogin/normal",
                                     kSuggestion,
                                     "GuideMask(Clone)",
                                     "Back"};
// While one of these is shown, a standstill counts as explained, and NextButton() looks for
// buttons even during a running match.
constexpr std::array kWords = {"NetLoading",     "PopupMessage",   "PopupMessage1",         "PopupMessage5",
                               "UIPause(Clone)", "accreditPrompt", "UISwitchLoading(Clone)"};

}  // namespace

void Traveller::ActFor(double seconds) {
    for (const double end = Clock::Seconds() + seconds; Clock::Seconds() < end;) Act();
}

void Traveller::FindMatch(CallSite caller) {
    // Without this, quiet time before the call would count towards kLongestWait.
    m_lastNews = Clock::Seconds();
    for (const double end = Clock::Seconds() + kLongestWay; !HasFoundMatch(); Act()) {
        // If the last news came at 100 s, he is stuck after 160 s, even if much of kLongestWay
        // remains.
        const bool isStuck = Clock::Seconds() > m_lastNews + kLongestWait;
        if (!isStuck && Clock::Seconds() < end) continue;
        m_client.Picture("lost");
        throw Error(Format("{0}: {1}: {2}", caller.ToText(), isStuck ? "No way to continue" : "No match found in time",
                           Surroundings()));
    }
}

// Waits half a second, then taps the first button in kNextButtons that he can reach.
void Traveller::Act() {
    // At 60 frames per second, this runs 30 frames.
    for (int frame = 0; frame < m_client.setup.framesPerSecond / 2; ++frame) {
        if (Pupil::IsGuided()) m_pupil.Decide();
        m_client.Frame();
    }
    const std::string told = m_client.Tell();
    // Reads only lines that end with a newline.
    for (size_t from = 0, end; (end = told.find('\n', from)) != told.npos; from = end + 1) {
        Read(std::string_view(told).substr(from, end - from));
    }
    WatchCourt();
    SceneObject* const way = Pupil::IsGuided() ? nullptr : NextButton();
    if (!way) return;
    if (way->name == kAccountField) return SignIn(m_client, "player@example.org", "jump shot");
    const std::string path = way->path();
    const bool isInBox = path.find("PopupMessage") != path.npos || path.find("accreditPrompt") != path.npos;
    // The exchange empties onOffer before the call, so it runs once, and a handler that it sets
    // itself is kept. Nothing is tapped in this step; a later Act() answers the popup.
    if (isInBox && onOffer) return std::exchange(onOffer, {})();
    const bool isNameless = way->name == kSuggestion;
    // Stays set from now on. It tells a match that he chose from one that he was already in.
    m_hasChosen |= path.ends_with(kStart);
    m_client.Tap(*way);
    // "Form/Start" isn't among kNextButtons. Without this second tap, the next Act() would find
    // the suggestion button again and never confirm the name.
    SceneObject* const start = isNameless ? World::Instance().Find("Form/Start") : nullptr;
    if (start && m_client.IsInReach(*start)) m_client.Tap(*start);
}

void Traveller::Read(std::string_view line) {
    // Only these lines count as news. Messages and sounds don't, since they can go on while he has
    // no way to continue.
    constexpr std::array kKinds = {"scene ", "screen ", "popup ", "match ", "tap ", "wait screen"};
    if (std::ranges::none_of(kKinds, [line](std::string_view kind) { return line.starts_with(kind); })) return;
    m_lastNews = Clock::Seconds();
    // Keeps the last 12 events for the text of an error.
    if (m_recent.size() == 12) m_recent.erase(m_recent.begin());
    m_recent.emplace_back(line);
    // "popup PopupMessage: The server is closed." adds "The server is closed." to m_words. A popup
    // without text adds nothing.
    if (const size_t text = line.find(": "); line.starts_with("popup ") && text != line.npos) {
        m_words.emplace_back(line.substr(text + 2));
    }
    // Any popup text seen earlier counts as an explanation, however long ago it was shown.
    const bool isThrownOut = line == "scene Startup" || line == "scene CheckVersion";
    if (isThrownOut && m_words.empty() && m_mystery.empty())
        m_mystery = "The game went back to the login without a message.";
}

void Traveller::WatchCourt() {
    const GameMatch* const match = CurrentMatch();
    const double now = Clock::Seconds();
    // The timer restarts without a running match, at each new turn, and while the screen explains
    // the pause. If turn 7 begins at 100 s and is still on after 115 s, that is a mystery.
    if (!match || !match->running || match->curTurnID != m_turn || HasExplanation()) {
        m_lastTurn = now;
        // A new turn is news, so that sitting out a long match doesn't make him seem stuck.
        if (match && match->running && match->curTurnID != m_turn) m_lastNews = now;
        m_turn = match ? match->curTurnID : 0;
    } else if (now > m_lastTurn + kLongestStandstill && m_mystery.empty()) {
        m_mystery = Format("The match stands still without a message: {0}", Surroundings());
    }
}

bool Traveller::HasExplanation() const {
    return std::ranges::any_of(kWords, [this](const char* name) { return m_client.IsShown(name); });
}

SceneObject* Traveller::NextButton() const {
    const GameMatch* const match = CurrentMatch();
    const bool isPlaying = match && match->running && match->curState() != MatchStateType::eOver;
    // He doesn't tap his way out of a match that he chose. One that he didn't choose he leaves
    // through the buttons, and a finished one too.
    if (m_hasChosen && isPlaying && !HasExplanation()) return nullptr;
    std::vector<std::pair<std::string, SceneObject*>> objects;
    for (const BoxCollider* const collider : World::Instance().FindComponents<BoxCollider>()) {
        // The leading slash lets a name match only as a whole: "Back" fits "/Hall/Back" and
        // "/Back", but not "/Hall/GoBack".
        objects.emplace_back("/" + collider->object().path(), &collider->object());
    }
    // The names are the outer loop, so that their priority decides, not the order of the colliders
    // in the world.
    for (const std::string_view way : kNextButtons) {
        for (const auto& [path, object] : objects) {
            if (path.ends_with(Format("/{0}", way)) && m_client.IsInReach(*object)) return object;
        }
    }
    return nullptr;
}

bool Traveller::HasFoundMatch() const {
    // In a lesson, it is enough that WatchCourt() restarted its timer less than a second ago.
    if (Pupil::Step()) return Clock::Seconds() < m_lastTurn + 1;
    const GameMatch* const match = CurrentMatch();
    return m_hasChosen && match && match->running && match->curState() == MatchStateType::ePlaying;
}

std::string Traveller::Surroundings() const {
    std::string text =
        Format("scene {0}, client {1}", Scenes::Instance().active(), ClientStatus::Instance().curClientState);
    for (const std::string& line : m_recent) text += "\n    " + line;
    return text;
}

}  // namespace hc
