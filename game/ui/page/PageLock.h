// As long as one lives, no button of its page answers: for an advert, a claim, whatever must not be asked for twice.
//
//     const PageLock lock = Lock();
//     if (co_await ShowAdvert()) ...
#pragma once

#include <utility>

#include "engine/core/Ref.h"

namespace Taplo {

class PageBase;

class [[nodiscard]] PageLock {
public:
    explicit PageLock(PageBase& page);
    PageLock(PageLock&& other) noexcept : _page(std::exchange(other._page, nullptr)) {}
    PageLock& operator=(PageLock other) noexcept {
        std::swap(_page, other._page);
        return *this;
    }
    ~PageLock();

private:
    engine::Ref<PageBase> _page;
};

}  // namespace Taplo
