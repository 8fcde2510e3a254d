// Lets the button beside it open a page. As long as there is no such page, the button is not there either.
//
//     terms_btn : UISettings/LinkRow
//       + PageLink                page=UISettings/UITerms
//
// The page can be given one word: page=Common/UIChances argument=wheel.
#pragma once

#include <string>

#include "engine/scene/Component.h"

namespace Taplo {

class PageLink : public engine::Component {
public:
    std::string page;  // its path
    std::string argument;

    void Created() override;
};

}  // namespace Taplo
