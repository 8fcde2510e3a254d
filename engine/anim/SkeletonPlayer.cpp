#include "engine/anim/SkeletonPlayer.h"

#include <algorithm>
#include <cmath>

namespace engine {

namespace {

void Mix(Skeleton::Pose& into, const Skeleton::Pose& other, float part) {
    for (std::size_t i = 0; i < into.size(); ++i) {
        Vec4 way = other[i] - into[i];
        if (i == Skeleton::Turn) way.x = std::remainder(way.x, 360.0f);
        if (i == Skeleton::Picture)
            into[i] = part < 0.5f ? into[i] : other[i];
        else
            into[i] = into[i] + way * part;
    }
}

}  // namespace

void SkeletonPlayer::Use(const Skeleton* skeleton) {
    _skeleton = skeleton;
    for (auto& [number, track] : _tracks) track = {};
    _rest.clear();
    if (skeleton)
        for (auto& part : skeleton->Parts()) _rest.push_back(part.Rest());
}

void SkeletonPlayer::Set(int track, const Animation& animation, bool loops) {
    _tracks[track].next.clear();
    Start(_tracks[track], {&animation, loops, ++_lastNumber});
}

void SkeletonPlayer::Add(int track, const Animation& animation, bool loops) {
    if (!Playing(track)) return Set(track, animation, loops);
    _tracks[track].next.push_back({&animation, loops, ++_lastNumber});
}

void SkeletonPlayer::Clear(int track) {
    if (!Playing(track)) return;
    _tracks[track].next.clear();
    Start(_tracks[track], {nullptr, false, ++_lastNumber});
}

void SkeletonPlayer::OnComplete(std::function<void()> call) {
    if (Run* run = Find(_lastNumber)) run->onComplete = std::move(call);
}

SkeletonPlayer::Run* SkeletonPlayer::Find(std::uint32_t number) {
    for (auto& [key, track] : _tracks)
        for (auto* runs : {&track.runs, &track.next})
            for (auto& run : *runs)
                if (run.number == number) return &run;
    return nullptr;
}

const SkeletonPlayer::Animation* SkeletonPlayer::Playing(int track) const {
    const auto found = _tracks.find(track);
    return found == _tracks.end() || found->second.runs.empty() ? nullptr : found->second.runs.back().animation;
}

bool SkeletonPlayer::HasPlayed(int track) const { return !Playing(track) || _tracks.at(track).runs.back().hasPlayed; }

void SkeletonPlayer::PlayAgain(int track) {
    if (auto* playing = Playing(track)) Set(track, *playing, _tracks.at(track).runs.back().loops);
}

void SkeletonPlayer::Start(Track& track, Run run) {
    if (!track.runs.empty()) run.fadeSeconds = _skeleton->Mix(track.runs.back().animation, run.animation);
    if (run.fadeSeconds <= 0) track.runs.clear();
    track.runs.push_back(std::move(run));
}

void SkeletonPlayer::Step(float seconds) {
    const Ref<SkeletonPlayer> self(this);
    for (auto& [number, track] : _tracks) {
        for (auto& run : track.runs) {
            run.time += seconds;
            run.fadeTime += seconds;
        }
        EndRuns(track);
        if (!self) return;
        const auto top = std::find_if(track.runs.rbegin(), track.runs.rend(), [](auto& run) { return run.Fade() == 1; });
        if (top != track.runs.rend()) track.runs.erase(track.runs.begin(), std::prev(top.base()));
        if (track.runs.size() == 1 && !track.runs[0].animation) track.runs.clear();
    }
}

// What comes to its end tells so, and starts anew or makes room for the next. That may be the end of the player.
void SkeletonPlayer::EndRuns(Track& track) {
    const Ref<SkeletonPlayer> self(this);
    for (auto& run : track.runs) {  // those that fade away end silently
        if (&run == &track.runs.back() || !run.animation || run.time < run.animation->seconds) continue;
        run.time = run.loops && run.animation->seconds > 0 ? std::fmod(run.time, run.animation->seconds) : run.animation->seconds;
    }
    while (!track.runs.empty()) {
        Run& run = track.runs.back();
        if (!run.animation || run.isOver || run.time < run.animation->seconds) break;
        const float length = run.animation->seconds, rest = run.time - length;
        run.hasPlayed = true;
        run.isOver = !run.loops || length <= 0;
        run.time = run.isOver ? length : std::fmod(rest, length);

        const std::uint32_t number = run.number;
        if (auto call = std::move(run.onComplete)) {
            run.onComplete = nullptr;
            call();
            if (!self) return;
            if (Run* still = Find(number); still && !still->onComplete) still->onComplete = std::move(call);
        }
        if (track.runs.empty() || track.runs.back().number != number || track.next.empty()) break;
        Run next = std::move(track.next.front());
        track.next.erase(track.next.begin());
        next.time = next.fadeTime = rest;
        Start(track, std::move(next));
    }
}

std::span<const Skeleton::Pose> SkeletonPlayer::Poses() const {
    _poses = _rest;
    for (auto& [number, track] : _tracks) {
        if (track.runs.size() > 1) _below = _poses;
        for (auto& run : track.runs) {
            if (&run == &track.runs.front()) {
                if (run.animation) run.animation->Apply(run.time, _poses);
                continue;
            }
            _over = _below;
            if (run.animation) run.animation->Apply(run.time, _over);
            for (std::size_t i = 0; i < _poses.size(); ++i) Mix(_poses[i], _over[i], run.Fade());
        }
    }
    return _poses;
}

}  // namespace engine
