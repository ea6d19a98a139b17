/*
 * Shows incoming notices one after another in a bar and then copies them to the world chat.
 * AnnouncementHandler() prepares and queues a text, and AnmtMsgHander() plays the front of the
 * queue. The text stays in the queue until OnScrolled() removes it, starts the next one and passes
 * it to the chat. Notices that arrive outside the home state are dropped.
 */
#include "client/hallui/login/AnnouncementManager.h"

#include "base/Debug.h"
#include "base/ParseNumber.h"
#include "base/Text.h"
#include "client/account/MainPlayer.h"
#include "client/common/GameSystemSateManager.h"
#include "client/halltables/GoodsConfig.h"
#include "client/hallui/login/UIAnnoucement.h"
#include "client/net/Links.h"
#include "client/ui/Screens.h"
#include "client/ui/UIManager.h"
#include "matchcore/config/ConfigManager.h"
#include "schema/msg/Chat.h"
#include "schema/msg/Connection.h"

namespace hc {

namespace {

constexpr uint32_t kNoticeChannel = 2;
constexpr size_t kLongestChat = 100;

// Returns the text from the first "{" to the last "}" of the first line that has both; empty if there is none.
std::string_view PlaceholderIn(std::string_view content) {
    for (const std::string_view line : Split(content, '\n')) {
        const size_t open = line.find('{');
        const size_t close = line.rfind('}');
        // Without a "{", `open` is npos, the largest value, so the comparison fails as it should.
        if (close != line.npos && open < close) return line.substr(open, close - open + 1);
    }
    return {};
}

// The text between the braces must be a goods id: "{1203}" is replaced by the name of goods 1203,
// wherever it occurs. For unknown goods the placeholder is just removed.
std::string WithGoodsName(const std::string& content) {
    const std::string_view placeholder = PlaceholderIn(content);
    if (placeholder.empty()) return content;
    const auto id = ParseStrict<uint32_t>(placeholder.substr(1, placeholder.size() - 2));
    const GoodsAttrConfig* const goods = ConfigManager::GetConfig<GoodsConfig>()->GetgoodsAttrConfig(id);
    return ReplaceAll(content, placeholder, goods ? goods->name() : "");
}

}  // namespace

AnnouncementManager::AnnouncementManager() {
    m_states = GameSystemSateManager::Instance().OnGameSystemSateChange.Add([this](GameSystemSate, GameSystemSate now) {
        // Set before onStateChange(), so its listeners see the new value.
        isShow = now == GameSystemSate::GAME_STATE_HOME;
        onStateChange();
    });
    m_notices =
        Links::Instance().platHandler.RegisterHandler(msg::MsgID::NoticeToClientID, [this](const PackPtr& pack) {
            AnnouncementHandler(pack->Deserialize<msg::NoticeToClient>().content.value_or(""));
        });
}

void AnnouncementManager::AnnouncementHandler(const std::string& content) {
    std::string text = WithGoodsName(content);
    if (text.starts_with('#')) text.erase(0, 1);
    if (!isShow) return;
    if (text.empty()) return Debug::LogWarning("content is null or empty!!");
    // When the queue is full, the new notice is dropped and the waiting ones stay.
    if (announcementQueue.size() < capacity) announcementQueue.push_back(std::move(text));
    AnmtMsgHander();
}

void AnnouncementManager::AnmtMsgHander() {
    UIAnnoucement& bar = PartOf<UIAnnoucement>(UIManager::Current()->BasePanel(), "UIAnnouncement");
    bar.object().SetActive(!announcementQueue.empty());
    // A running text isn't interrupted; the next one waits for OnScrolled().
    if (!announcementQueue.empty() && !bar.isRunning) bar.PlayTween(announcementQueue.front());
}

// Call this only while the queue holds the text that was played, since front() needs an element.
// The bar's isRunning must be false by then, or the next text doesn't start.
void AnnouncementManager::OnScrolled() {
    std::string text = std::move(announcementQueue.front());
    announcementQueue.pop_front();
    AnmtMsgHander();
    AddAnmtToChat(std::move(text));
}

void AnnouncementManager::AddAnmtToChat(std::string text) {
    MainPlayer& player = MainPlayer::Instance();
    msg::ChatBroadcast& line = player.WorldChatList.emplace_back();
    line.type = kNoticeChannel;
    line.info.emplace().content = std::move(text);
    // The 101st line pushes out the oldest. `line` must not be used after this, because erasing
    // can invalidate it.
    if (player.WorldChatList.size() > kLongestChat) player.WorldChatList.erase(player.WorldChatList.begin());
    player.onNewChatMessage();
}

}  // namespace hc
