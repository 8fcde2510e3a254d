// Finds what a player sees as a blink: what shows, is gone or stands elsewhere for a frame or two, and a screen that is dark
// between two pages.
#pragma once

#include <deque>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/core/Math.h"
#include "tools/asset_builder/Bitmap.h"

namespace engine {
class Graphic;
class SceneObject;
}  // namespace engine

namespace workbench {

class Blinks {
public:
    explicit Blinks(std::string folder) : _folder(std::move(folder)) {}  // for a strip of pictures of each

    void Look();         // at every frame, when it was drawn
    void ForgetPages();  // the player has turned to the game: what he opens there does not follow the page that he left

    std::vector<std::string> found;

private:
    struct Frame {
        builder::Bitmap picture;
        float light;   // of the whole picture, from 0 to 1
        bool hasPage;  // over the game, and the veil has come down
        bool isBare;   // no page is to be seen there
    };
    struct Sight {  // of a graphic
        std::string path;
        int since = 0, last = 0;    // frames
        engine::Box place, before;  // in the last one, and in that before it
    };
    void LookAt(const engine::SceneObject& object, float alpha);
    void LookAt(const engine::Graphic& graphic);
    void FindGone();
    bool IsBlink(const engine::Box& place, int first, int last) const;
    float Change(const engine::Box& place, int from, int to) const;
    void FindDarkness();
    void Tell(const std::string& what, int frame, int step);

    static constexpr int kSpan = 24;  // frames before, and as many after

    std::string _folder;
    std::deque<Frame> _frames;
    std::unordered_map<const engine::Graphic*, Sight> _sights;
    int _frame = 0, _lastDark = -kSpan, _withPage = 0;
};

}  // namespace workbench
