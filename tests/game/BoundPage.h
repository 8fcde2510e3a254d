// A template with nothing but the elements that a page's class binds, for tests of what pages do, whatever they look like.
#pragma once

#include <map>
#include <set>
#include <string>

#include "game/ui/page/Bind.h"
#include "tests/game/PageStage.h"

namespace Taplo {

template <class Stage = PageStage>
class BoundPages : public Stage {
protected:
    template <class Page>
    void WriteBoundPage(const std::string& flags = "_isPopup") {
        const std::string name(engine::ShortTypeName<Page>());
        const std::string top = name + " stretch\n  + Canvas order=200\n  + " + name + " " + flags + "\n";
        const std::string empty = "Empty/" + name;
        this->WritePage(empty, top);
        try {
            this->Open(empty);
        } catch (const ElementsMissing& missing) {
            Branch root;
            for (auto& element : missing.elements) root.Add(element.path, element.type);
            this->WritePage(Page::Path, top + root.Lines("  "));
        }
    }

private:
    struct Branch {
        std::map<std::string, Branch> children;
        std::set<std::string> components;

        void Add(const std::string& path, const std::string& component) {
            const std::size_t slash = path.find('/');
            Branch& child = children[path.substr(0, slash)];
            if (slash != std::string::npos)
                child.Add(path.substr(slash + 1), component);
            else if (component != "SceneObject")
                child.components.insert(component == "Button" ? "TouchArea" : component);
            if (component == "EffMutilText") child.Add("num_txt", "Label");  // it binds that itself
        }
        std::string Lines(const std::string& indent) const {
            std::string lines;
            int below = 0;
            for (auto& [name, child] : children) {
                lines += fmt::format("{}{} at=0,{}\n", indent, name, -110 * below++);
                for (auto& component : child.components) lines += indent + "  + " + component + "\n";
                lines += child.Lines(indent + "  ");
            }
            return lines;
        }
    };
};

}  // namespace Taplo
