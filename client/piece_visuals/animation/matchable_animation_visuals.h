#pragma once

#include "client/common.h"
#include "client/piece_visuals/animation/animation_visuals.h"

namespace Dunmere {

class HudObjectiveItem;

// The look of a coloured piece. When it is collected it flies to the consumers that wait for it, or to its objective,
// or is cleared; in each case it counts itself and removes its view.
class MatchableAnimationVisuals : public AnimationVisuals {
public:
    // How the pieces of a match spread out around the booster that they have made, before they fly.
    struct FanAnimationConfig {
        float spacing = 0.2f; // degrees from one to the next
        float distance = 1;
        float duration = 0.5f;
        float delay = 0.05f;              // from one to the next
        float screenTopThreshold = 0.85f; // from this share of the screen's height on,
        float screenTopDistance = 1;      // this is the distance
    };

    void Init(Ref<ElementView> view, Ref<Engine::Transform> visualsRoot, bool isOverlay) override;
    void PostInit(MatchGroup group) override;
    void CreatedBooster() override { m_createdBooster = true; }
    Task CoStartGlow() override;
    Task CoStopGlow() override;
    Task CoMatched(int indexInMatch) override;
    Task CoSuggest(std::optional<Point> target) override;
    Task CoCollected() override;

    int IndexInMatch() const { return m_indexInMatch; } // -1 outside of a match

private:
    Task CoTweenToFan();
    Task CoTweenToHud(Ref<HudObjectiveItem> item);
    Task CoConsume();
    Task CoCleared();

    // Set by the template
    bool m_autoSkin = false; // called after the colour of the tile: "red"
    FanAnimationConfig m_fanAnimation;

    int m_indexInMatch = -1;
    bool m_createdBooster = false;
    bool m_canAnimateGlow = true; // until it is matched or collected
    bool m_isGlowing = false;
    bool m_isStoppingGlow = false;

    BOOST_DESCRIBE_CLASS(MatchableAnimationVisuals, (AnimationVisuals), (), (), (m_autoSkin, m_fanAnimation))
};
BOOST_DESCRIBE_STRUCT(MatchableAnimationVisuals::FanAnimationConfig, (),
                      (spacing, distance, duration, delay, screenTopThreshold, screenTopDistance))

} // namespace Dunmere
