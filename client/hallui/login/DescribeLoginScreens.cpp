/*
 * Binds the C++ classes of the login screens to the string names under which templates and scripts
 * refer to them. The screens are registered as components, while the announcement table and its
 * items are registered as plain classes. The strings and member names here are therefore an
 * interface: renaming one breaks the templates and scripts that use it.
 */
#include "client/hallui/login/DescribeLoginScreens.h"

#include "client/hallui/login/AnnouncementConfig.h"
#include "client/hallui/login/UIAnnoucement.h"
#include "client/hallui/login/UILoading.h"
#include "client/hallui/login/UILogin.h"
#include "client/hallui/login/UIServerList.h"
#include "stage/objects/Describe.h"

namespace hc {

void DescribeLoginScreens() {
    DescribeComponent<UILogin>("UILogin")
        .HC_MEMBERS(UILogin, bgTexName)
        .ForScripts()
        .HC_MEMBERS(UILogin, Instance, AnnounceNotice);
    DescribeComponent<UIServerList>("UIServerList");
    DescribeComponent<UILoading>("UILoading").HC_MEMBERS(UILoading, staticBgTexture, staticTip);
    DescribeComponent<UIAnnoucement>("UIAnnoucement");
    ClassInfo::Describe<AnnouncementItem>("AnnouncementItem")
        .Constructor<>()
        .HC_MEMBERS(AnnouncementItem, title, label, info, is_open, version);
    ClassInfo::Describe<AnnouncementConfig, ConfigBase>("AnnouncementConfig")
        .HC_MEMBERS(AnnouncementConfig, name, AnnouncementItems)
        .HC_FUNCTIONS(AnnouncementConfig, GetOpenItem);
}

}  // namespace hc
