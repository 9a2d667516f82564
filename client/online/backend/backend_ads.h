#pragma once

#include "client/online/backend/async_service.h"

#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <string>

namespace Velcor {

// The places at which adverts may be shown. One is ready from the start of the ads session on, while there is a player
// and the device has an advert. A placement whose name begins with "RewardVideo" shows videos. Every showing ends with
// Hidden, that of a video with one result before it.
class Ads : public SessionService {
public:
    enum class State : std::int32_t { Hidden = 0, Shown = 1, Expanded = 2, Ready = 3, Failed = 4 };
    enum class EventType : std::int32_t { Impression = 0, Click = 1, Available = 2, Unavailable = 3 };
    enum class RewardResult : std::int32_t {
        RewardCanceled = 0,
        RewardCompleted = 1,
        RewardConfirmed = 2,
        RewardFailed = 3,
    };
    using StateChangedHandler = std::function<void(const std::string& placement, State)>;
    using SizeChangedHandler = std::function<void(const std::string& placement, int width, int height)>;
    using RewardResultHandler =
        std::function<void(const std::string& placement, RewardResult, const std::string& voucherId)>;

    explicit Ads(const std::shared_ptr<Session>& session) : SessionService("Velcor.Ads", session) {}

    void AddPlacement(const std::string& placement);
    void AddPlacementNormalized(const std::string& placement, float x, float y, float width, float height);
    void StartSession();

    // These throw std::invalid_argument for a placement that was not added.
    bool Show(const std::string& placement);
    void Hide(const std::string& placement);
    State GetState(const std::string& placement) const;
    // Impressions and clicks only of a placement with a rectangle; the others count their own.
    void TrackEvent(const std::string& placement, EventType type, const std::string& id);

    // Each replaces the one before; an empty one removes it.
    void SetStateChangedHandler(StateChangedHandler handler);
    void SetSizeChangedHandler(SizeChangedHandler handler);
    void SetRewardResultHandler(RewardResultHandler handler);

    void OnUpdate() override;
    void OnSuspend() override { m_isSuspended = true; }
    void OnActivate() override { m_isSuspended = false; }

private:
    // In parts of the screen.
    struct Area {
        float x, y, width, height;
    };
    struct Placement {
        State state = State::Hidden;
        std::optional<Area> area;
    };

    void OnDispose() override;
    void Add(const std::string& placement, std::optional<Area> area);
    const Placement& Known(const std::string& placement) const;
    void SetState(const std::string& placement, State state);

    std::map<std::string, Placement> m_placements;
    StateChangedHandler m_stateChanged;
    SizeChangedHandler m_sizeChanged;
    RewardResultHandler m_rewardResult;
    bool m_hasSession = false, m_isSuspended = false;
};
BOOST_DESCRIBE_ENUM(Ads::State, Hidden, Shown, Expanded, Ready, Failed)
BOOST_DESCRIBE_ENUM(Ads::EventType, Impression, Click, Available, Unavailable)
BOOST_DESCRIBE_ENUM(Ads::RewardResult, RewardCanceled, RewardCompleted, RewardConfirmed, RewardFailed)

} // namespace Velcor
