// The window in which a player picks his server area: a tab for each ten areas, and an entry for each area of the
// chosen tab. Tabs and entries are created when they are first needed, and then reused.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "stage/objects/Component.h"

namespace hc {

struct AreaInfo;

// Returns the name of the sprite that shows whether an area is open: a green or a grey lamp in the login atlas.
std::string StateSpriteOf(const AreaInfo& area);

class UIServerItem : public Component {
public:
    std::shared_ptr<AreaInfo> Data;

    void SetServerInfo(std::shared_ptr<AreaInfo> area);
};

class UIServerList : public Component {
public:
    static constexpr size_t GROUP_SERVER_COUNT = 10;

    // Shows the areas from ServerManager, and opens the tab of the area that was chosen last.
    void InitServerGroup();
    void Clear();
    bool isEmpty() const { return m_areas.empty(); }

protected:
    void OnCreated() override;

private:
    SceneObject& TabAt(size_t index);
    UIServerItem& EntryAt(size_t index);
    void SelectTab(size_t index);
    void ShowLastServer();
    void OnServerItemClick(const AreaInfo& area);

    std::vector<std::shared_ptr<AreaInfo>> m_areas;  // the areas of all regions
    Ref<SceneObject> m_tabs;
    Ref<SceneObject> m_entries;
};

}  // namespace hc
