#pragma once

namespace Dunmere {

// The adverts between levels and for rewards.
// TODO(first version): none is ever under way.
class Ads {
public:
    static void Init() {}
    static bool IsShowingAd() { return false; }
    static bool IsWaitingForVideoReward() { return false; }
};

} // namespace Dunmere
