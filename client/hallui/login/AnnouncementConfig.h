// The table of announcements that scripts of the hall show.
#pragma once

#include <string>
#include <vector>

#include "matchcore/config/ConfigBase.h"

namespace hc {

struct AnnouncementItem {
    std::string title;
    std::string label;
    std::string info;
    uint32_t is_open = 0;  // 1: the announcement is shown
    float version = 0;
};

class AnnouncementConfig : public ConfigBase {
public:
    AnnouncementConfig();

    // Returns the first announcement that is to be shown, or nullptr.
    const AnnouncementItem* GetOpenItem() const;
    void ParseFileTxt(std::string_view text);

    std::string name = "Announcement";
    std::vector<AnnouncementItem> AnnouncementItems;
};

}  // namespace hc
