#include "engine/draw/Texture.h"

#include <algorithm>
#include <array>
#include <stdexcept>
#include <string_view>
#include <utility>

#include <SDL.h>
#include <SDL_opengl.h>

#include "engine/draw/Painter.h"
#include "engine/loop/Clock.h"

namespace engine {

using SetParameter = void(APIENTRY*)(GLenum, GLenum, GLint);
using GetError = GLenum(APIENTRY*)();
using Reserve = void(APIENTRY*)(GLenum, GLint, GLint, GLsizei, GLsizei, GLint, GLenum, GLenum, const void*);
using Fill = void(APIENTRY*)(GLenum, GLint, GLint, GLint, GLsizei, GLsizei, GLenum, GLenum, const void*);

constexpr int kMaking = 2;  // times as long as filling

// Pixels, in the frame that is under way.
static int& Sent() {
    static std::int64_t frame = -1;
    static int sent = 0;
    const auto* clock = Clock::Find();
    if (const std::int64_t now = clock ? clock->Frame() : 0; std::exchange(frame, now) != now) sent = 0;
    return sent;
}

bool Texture::HasTimeFor(int pixels) {
    constexpr int kMost = 3 << 19;
    const auto* painter = Painter::Find();
    return Sent() == 0 || Sent() + pixels <= kMost || !painter || !painter->IsWatched();
}

// SDL has a frame buffer for each size, which keeps the pixels of the last texture that was drawn into, even of a destroyed one.
static void FreeFrameBuffer(SDL_Renderer* renderer, SDL_Texture* texture) {
    const auto attach = reinterpret_cast<PFNGLFRAMEBUFFERTEXTURE2DPROC>(SDL_GL_GetProcAddress("glFramebufferTexture2D"));
    if (!attach) return;
    SDL_Texture* before = SDL_GetRenderTarget(renderer);
    if (SDL_SetRenderTarget(renderer, texture) != 0) return;  // nothing can have been drawn into it
    attach(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, 0, 0);
    SDL_SetRenderTarget(renderer, before);
}

SDL_Texture* Texture::Make(int width, int height, int access) {
    Sent() += kMaking * width * height;
    SDL_Texture* made = SDL_CreateTexture(The<Painter>().Handle(), SDL_PIXELFORMAT_RGBA32, access, width, height);
    if (!made) throw std::runtime_error(std::string("no room for a picture on the graphics card: ") + SDL_GetError());
    SDL_SetTextureScaleMode(made, SDL_ScaleModeLinear);
    The<Painter>().Refresh();  // it may have the handle of an earlier one
    return made;
}

Texture::Texture(SDL_Texture* handle, int width, int height)
    : _painter(The<Painter>().Life()), _handle(handle), _width(width), _height(height) {}

Texture::Texture(int width, int height) : Texture(Make(width, height, SDL_TEXTUREACCESS_TARGET), width, height) {
    // This clears it without sending its size in zeros.
    SDL_Renderer* renderer = The<Painter>().Handle();
    SDL_Texture* before = SDL_GetRenderTarget(renderer);
    SDL_SetRenderTarget(renderer, _handle);
    SDL_SetRenderDrawColor(renderer, 0, 0, 0, 0);
    SDL_RenderClear(renderer);
    SDL_SetRenderTarget(renderer, before);
}

Texture::Texture(SDL_Surface& pixels) : Texture(pixels.w, pixels.h) { Update(0, 0, pixels); }

// Whoever sends the pixels gives it its size, of which SDL need not know anything to draw it.
std::shared_ptr<Texture> Texture::ToBeSent(int width, int height) {
    return std::shared_ptr<Texture>(new Texture(Make(1, 1, SDL_TEXTUREACCESS_STATIC), width, height));
}

unsigned Texture::Name() const {
    const auto tell = reinterpret_cast<void(APIENTRY*)(GLenum, GLint*)>(SDL_GL_GetProcAddress("glGetIntegerv"));
    GLint name = 0;
    if (!tell || SDL_GL_BindTexture(_handle, nullptr, nullptr) != 0) return 0;
    tell(GL_TEXTURE_BINDING_2D, &name);
    SDL_GL_UnbindTexture(_handle);
    return unsigned(name);
}

std::shared_ptr<Texture> Texture::ForLetters(int width, int height) {
    std::shared_ptr<Texture> texture(new Texture(Make(1, 1, SDL_TEXTUREACCESS_STATIC), width, height));
    if (!texture->HoldOpacityAlone()) texture.reset(new Texture(Make(width, height, SDL_TEXTUREACCESS_STATIC), width, height));
    return texture;
}

// Where each of its colours is read from. False where the graphics card cannot do that.
static bool SetSources(SDL_Texture* texture, const std::array<GLenum, 3>& sources) {
    const auto set = reinterpret_cast<SetParameter>(SDL_GL_GetProcAddress("glTexParameteri"));
    const auto getError = reinterpret_cast<GetError>(SDL_GL_GetProcAddress("glGetError"));
    if (!set || !getError || SDL_GL_BindTexture(texture, nullptr, nullptr) != 0) return false;
    getError();  // of somebody before
    for (std::size_t color = 0; color < sources.size(); ++color)
        set(GL_TEXTURE_2D, GL_TEXTURE_SWIZZLE_R + GLenum(color), GLint(sources[color]));
    const bool isSet = getError() == GL_NO_ERROR;
    SDL_GL_UnbindTexture(texture);
    return isSet;
}

bool Texture::HoldOpacityAlone() {
    SDL_RendererInfo info;
    // The OpenGL of phones would show such letters black.
    if (SDL_GetRendererInfo(The<Painter>().Handle(), &info) != 0 || std::string_view(info.name) != "opengl") return false;
    const auto reserve = reinterpret_cast<Reserve>(SDL_GL_GetProcAddress("glTexImage2D"));
    const auto getError = reinterpret_cast<GetError>(SDL_GL_GetProcAddress("glGetError"));
    if (!reserve || !SetSources(_handle, {GL_ONE, GL_ONE, GL_ONE})) return false;
    if (SDL_GL_BindTexture(_handle, nullptr, nullptr) != 0) return false;
    Sent() += kMaking * _width * _height / 4;  // of the memory
    reserve(GL_TEXTURE_2D, 0, GL_ALPHA8, _width, _height, 0, GL_ALPHA, GL_UNSIGNED_BYTE, nullptr);
    _isOpacityAlone = getError() == GL_NO_ERROR;
    SDL_GL_UnbindTexture(_handle);
    return _isOpacityAlone;
}

Texture::~Texture() {
    auto painter = _painter.lock();
    if (!painter) return;
    (*painter)->FlushUsesOf(*this);
    FreeFrameBuffer((*painter)->Handle(), _handle);
    SDL_DestroyTexture(_handle);
}

void Texture::Update(int x, int y, SDL_Surface& pixels, int firstRow, int rows) {
    auto painter = _painter.lock();
    if (!painter) return;
    rows = std::min(rows < 0 ? pixels.h : rows, pixels.h - firstRow);
    if (rows <= 0) return;
    (*painter)->FlushUsesOf(*this);
    Sent() += pixels.w * rows;
    (*painter)->Refresh();

    SDL_Rect place{x, y + firstRow, pixels.w, rows};
    if (pixels.format->format == SDL_PIXELFORMAT_RGBA32) {
        SDL_UpdateTexture(_handle, &place, static_cast<Uint8*>(pixels.pixels) + firstRow * pixels.pitch, pixels.pitch);
        return;
    }
    SDL_Surface* converted = SDL_ConvertSurfaceFormat(&pixels, SDL_PIXELFORMAT_RGBA32, 0);
    if (!converted) throw std::runtime_error(std::string("a picture cannot be converted: ") + SDL_GetError());
    SDL_UpdateTexture(_handle, &place, static_cast<Uint8*>(converted->pixels) + firstRow * converted->pitch, converted->pitch);
    SDL_FreeSurface(converted);
}

void Texture::SetOpacity(int x, int y, int width, int height, const std::uint8_t* opacity) {
    if (!_isOpacityAlone) {
        const std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)> white(
            SDL_CreateRGBSurfaceWithFormat(0, width, height, 32, SDL_PIXELFORMAT_RGBA32), SDL_FreeSurface);
        if (!white) throw std::runtime_error(std::string("letters cannot be shown: ") + SDL_GetError());
        auto* pixels = static_cast<SDL_Color*>(white->pixels);
        for (int i = 0; i < width * height; ++i) pixels[i] = {255, 255, 255, opacity[i]};
        return Update(x, y, *white);
    }
    const auto painter = _painter.lock();
    if (!painter) return;
    (*painter)->FlushUsesOf(*this);
    (*painter)->Refresh();
    Sent() += width * height;
    static const auto align = reinterpret_cast<void(APIENTRY*)(GLenum, GLint)>(SDL_GL_GetProcAddress("glPixelStorei"));
    static const auto fill = reinterpret_cast<Fill>(SDL_GL_GetProcAddress("glTexSubImage2D"));
    if (SDL_GL_BindTexture(_handle, nullptr, nullptr) != 0) return;
    align(GL_UNPACK_ALIGNMENT, 1);
    align(GL_UNPACK_ROW_LENGTH, width);
    fill(GL_TEXTURE_2D, 0, x, y, width, height, GL_ALPHA, GL_UNSIGNED_BYTE, opacity);
    SDL_GL_UnbindTexture(_handle);
}

bool Texture::TurnColors(int times) const {
    const auto painter = _painter.lock();
    if (!painter) return false;
    (*painter)->FlushUsesOf(*this);
    (*painter)->Refresh();
    SDL_RenderFlush((*painter)->Handle());
    const auto source = [times](int color) { return GLenum(GL_RED + (color + times) % 3); };
    return SetSources(_handle, {source(0), source(1), source(2)});
}

void GiveSize(std::unique_ptr<Texture>& texture, int width, int height) {
    if (!texture || texture->Width() != width || texture->Height() != height) texture = std::make_unique<Texture>(width, height);
}

}  // namespace engine
