// Lets workers send pictures to the graphics card while the game goes on: no frame waits for their pixels.
#pragma once

#include <functional>
#include <memory>

#include "engine/core/Service.h"

struct SDL_Surface;

namespace engine {

class Texture;

class TextureSender : public Service<TextureSender> {
public:
    // Null where the graphics card serves one thread alone. The renderer must be there.
    static std::unique_ptr<TextureSender> Open();
    ~TextureSender();  // waits for a picture that is on its way

    // For a worker: gives the texture all its pixels, which are RGBA. False when that cannot be done, or the window is gone.
    // The texture has to wait for it, and cannot be drawn before.
    using Send = std::function<bool(const SDL_Surface& pixels)>;
    Send To(const Texture& texture) const;

private:
    struct Line;
    explicit TextureSender(std::shared_ptr<Line> line) : _line(std::move(line)) {}

    std::shared_ptr<Line> _line;  // with the workers
};

}  // namespace engine
