// The store's own card on which players rate the game. Whether one did, no store tells.
#pragma once

#include "engine/core/Ref.h"
#include "engine/core/Task.h"
#include "game/framework/core/Singleton.h"

namespace Taplo {

class ReviewService : public Singleton<ReviewService>, public engine::Tracked {
public:
    void OnInit() override {}
    virtual bool HasStore() const = 0;
    virtual engine::Task<bool> RequestReview() = 0;  // false: there is no card to show now
    virtual engine::Task<> LaunchReview() = 0;       // shows it; completes when the player is back
};

// Stands in where the game comes from no store.
class NoReview : public ReviewService {
public:
    bool HasStore() const override { return false; }
    engine::Task<bool> RequestReview() override { co_return false; }
    engine::Task<> LaunchReview() override { co_return; }
};

}  // namespace Taplo
