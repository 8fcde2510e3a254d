// Shows a skeleton, around the middle of its object's rectangle, and plays its animations.
//
//     + SkeletonView   skeleton=Common/Stars animation=show
//
//     view.SetAnimation(0, "open", false).OnComplete([this] { ShowPrize(); });
#pragma once

#include "engine/anim/SkeletonPlayer.h"
#include "engine/draw/Graphic.h"

namespace engine {

class SkeletonView : public Graphic {
public:
    SkeletonView() { isTouchable = false; }

    std::string animation;  // plays each time the object becomes active, until SetAnimation says otherwise
    bool loops = false;     // this one
    float speed = 1;
    bool isUnscaled = false;  // moves on while the game's time stands still

    const AssetPtr<Skeleton>& GetSkeleton() const { return _skeleton; }
    void SetSkeleton(AssetPtr<Skeleton> skeleton);              // also while it shows; nothing plays then but `animation`
    void Reset();                                               // the parts go back to rest, and nothing plays
    void SetPicture(std::string_view part, SpritePtr picture);  // in place of its own, until there is another skeleton

    SkeletonView& SetAnimation(int track, std::string_view name, bool loop);
    SkeletonView& AddAnimation(int track, std::string_view name, bool loop);  // after the one that plays
    // Of the animation that was given last: called each time it comes to its end. Forgotten with it.
    SkeletonView& OnComplete(std::function<void()> call);
    bool IsPlaying(int track, std::string_view name) const;               // also when it is over and stays as it ended
    bool HasPlayed(int track) const { return _player.HasPlayed(track); }  // to its end, once at least
    void PlayAgain(int track) { _player.PlayAgain(track); }               // from the beginning

    // Gives the texts of skeletons in the player's language. Whoever knows the languages sets it.
    static inline std::function<std::string(const std::string&)> translate;

    void Enabled() override;
    void Update() override;
    bool Prepare() override;  // with the texts that its animations will bring
    void Paint(Painter& painter, const Color& tint) override;
    Box WorldBounds() const override;

private:
    // A part as it is drawn.
    struct Shown {
        Placement place;  // in the skeleton
        Color tint;
        int picture;
        SpritePtr given;  // in its place
        float sweep;
        TextLayout edge, text;
        std::uint32_t textVersion = 0;  // of the text painter that they were laid for
    };
    const Skeleton::Animation* Find(std::string_view name);
    void Pose() const;
    bool LayText(const Skeleton::Part& part, Shown& shown, bool onlyIfDrawn) const;
    void ForgetTexts();  // the language may have changed
    const Sprite* PictureOf(const Shown& shown) const {
        return shown.given ? shown.given.get() : _skeleton->PictureAt(shown.picture);
    }
    Box Reach(const Skeleton::Part& part, const Shown& shown) const;

    AssetPtr<Skeleton> _skeleton;
    SkeletonPlayer _player;
    bool _isLed = false;            // by SetAnimation
    bool _areTextsOrdered = false;  // from workers
    mutable std::vector<Shown> _shown;
    mutable Box _reach;  // of all parts
    mutable bool _isPosed = false;
};

}  // namespace engine
