#include "game/ui/page/PageBase.h"

#include <stdexcept>

#include "engine/scene/ComponentType.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Canvas.h"
#include "game/framework/events/EventKeys.h"
#include "game/framework/events/EventManager.h"
#include "game/ui/page/PageManager.h"

namespace Taplo {

const bool PageBase::isDescribed = (engine::Describe<PageBase>("PageBase")
                                        .Field("_isPopup", &PageBase::_isPopup)
                                        .Field("_isStackPopup", &PageBase::_isStackPopup)
                                        .Field("_isSingleton", &PageBase::_isSingleton)
                                        .Field("_isCloseOnSceneUnload", &PageBase::_isCloseOnSceneUnload)
                                        .Field("_isCached", &PageBase::_isCached)
                                        .Field("_isAutoRelease", &PageBase::_isAutoRelease),
                                    true);

void PageBase::TakeLayer() {
    auto* canvas = Get<engine::Canvas>();
    if (!canvas) throw std::runtime_error("the page '" + Object().Name() + "' has no Canvas");
    canvas->order += DrawOrder::kPages;
    canvas->sortingLayer = "Default";
}

// --- What the scene tells ---

// The page is made here and not in Created, because by now everything below it has been created and can be bound.
void PageBase::Enabled() {
    if (!_wasMade) {
        _wasMade = true;
        try {
            TakeLayer();
            OnCreate();
        } catch (...) {
            _failure = std::current_exception();
        }
    }
    if (_failure) return;
    OnResume();
    if (_isStarted) OnStart();
    Announce(true);
}

void PageBase::Started() {
    if (_failure) return;
    _isStarted = true;
    OnStart();
}

void PageBase::Disabled() {
    if (_failure) return;
    OnHide();
    Announce(false);
}

void PageBase::Destroyed() {
    if (_failure) return;
    if (_wasOpened && !_isClosed) {  // somebody destroyed it, or its scene, instead of closing it
        _isCached = false;
        _afterLeaving = nullptr;
        if (auto* manager = PageManager::Instance())
            manager->ClosePage(*this);
        else
            MarkClosed();
    }
    OnRelease();
}

// The level in play pauses while anything keeps the player from the board. A toast does not.
void PageBase::Announce(bool isShown) {
    if (isShown == _isAnnounced) return;
    int order = Get<engine::Canvas>()->order - DrawOrder::kPages;
    bool isToast = order >= DrawOrder::kToasts && order < DrawOrder::kLoading;
    if (order < DrawOrder::kPopups || isToast) return;
    _isAnnounced = isShown;
    if (auto* events = EventManager::Instance()) events->Publish(isShown ? EventKeys::EventPopUIShow : EventKeys::EventPopUIHide);
}

// --- What the page manager tells ---

void PageBase::MarkOpened(const PageArgs& args) {
    _wasOpened = true;
    _motion.Stop();
    _isClosing = false;
    _isClosed = false;
    if (!_closed.IsPending()) _closed = {};
    OnOpen(args);
}

void PageBase::MarkClosed() {
    _isClosed = true;
    EndLeaving();  // also when somebody else was faster
    _closed.Set();
    OnClosed();
}

void PageBase::Cover() {
    if (_isClosed || _isClosing || _isLeaving) return;
    Object().SetActive(false);
    OnCovered();
}

void PageBase::Uncover() {
    Object().SetActive(true);
    OnUncovered();
}

// --- Closing and moving ---

void PageBase::Close() {
    if (!_isClosed) PageManager::Instance()->ClosePage(*this);
}

Task<> PageBase::CloseAsync() {
    if (_isClosed || _isClosing) co_return;
    struct Closing {
        bool& flag;
        ~Closing() { flag = false; }
    } closing{_isClosing};
    _isClosing = true;
    PageManager::Instance()->ClosePage(*this);
}

void PageBase::LeaveAnd(std::function<void()> then) {
    if (_isClosed || std::exchange(_isLeaving, true)) return;
    CountLock(+1);
    _afterLeaving = std::move(then);
    _motion.Go().OnComplete([this] {
        EndLeaving();
        Close();
    });
}

void PageBase::EndLeaving() {
    if (!std::exchange(_isLeaving, false)) return;
    CountLock(-1);
    if (const auto then = std::exchange(_afterLeaving, nullptr)) then();
}

void PageBase::CountLock(int change) {
    _locks += change;
    Object().GetOrAdd<engine::CanvasGroup>().isAnswering = _locks == 0;
}

PageLock::PageLock(PageBase& page) : _page(page) { page.CountLock(+1); }

PageLock::~PageLock() {
    if (_page) _page->CountLock(-1);
}

}  // namespace Taplo
