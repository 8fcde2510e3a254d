#include "engine/platform/TextureSender.h"

#include <mutex>
#include <type_traits>
#include <utility>

#include <SDL.h>
#include <SDL_opengl.h>

#include "engine/core/Log.h"
#include "engine/draw/Texture.h"

namespace engine {

// What the graphics card needs to be spoken to by a second thread: a context that knows the textures of the first one. Desktops
// want a window with it, which nobody sees; phones have only one, and need none.
struct TextureSender::Line {
    Line(SDL_Window* window, SDL_GLContext context) : window(window), context(context) {
        const auto find = [](auto& function, const char* name) {
            function = reinterpret_cast<std::remove_reference_t<decltype(function)>>(SDL_GL_GetProcAddress(name));
            return function != nullptr;
        };
        isComplete = find(isTexture, "glIsTexture") && find(bind, "glBindTexture") && find(fill, "glTexImage2D") &&
                     find(finish, "glFinish") && find(getError, "glGetError");
    }

    bool Send(GLuint texture, const SDL_Surface& pixels) {
        const std::lock_guard guard(lock);
        const bool hasGaps = pixels.pitch != 4 * pixels.w;  // not all devices can step over them
        if (!context || hasGaps || SDL_GL_MakeCurrent(window, context) != 0) return false;
        getError();  // of somebody before
        bool isSent = isTexture(texture);
        if (isSent) {
            bind(GL_TEXTURE_2D, texture);
            fill(GL_TEXTURE_2D, 0, GL_RGBA, pixels.w, pixels.h, 0, GL_RGBA, GL_UNSIGNED_BYTE, pixels.pixels);
            isSent = getError() == GL_NO_ERROR;
            bind(GL_TEXTURE_2D, 0);
            finish();  // other threads may draw it from now on
        }
        SDL_GL_MakeCurrent(nullptr, nullptr);  // the next one may be another worker
        return isSent;
    }

    void Close() {
        const std::lock_guard guard(lock);
        SDL_GL_DeleteContext(std::exchange(context, nullptr));
        if (window) SDL_DestroyWindow(window);
    }

    std::mutex lock;
    SDL_Window* window;
    SDL_GLContext context;
    bool isComplete;
    GLboolean(APIENTRY* isTexture)(GLuint);
    void(APIENTRY* bind)(GLenum, GLuint);
    void(APIENTRY* fill)(GLenum, GLint, GLint, GLsizei, GLsizei, GLint, GLenum, GLenum, const void*);
    void(APIENTRY* finish)();
    GLenum(APIENTRY* getError)();
};

std::unique_ptr<TextureSender> TextureSender::Open() {
    SDL_Window* shown = SDL_GL_GetCurrentWindow();
    const SDL_GLContext drawing = SDL_GL_GetCurrentContext();
    if (!drawing) return nullptr;  // the renderer speaks another language
    SDL_Window* own = SDL_CreateWindow("", 0, 0, 1, 1, SDL_WINDOW_HIDDEN | SDL_WINDOW_OPENGL);
    SDL_GL_MakeCurrent(shown, drawing);
    SDL_GL_SetAttribute(SDL_GL_SHARE_WITH_CURRENT_CONTEXT, 1);
    const SDL_GLContext context = SDL_GL_CreateContext(own ? own : shown);
    SDL_GL_SetAttribute(SDL_GL_SHARE_WITH_CURRENT_CONTEXT, 0);
    const auto line = context ? std::make_shared<Line>(own, context) : nullptr;
    SDL_GL_MakeCurrent(shown, drawing);
    if (line && line->isComplete) return std::unique_ptr<TextureSender>(new TextureSender(line));
    LogInfo("pictures are sent between frames: {}", SDL_GetError());
    if (line)
        line->Close();
    else if (own)
        SDL_DestroyWindow(own);
    return nullptr;
}

TextureSender::~TextureSender() { _line->Close(); }

TextureSender::Send TextureSender::To(const Texture& texture) const {
    return [line = _line, name = texture.Name()](const SDL_Surface& pixels) { return line->Send(name, pixels); };
}

}  // namespace engine
