#include "client/session/NetLoading.h"

#include <string>

#include "client/ui/Screens.h"
#include "client/ui/UIManager.h"
#include "stage/objects/SceneObject.h"
#include "stage/widgets/Label.h"
#include "stage/widgets/Panel.h"

namespace hc {

NetLoading* NetLoading::Current() {
    const UIManager* const manager = UIManager::Current();
    return manager ? dynamic_cast<NetLoading*>(manager->m_uiNetLoading.get()) : nullptr;
}

void NetLoading::OnCreated() {
    m_info = PartOf<Label>(object(), "Info");
    PartOf<Panel>(object(), ".").depth = UIManager::topPanelDepth;
    object().staysAcrossScenes = true;
}

bool NetLoading::play() const {
    return object().activeSelf();
}

void NetLoading::Hide() {
    object().SetActive(false);
}

void NetLoading::Show(std::string_view words) {
    object().SetActive(true);
    m_info->set_text(std::string(words));
}

}  // namespace hc
