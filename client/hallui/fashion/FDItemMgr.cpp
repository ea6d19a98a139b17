/*
 * Builds one FDItem for each offer of the shop, in the order of configsSort, and finds items by
 * their id. The values are a snapshot: later changes to an offer show up only after another init.
 */
#include "client/hallui/fashion/FDItemMgr.h"

#include "base/Debug.h"
#include "client/account/FashionShopConfig.h"
#include "client/account/FashionShopConfigItem.h"
#include "matchcore/config/ConfigManager.h"

namespace hc {

void FDItem::init(const FashionShopConfigItem& offer) {
    _fashionID = offer._fashionID;
    _gender = FashionShopConfigItem::getGender(offer._fashionID);
    _isDressOn = offer.isDressOn();
    _isTry = false;
    _isExpired = offer.isInDate();
}

void FDItemMgr::init() {
    // Items that callers still hold survive this, but they leave the list, so setAllNotTry no
    // longer reaches them.
    _FDItems.clear();
    for (const auto& offer : ConfigManager::GetConfig<FashionShopConfig>()->configsSort) {
        _FDItems.emplace_back(std::make_shared<FDItem>())->init(*offer);
    }
}

std::shared_ptr<FDItem> FDItemMgr::getFDItemByFashionID(uint32_t fashionId) const {
    for (const auto& item : _FDItems) {
        if (item->_fashionID == fashionId) return item;
    }
    Debug::LogErrorFormat("cannnot find in FDItemMgr for fashionId={0}", fashionId);
    return nullptr;
}

void FDItemMgr::setAllNotTry() {
    for (const auto& item : _FDItems) item->_isTry = false;
}

}  // namespace hc
