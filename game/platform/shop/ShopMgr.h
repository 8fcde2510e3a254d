// The shop, where coins, diamonds and gold buy boosters and each other.
#pragma once

#include <memory>

#include "engine/draw/Sprite.h"
#include "game/config/ShopCfg.h"
#include "game/framework/singletons/ManagerSingleton.h"

namespace Taplo {

class ShopMgr : public ManagerSingleton<ShopMgr> {
public:
    void Init() override;
    void Open() override;

    const ShopCfg& Goods() const { return *_shopCfg; }
    static engine::SpritePtr GetSprite(const std::string& name);  // while the page is there

    // Goods that nobody keeps, and prices that nobody can pay, have no place on the shelves.
    static bool CanSell(const ShopCfgEntry& row);
    // Takes the price and delivers the goods, both or neither. False when the player has too little, or no room for them.
    static bool Buy(const ShopCfgEntry& row, float delay = 0);  // seconds until what was bought shows

private:
    std::shared_ptr<const ShopCfg> _shopCfg = std::make_shared<ShopCfg>();  // without a table there is nothing to sell
};

}  // namespace Taplo
