// What is worn, and what is being tried on, for each offer of the clothing shop.
#pragma once

#include <cstdint>
#include <memory>
#include <vector>

namespace hc {

class FashionShopConfigItem;

struct FDItem {
    void init(const FashionShopConfigItem& offer);

    uint32_t _fashionID = 0;
    uint32_t _gender = 0;
    bool _isDressOn = false;
    bool _isTry = false;
    bool _isExpired = false;  // in spite of its name: the piece is held, and has time left
};

class FDItemMgr {
public:
    void init();
    // None, and an error in the log, for what the shop doesn't offer.
    std::shared_ptr<FDItem> getFDItemByFashionID(uint32_t fashionId) const;
    void setAllNotTry();

    std::vector<std::shared_ptr<FDItem>> _FDItems;
};

}  // namespace hc
