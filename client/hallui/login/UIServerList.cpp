/*
 * Joins the areas of all regions into one list and shows it in tabs of GROUP_SERVER_COUNT. The
 * position in that list decides everything: divided by the group size it gives the tab, and the
 * remainder gives the entry. InitServerGroup takes the list from ServerManager, SelectTab fills
 * the entries of one tab, and a click writes the choice back to ServerManager and passes it to the
 * login screen. The list is a copy of shared pointers, so InitServerGroup must run again after
 * ServerManager has received new areas.
 */
#include "client/hallui/login/UIServerList.h"

#include "base/Format.h"
#include "client/account/ServerManager.h"
#include "client/common/Texts.h"
#include "client/hallui/login/UILogin.h"
#include "client/resources/ResourceTag.h"
#include "client/ui/Popups.h"
#include "client/ui/Screens.h"
#include "client/ui/UIManager.h"
#include "stage/widgets/Grid.h"
#include "stage/widgets/Label.h"
#include "stage/widgets/Sprite.h"
#include "stage/widgets/Toggle.h"

namespace hc {

namespace {

// Converts channels from 0–255 to 0–1, with full opacity: ColourOf(9, 45, 55) gives about 0.035,
// 0.176 and 0.216.
constexpr Colour ColourOf(float red, float green, float blue) {
    return {red / 255, green / 255, blue / 255, 1};
}

constexpr Colour kOpen = {1, 1, 1, 1};
constexpr Colour kClosed = {0.5f, 0.5f, 0.5f, 1};

// Throws if the prefab can't be created, so callers get a reference that they needn't test.
SceneObject& MakePart(std::string_view path, SceneObject& grid) {
    SceneObject* const part = UIManager::Current()->CreateUI(path, &grid, ResourceTag::etUILoginControl);
    if (!part) throw MissingError(Format("There is no {0}.", path));
    return *part;
}

// The children are hidden, not destroyed, because TabAt and EntryAt find them again by their
// index.
void HideChildren(SceneObject& grid) {
    for (SceneObject* child : grid.children()) child->SetActive(false);
}

void ShowTab(SceneObject& tab, bool isSelected) {
    PartOf<Toggle>(tab, ".").set_value(isSelected);
    Label& title = PartOf<Label>(tab, "Title");
    title.set_colour(isSelected ? ColourOf(255, 255, 255) : ColourOf(9, 45, 55));
    title.set_effectColour(isSelected ? ColourOf(4, 33, 9) : ColourOf(171, 222, 236));
}

// Returns the player's level in a server area. If the login server hasn't sent the level, takes the one that is stored
// on this device, and copies it to `area`.
uint32_t RoleLevelIn(AreaInfo& area) {
    // Level 0 means that no level is known. If the device has stored 12, the first call writes 12
    // into the area and later calls return it directly. The change is seen by everyone who shares
    // this AreaInfo.
    if (!area.ListRoleInfo) area.ListRoleInfo.emplace();
    if (area.ListRoleInfo->level == 0) area.ListRoleInfo->level = ServerManager::Instance().GetRoleState(area.AreaID);
    return area.ListRoleInfo->level;
}

}  // namespace

std::string StateSpriteOf(const AreaInfo& area) {
    return area.IsOpen ? "dl_dian_lv" : "dl_dian_hui";
}

// `area` must not be null. Entries are reused for other tabs, so each part is set in both cases,
// shown or hidden, open or closed; otherwise traces of the previous area would remain.
void UIServerItem::SetServerInfo(std::shared_ptr<AreaInfo> area) {
    Data = std::move(area);
    PartOf<Label>(object(), "Name").set_text(Data->Name);
    PartOf(object(), "ServerState").SetActive(Data->Recommend);
    PartOf<Sprite>(object(), "Icon").set_spriteName(StateSpriteOf(*Data));
    // "." is the widget of the entry itself.
    for (const char* part : {".", "Name", "Icon", "ServerState"}) {
        PartOf<Widget>(object(), part).set_colour(Data->IsOpen ? kOpen : kClosed);
    }
    const uint32_t level = RoleLevelIn(*Data);
    PartOf<Label>(object(), "Level/Text").set_text(Format("Lv.{0}", level));
    PartOf(object(), "Level").SetActive(level > 0);
    PartOf(object(), "player").SetActive(level > 0);
}

// The two grids must be found first, because InitServerGroup starts by clearing them.
void UIServerList::OnCreated() {
    m_tabs = PartOf(object(), "Window/Left/Scroll/Grid");
    m_entries = PartOf(object(), "Window/Right/Scroll/Grid");
    AddClick(PartOf(object(), "Window/ButtonClose/ButtonClose"), [this](SceneObject&) { object().SetActive(false); });
    InitServerGroup();
}

void UIServerList::Clear() {
    m_areas.clear();
    HideChildren(*m_tabs);
    HideChildren(*m_entries);
}

void UIServerList::InitServerGroup() {
    Clear();
    const ServerManager& servers = ServerManager::Instance();
    for (const auto& region : servers.m_AllBigAreaInfoList) {
        m_areas.insert(m_areas.end(), region->AreaInfoList.begin(), region->AreaInfoList.end());
    }
    // Leaves the window without tabs and entries. Beyond this point m_areas.size() - 1 can't wrap
    // around.
    if (m_areas.empty()) return;

    const std::string title = CommonFunction::GetConstString("LOGIN_SERVER_AREA_INTERVAL");
    // With 23 areas this makes three tabs, titled with the ranges 1 to 10, 11 to 20 and 21 to 23.
    for (size_t first = 0; first < m_areas.size(); first += GROUP_SERVER_COUNT) {
        SceneObject& tab = TabAt(first / GROUP_SERVER_COUNT);
        tab.SetActive(true);
        const size_t last = std::min(first + GROUP_SERVER_COUNT, m_areas.size());
        PartOf<Label>(tab, "Title").set_text(Format(title, first + 1, last));
    }
    PartOf<Grid>(*m_tabs, ".").LayOut();

    // Without a last area, the tab of the final area is opened: with 23 areas that is position 22,
    // in tab 2 counted from 0.
    size_t chosen = m_areas.size() - 1;
    if (servers.m_LastLoginAreaId != 0) {
        const std::shared_ptr<AreaInfo> last = servers.GetAreaInfoByAreaId(servers.m_LastLoginAreaId);
        for (size_t i = 0; i < m_areas.size(); ++i) {
            // Compares pointers, not IDs. If the last area is no longer in the list, `last` is
            // null, nothing matches, and the final tab stays the choice.
            m_areas[i]->IsDefaultArea = m_areas[i] == last;
            if (m_areas[i] == last) chosen = i;
        }
    }
    SelectTab(chosen / GROUP_SERVER_COUNT);
    ShowLastServer();
}

// New tabs are appended, so `index` may be at most the number of existing ones. Tabs are not
// removed here, so the index captured by the click handler stays right.
SceneObject& UIServerList::TabAt(size_t index) {
    if (index < m_tabs->childCount()) return m_tabs->child(index);
    SceneObject& tab = MakePart("Prefab/GUI/ServerButton", *m_tabs);
    tab.name = Format("Tab{0}", index + 1);
    AddClick(tab, [this, index](SceneObject&) { SelectTab(index); });
    return tab;
}

UIServerItem& UIServerList::EntryAt(size_t index) {
    if (index < m_entries->childCount()) return PartOf<UIServerItem>(m_entries->child(index), ".");
    SceneObject& object = MakePart("Prefab/GUI/ServerItem", *m_entries);
    object.name = Format("Area{0}", index + 1);
    UIServerItem& entry = object.AddComponent<UIServerItem>();
    // The handler reads entry.Data at the time of the click, because the entry shows another area
    // after each change of tab.
    AddClick(object, [this, &entry](SceneObject&) { OnServerItemClick(*entry.Data); });
    return entry;
}

void UIServerList::SelectTab(size_t index) {
    for (size_t i = 0; i < m_tabs->childCount(); ++i) ShowTab(m_tabs->child(i), i == index);
    HideChildren(*m_entries);
    const size_t first = index * GROUP_SERVER_COUNT;
    // The last tab may be shorter: with 23 areas, tab 2 starts at position 20 and fills three
    // entries. The others stay hidden.
    for (size_t i = 0; i < GROUP_SERVER_COUNT && first + i < m_areas.size(); ++i) {
        UIServerItem& entry = EntryAt(i);
        entry.SetServerInfo(m_areas[first + i]);
        entry.object().SetActive(true);
    }
    PartOf<Grid>(*m_entries, ".").LayOut();
}

void UIServerList::ShowLastServer() {
    const ServerManager& servers = ServerManager::Instance();
    const std::shared_ptr<AreaInfo> area = servers.GetAreaInfoByAreaId(servers.m_LastLoginAreaId);
    // An area that is not in the list counts as level 0. The row is then hidden, and the return
    // below keeps the null area from being used.
    const uint32_t level = area ? RoleLevelIn(*area) : 0;
    SceneObject& row = PartOf(object(), "Window/Right/Up");
    row.SetActive(level > 0);
    if (SceneObject* const hint = object().Find("Window/Right/Hint")) hint->SetActive(level == 0);  // optional
    if (level == 0) return;
    PartOf<Label>(row, "Name").set_text(servers.GetLastRoleName());
    PartOf<Label>(row, "Server").set_text(area->Name);
    PartOf<Label>(row, "Lever").set_text(Format("Lv.{0}", level));
    PartOf<Sprite>(row, "Icon").set_spriteName(StateSpriteOf(*area));
}

void UIServerList::OnServerItemClick(const AreaInfo& area) {
    if (!UILogin::Instance) return;
    // The window closes for a closed area too, but then the earlier choice is kept.
    object().SetActive(false);
    if (!area.IsOpen) {
        CommonFunction::ShowPopupMsg(CommonFunction::GetConstString("LOGIN_SERVER_CLOSED"));
        return;
    }
    ServerManager& servers = ServerManager::Instance();
    // Looked up by ID, because CurrentChooseArea shares ownership and the parameter is only a
    // reference.
    servers.CurrentChooseArea = servers.GetAreaInfoByAreaId(area.AreaID);
    servers.m_LastLoginAreaId = area.AreaID;
    UILogin::Instance->UpdateServerInfo(servers.CurrentChooseArea.get());
}

}  // namespace hc
