// Lets the button beside it open a page. As long as there is no such page, the button is not there either.
//
//     terms_btn : UISettings/LinkRow
//       + PageLink                page=UISettings/UITerms
#pragma once

#include <string>

#include "engine/scene/Component.h"

namespace Taplo {

class PageLink : public engine::Component {
public:
    std::string page;  // its path

    void Created() override;
};

}  // namespace Taplo
