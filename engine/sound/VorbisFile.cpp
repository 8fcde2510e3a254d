#include "engine/sound/VorbisFile.h"

#include <bit>
#include <stdexcept>

#include <SDL_rwops.h>
#include <vorbis/vorbisfile.h>

#include "engine/platform/Package.h"

namespace engine {

struct VorbisFile::Decoder {
    ~Decoder() { ov_clear(&file); }
    OggVorbis_File file{};
};

static const ov_callbacks kFromPackage{
    [](void* into, std::size_t size, std::size_t count, void* from) {
        return SDL_RWread(static_cast<SDL_RWops*>(from), into, size, count);
    },
    [](void* in, ogg_int64_t offset, int whence) { return SDL_RWseek(static_cast<SDL_RWops*>(in), offset, whence) < 0 ? -1 : 0; },
    [](void* stream) { return SDL_RWclose(static_cast<SDL_RWops*>(stream)); },
    [](void* in) { return long(SDL_RWtell(static_cast<SDL_RWops*>(in))); },
};

VorbisFile::VorbisFile(const std::string& file) : _decoder(std::make_unique<Decoder>()) {
    SDL_RWops* stream = package::Open(file);
    if (ov_open_callbacks(stream, &_decoder->file, nullptr, 0, kFromPackage) != 0) {
        SDL_RWclose(stream);
        throw std::runtime_error("this is no Ogg Vorbis file, or a torn one");
    }
    for (int part = 0; part < ov_streams(&_decoder->file); ++part)
        if (const vorbis_info* info = ov_info(&_decoder->file, part); info->channels != 2 || info->rate != kSoundRate)
            throw std::runtime_error("sounds have two channels and 44100 samples a second, this one has not");
    if (Length() <= 0) throw std::runtime_error("there is no sound in it");
}

VorbisFile::~VorbisFile() = default;

std::int64_t VorbisFile::Length() const { return ov_pcm_total(&_decoder->file, -1); }

void VorbisFile::GoTo(std::int64_t frame) { ov_pcm_seek(&_decoder->file, frame); }

std::span<SoundFrame> VorbisFile::Read(std::span<SoundFrame> into) {
    constexpr int kIsBigEndian = std::endian::native == std::endian::big, kBytes = 2, kSigned = 1;
    int part = 0;
    const long read = ov_read(&_decoder->file, reinterpret_cast<char*>(into.data()), int(into.size_bytes()), kIsBigEndian, kBytes,
                              kSigned, &part);
    return into.first(read > 0 ? std::size_t(read) / sizeof(SoundFrame) : 0);
}

}  // namespace engine
