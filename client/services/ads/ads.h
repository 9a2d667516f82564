#pragma once

#include "client/common.h"
#include "client/framework/components/singleton_behaviour.h"
#include "client/services/ads/ad_placement.h"
#include "engine/objects/event.h"

#include <memory>
#include <string>
#include <vector>

namespace Dunmere {

// Registers the game's placements with the backend's ads service, passes its reports on to them, and shows them.
class Ads : public Kesmar::SingletonBehaviour<Ads, Kesmar::SingletonScopeGame> {
public:
    using State = Velcor::Ads::State;
    using Placement = std::shared_ptr<AdPlacement>;

    Engine::Event<const AdPlacement&> OnAdPlacementStateChanged;

    void Init(); // for each new session. Without consent or a backend player there are no placements
    void OnDestroy() override;

    static std::shared_ptr<Velcor::Ads> Manager();                            // none without a backend player
    const std::vector<Placement>& Placements() const { return m_placements; } // in the order in which they were added
    const std::vector<Placement>& Interstitials() const { return m_interstitials; }
    Placement GetAdPlacement(const std::string& name) const;
    bool IsShowingAd() const { return m_isShowingAd; }
    bool IsWaitingForVideoReward() const;

    Running ShowInterstitials(); // the first that may be shown now, until it is hidden
    // False, and no action runs, when no video has that name.
    bool ShowVideoReward(const std::string& name, RewardVideoAdPlacement::CompleteAction onComplete,
                         AdPlacement::Action onFail);

    // By the rules of the placement of that name
    bool IsAvailable(const std::string& name) const;
    bool IsReady(const std::string& name) const;
    bool Show(const std::string& name);
    void Hide(const std::string& name);

    // For the placements. Of two with one name only the first is added.
    bool AddPlacement(const Placement& placement);
    bool AddPlacementNormalized(const Placement& placement, float x, float y, float width, float height);
    bool IsAvailable(const AdPlacement& placement) const;
    bool IsReady(const AdPlacement& placement) const;
    State GetState(const AdPlacement& placement) const;
    bool Show(const AdPlacement& placement);
    void Hide(const AdPlacement& placement);

private:
    bool Register(const Placement& placement);
    State AskState(const AdPlacement& placement, bool logsRefusal) const;
    Placement HandlerOf(const std::string& name) const;
    void OnStateChanged(const std::string& name, State state);
    void OnSizeChanged(const std::string& name, int width, int height);
    void OnRewardResult(const std::string& name, Velcor::Ads::RewardResult result, const std::string& voucherId);
    Task CoShowInterstitials();

    std::vector<Placement> m_placements, m_interstitials;
    bool m_isShowingAd = false;

    BOOST_DESCRIBE_CLASS(Ads, (Kesmar::Behaviour), (), (), ())
};

} // namespace Dunmere
