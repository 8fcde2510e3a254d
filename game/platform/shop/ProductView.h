// Shows what is sold for real money, in the shop and wherever it is paid.
#pragma once

#include "game/config/PurchaseCfg.h"

namespace engine {
class Image;
class Label;
}  // namespace engine

namespace Taplo {

struct ProductView {
    static void Show(const PurchaseCfgEntry& row, engine::Image& icon, engine::Label& text);
};

}  // namespace Taplo
