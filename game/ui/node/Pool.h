// Hands out copies of one template and takes them back, so that short-lived elements are made once and then reused.
// Whoever has an element ends its use with Node::Destroy; nobody gives elements back to the pool directly.
//
// The elements in use are the first ones of the list: 0 to lastIndex. What a user changed on an element (place, texts)
// stays as it was; classes put themselves right in OnShow.
#pragma once

#include <memory>
#include <vector>

#include "game/ui/node/Node.h"

namespace engine {
class Template;
}

namespace Taplo {

struct PoolCounter {
    int count = 0;         // in use
    int lastIndex = -1;    // of the last one in use
    int createdCount = 0;  // all that exist
};

class Pool : public engine::Component {
public:
    std::shared_ptr<const engine::Template> reference;  // its top element must carry a Node; template files give its key
    PoolCounter counter;
    std::vector<Node*> elements;

    Node& Create(engine::SceneObject* parent = nullptr);  // a reused one stays where it was when there is no parent
    void CreateElement(engine::SceneObject* parent = nullptr);
    void PreCreate(int count, engine::SceneObject* parent = nullptr);

    Node& Element(int position) const { return *elements.at(std::size_t(position)); }
    Node& Element() const { return Element(counter.lastIndex); }  // the one handed out last
    const std::vector<Node*>& GetElements() const { return elements; }
    const std::shared_ptr<const engine::Template>& GetReference() const { return reference; }
    int Count() const { return counter.count; }

    void RecycleAll();
    void Clear();  // destroys the elements; the pool can be used again at once
    void Pause();
    void Resume();
    void SetInPool(Node& node);  // adopts a node that was made elsewhere

    // For Node alone.
    void Use(int position);      // the element is shown
    void Destroy(int position);  // takes it back
    void Forget(Node& node);     // its element is gone

private:
    void Swap(int a, int b);
};

}  // namespace Taplo
