#include "game/ui/page/PageManager.h"

#include <algorithm>
#include <stdexcept>

#include "engine/core/Log.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "game/framework/assets/AssetLoaderBase.h"
#include "game/framework/util/SceneLook.h"

namespace Taplo {

using engine::SceneObject;
using engine::The;

namespace {

// Pages may have been destroyed with their scene.
void DropGone(std::vector<Ref<PageBase>>& pages) {
    std::erase_if(pages, [](auto& page) { return !page; });
}

std::runtime_error NoSuchPage(const std::string& pagePath) { return std::runtime_error("there is no page '" + pagePath + "'"); }

// Built below this, a template's components exist but do not live yet: what the page says of itself can be read,
// and what it replaces can go, before it is made.
class Nursery {
public:
    explicit Nursery(SceneObject* parent) : _object(SceneObject::Create("New page", parent)) { _object.SetActive(false); }
    ~Nursery() { _object.Destroy(); }
    SceneObject& Object() const { return _object; }

private:
    SceneObject& _object;
};

}  // namespace

void PageManager::OnInit() {
    _pageSettings = SettingsBase::GetSettingsOrDefaults<PageSettings>();
    auto& scene = The<engine::Scene>();
    scene.onLoaded.Add(engine::Bind<&PageManager::OnSceneLoaded>(this));
    scene.onUnloaded.Add(engine::Bind<&PageManager::OnSceneUnloaded>(this));
}

engine::Canvas* PageManager::GetRootCanvas() const { return _pageRoot ? _pageRoot->Get<engine::Canvas>() : nullptr; }

// --- Opening ---

Task<Ref<PageBase>> PageManager::Open(std::string pagePath, Place place, PageArgs args, ClassTest isRight) {
    const std::string pageName = GetPageName(pagePath);
    PageBase* page = TakeCachedPage(pageName, isRight);
    if (page) {
        ReuseCachedPage(place, pageName, *page);
    } else {
        const PageTemplate pageTemplate = co_await LoadPageTemplateAsync(pagePath);
        if (place.isGiven && !place.parent) throw engine::TaskCancelled();
        page = InstantiatePage(pageName, *pageTemplate, place, isRight);
    }
    if (page) ShowPage(*page, place, args);
    co_return page;
}

PageBase* PageManager::Create(const std::string& pageName, const engine::Template* given, Place place, const PageArgs& args,
                              ClassTest isRight) {
    PageBase* page = TakeCachedPage(pageName, isRight);
    if (page) {
        ReuseCachedPage(place, pageName, *page);
    } else {
        const PageTemplate loaded = given ? nullptr : LoadPageTemplate(pageName);
        page = InstantiatePage(pageName, given ? *given : *loaded, place, isRight);
    }
    if (page) ShowPage(*page, place, args);
    return page;
}

// A cached page of another class stays where it is.
PageBase* PageManager::TakeCachedPage(const std::string& pageName, ClassTest isRight) {
    auto cached = _pageCache.find(pageName);
    if (cached == _pageCache.end()) return nullptr;
    DropGone(cached->second);
    auto found = std::ranges::find_if(cached->second, [&](auto& page) { return isRight(*page); });
    if (found == cached->second.end()) return nullptr;
    PageBase* page = found->Get();
    cached->second.erase(found);
    return page;
}

void PageManager::ReuseCachedPage(const Place& place, const std::string& pageName, PageBase& page) {
    CloseSingletonInstances(place, pageName, page);
    SceneObject* parent = ParentAt(place);
    if (page.Object().Parent() == parent)
        page.Object().SetAsLastSibling();
    else
        page.Object().SetParent(parent);
}

Task<PageManager::PageTemplate> PageManager::LoadPageTemplateAsync(std::string pagePath) {
    if (auto kept = _templates.find(pagePath); kept != _templates.end()) co_return kept->second;
    PageTemplate loaded = co_await AssetLoaderBase::Instance()->Load<engine::Template>(pagePath);
    if (!loaded) throw NoSuchPage(pagePath);
    if (!_templates.try_emplace(pagePath, loaded).second) AssetLoaderBase::Instance()->Release(pagePath);
    co_return loaded;
}

PageManager::PageTemplate PageManager::LoadPageTemplate(const std::string& pagePath) {
    if (auto kept = _templates.find(pagePath); kept != _templates.end()) return kept->second;
    PageTemplate loaded = AssetLoaderBase::Instance()->LoadResource<engine::Template>(pagePath);
    if (!loaded) throw NoSuchPage(pagePath);
    return loaded;
}

PageBase* PageManager::InstantiatePage(const std::string& pageName, const engine::Template& pageTemplate, const Place& place,
                                       ClassTest isRight) {
    SceneObject* parent = ParentAt(place);
    Nursery nursery(parent);
    SceneObject& element = pageTemplate.Build(&nursery.Object());
    PageBase* page = element.Get<PageBase>();
    if (!page) return nullptr;
    if (!isRight(*page)) throw std::runtime_error("the page '" + pageName + "' is of another class than its opener expects");

    CloseSingletonInstances(place, pageName, *page);
    if (_pageSettings.isUICameraTargetLayerMask) LayerUtil::SetLayerRecursive(element, _pageSettings.uiLayer);
    element.SetName(pageName);
    element.SetParent(parent, false);
    element.SetActive(true);

    for (auto* made : element.GetAllBelow<PageBase>(true)) {
        if (!made->_failure) continue;
        element.Destroy();
        std::rethrow_exception(made->_failure);
    }
    return page;
}

void PageManager::CloseSingletonInstances(const Place& place, const std::string& pageName, const PageBase& page) {
    if (!place.isGiven && page._isSingleton) ClosePagesByName(pageName);
}

void PageManager::ShowPage(PageBase& page, const Place& place, const PageArgs& args) {
    page._isClosed = false;
    try {
        page.Announce(true);  // before the page beneath it goes, so that the game does not go on for a moment
        if (!place.isGiven) {
            RegisterOpenPage(page);
            if (page.IsInStack()) CoverPreviousPopup();
        }
        page.MarkOpened(args);
        if (_onPageOpened) _onPageOpened(page);
        if (!page.IsClosed()) page.Object().SetActive(true);
    } catch (...) {
        ClosePage(page);
        throw;
    }
}

void PageManager::RegisterOpenPage(PageBase& page) {
    Pages& pages = _openPages[page.Object().Name()];
    DropGone(pages);
    if (std::ranges::find(pages, &page) == pages.end()) pages.push_back(page);
    if (page.IsInStack()) _popupStack.push_back(page);
}

void PageManager::CoverPreviousPopup() {
    DropGone(_popupStack);
    if (_popupStack.size() >= 2) _popupStack[_popupStack.size() - 2]->Cover();
}

// --- Closing ---

bool PageManager::IsPopupShown() const {
    for (auto& [name, pages] : _openPages)
        for (auto& page : pages) {
            if (!page || page->_isLeaving || !page->Object().IsActive()) continue;
            const int order = page->Get<engine::Canvas>()->order - DrawOrder::kPages;
            if (order >= DrawOrder::kPopups && order < DrawOrder::kGuides) return true;
        }
    return false;
}

void PageManager::ClosePage(PageBase& page) {
    if (page._isClosed) return;
    SceneObject& element = page.Object();
    if (auto pages = _openPages.find(element.Name()); pages != _openPages.end())
        std::erase_if(pages->second, [&](auto& open) { return open == &page; });

    DropGone(_popupStack);
    if (auto place = std::ranges::find(_popupStack, &page); place != _popupStack.end()) {
        const bool wasNewest = place + 1 == _popupStack.end();
        _popupStack.erase(place);
        if (wasNewest && !_popupStack.empty()) _popupStack.back()->Uncover();
        if (page._isClosed) return;  // whoever came to light has closed it
    }

    // A page goes all the same when its own farewell fails.
    std::exception_ptr failure;
    auto close = [&](PageBase& closed) {
        try {
            closed.MarkClosed();
            if (_onPageClosed) _onPageClosed(closed);
        } catch (...) {
            if (!failure) failure = std::current_exception();
        }
    };
    close(page);
    const auto nested = element.GetAllBelow<PageBase>();
    for (Ref<PageBase> below : Pages(nested.begin(), nested.end()))
        if (below && below != &page && below->Object().IsActive() && !below->_isClosed) close(*below);

    if (page._isCached) {
        CachePage(page);
    } else {
        if (page._isAutoRelease && _templates.erase(element.Name())) AssetLoaderBase::Instance()->Release(element.Name());
        element.Destroy();
    }
    if (failure) std::rethrow_exception(failure);
}

void PageManager::CachePage(PageBase& page) {
    Pages& pages = _pageCache[page.Object().Name()];
    if (std::ranges::find(pages, &page) == pages.end()) pages.push_back(page);
    page.Object().SetActive(false);
    page.EndTasks();
}

PageBase* PageManager::GetPage(std::string_view pageName) const {
    auto pages = _openPages.find(pageName);
    if (pages == _openPages.end()) return nullptr;
    for (auto& page : pages->second)
        if (page) return page.Get();
    return nullptr;
}

void PageManager::ClosePagesByName(std::string_view pageName, bool onlyCloseOnSceneUnload) {
    auto found = _openPages.find(pageName);
    if (found == _openPages.end()) return;
    const Pages pages = found->second;
    for (auto page = pages.rbegin(); page != pages.rend(); ++page)
        if (*page && (!onlyCloseOnSceneUnload || (*page)->_isCloseOnSceneUnload)) ClosePage(**page);
}

void PageManager::ClosePagesOnSceneUnload() {
    for (auto& [name, pages] : _openPages) ClosePagesByName(name, true);
}

Task<> PageManager::PreloadPages(std::vector<std::string> pagePaths) {
    for (auto& path : pagePaths) {
        try {
            co_await LoadPageTemplateAsync(path);
        } catch (const std::runtime_error& missing) {
            engine::LogWarning("not preloaded: {}", missing.what());
        }
    }
}

// --- Scenes ---

void PageManager::OnSceneUnloaded() {
    if (_pageSettings.isClearUIOnSceneUnload) ClosePagesOnSceneUnload();
}

// Pages that lie directly under a canvas at the top of a scene come into the manager's care.
Task<> PageManager::AdoptScenePages() {
    co_await engine::NextFrame(engine::Phase::PreUpdate);
    const auto isUnderRootCanvas = [](const SceneObject& element) {
        const SceneObject* parent = element.Parent();
        return parent && parent->Get<engine::Canvas>() && (!parent->Parent() || !parent->Parent()->Parent());
    };
    const auto shown = The<engine::Scene>().FindAll<PageBase>();
    for (Ref<PageBase> page : Pages(shown.begin(), shown.end())) {
        if (!page || page->_wasOpened || page->_failure || !isUnderRootCanvas(page->Object())) continue;
        if (_pageRoot && page->Object().Parent() != _pageRoot.Get()) page->Object().SetParent(_pageRoot.Get(), false);
        RegisterOpenPage(*page);
        const auto nested = page->Object().GetAllBelow<PageBase>();
        for (Ref<PageBase> opened : Pages(nested.begin(), nested.end())) {
            if (!opened || opened->_wasOpened || opened->_failure) continue;
            opened->MarkOpened({});
            if (_onPageOpened) _onPageOpened(*opened);
        }
    }
}

}  // namespace Taplo
