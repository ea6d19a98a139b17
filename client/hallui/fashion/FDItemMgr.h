// The state of each piece of clothing in the shop: whether the player owns it, wears it, or is trying it on.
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
    bool _isExpired = false;  // despite its name: the player has the piece, and it hasn't expired
};

class FDItemMgr {
public:
    void init();
    // Returns nullptr, and logs an error, for a piece that the shop doesn't offer.
    std::shared_ptr<FDItem> getFDItemByFashionID(uint32_t fashionId) const;
    void setAllNotTry();

    std::vector<std::shared_ptr<FDItem>> _FDItems;
};

}  // namespace hc
