/*
 * Keeps a state for each advert placement, shows adverts through the device and tells the game of
 * changes through its handlers. `OnUpdate` asks the device for adverts and makes placements Ready
 * or Failed. `Show` takes a Ready one to Shown, and the end of the advert takes it to Hidden, from
 * where a later update picks it up again. Handlers run from queued events, so a change is already
 * in place when the game hears of it.
 */
#include "client/online/backend/backend_ads.h"

#include "base/pack/crypto.h"
#include "client/online/backend/backend_analytics.h"
#include "engine/device/adverts.h"
#include "engine/device/screen.h"

#include <algorithm>

namespace Velcor {

// A handler may replace itself, so a copy is called.
template<class Handler, class... Arguments> static void CallHandler(Handler handler, const Arguments&... arguments) {
    if (handler) handler(arguments...);
}

// Events look the handler up when they run, so a new one also gets changes that were queued before
// it was set.
void Ads::SetStateChangedHandler(StateChangedHandler handler) {
    Require();
    m_stateChanged = std::move(handler);
}

void Ads::SetSizeChangedHandler(SizeChangedHandler handler) {
    Require();
    m_sizeChanged = std::move(handler);
}

void Ads::SetRewardResultHandler(RewardResultHandler handler) {
    Require();
    m_rewardResult = std::move(handler);
}

// Placements

void Ads::Add(const std::string& placement, std::optional<Area> area) {
    Require();
    if (placement.empty()) throw std::invalid_argument("Placement identifier cannot be null or empty");
    // Adding a placement again changes nothing: `insert` leaves the existing state and area as
    // they are.
    m_placements.insert({placement, {State::Hidden, area}});
}

void Ads::AddPlacement(const std::string& placement) { Add(placement, std::nullopt); }

void Ads::AddPlacementNormalized(const std::string& placement, float x, float y, float width, float height) {
    Add(placement, Area{x, y, width, height});
}

// Also checks for disposal, so `GetState`, `Show` and `Hide` throw on a disposed service.
const Ads::Placement& Ads::Known(const std::string& placement) const {
    Require();
    const auto found = m_placements.find(placement);
    if (found == m_placements.end()) throw std::invalid_argument(placement + " is not a valid placement identifier");
    return found->second;
}

Ads::State Ads::GetState(const std::string& placement) const { return Known(placement).state; }

// Does not go through `Known`, which would throw when an advert ends after the disposal. An
// unchanged state queues nothing, so `OnUpdate` can call this every frame.
void Ads::SetState(const std::string& placement, State state) {
    if (std::exchange(m_placements.at(placement).state, state) == state) return;
    Queue([this, placement, state] { CallHandler(m_stateChanged, placement, state); });
}

void Ads::StartSession() {
    Require();
    m_hasSession = true;
    // Brings the states up to date without waiting for the next frame.
    OnUpdate();
}

void Ads::OnUpdate() {
    // While suspended or without a player, the states stay as they were.
    if (!m_hasSession || m_isSuspended || !HasPlayer()) return;
    // `SetState` changes only a value in the map and its handler runs later, so the loop stays
    // valid. A Shown placement is left out because only the end of its advert may change it.
    for (const auto& [name, placement] : m_placements) {
        if (placement.state != State::Shown)
            SetState(name, Engine::Adverts::isAvailable() ? State::Ready : State::Failed);
    }
}

// Showing

bool Ads::Show(const std::string& placement) {
    using Engine::Adverts;
    if (GetState(placement) != State::Ready) return false;
    const bool isVideo = placement.starts_with("RewardVideo");
    // Holds the service until the advert has ended, even if the game has let go of it.
    const auto ended = [this, held = shared_from_this(), placement, isVideo](Adverts::Result end) {
        const RewardResult result = end == Adverts::Result::Watched  ? RewardResult::RewardCompleted
                                    : end == Adverts::Result::Closed ? RewardResult::RewardCanceled
                                                                     : RewardResult::RewardFailed;
        // Eight random bytes give 16 hex digits. The voucher is empty unless the advert was
        // watched.
        const std::string voucher = end == Adverts::Result::Watched ? Base::Pack::hex(Base::Pack::randomBytes(8)) : "";
        // Queued ahead of the state change, so the game has the result before it hears of Hidden.
        if (isVideo)
            Queue([this, placement, result, voucher] { CallHandler(m_rewardResult, placement, result, voucher); });
        SetState(placement, State::Hidden);
    };
    if (!Adverts::show({placement, isVideo ? Adverts::Kind::Video : Adverts::Kind::Poster}, ended)) return false;

    SetState(placement, State::Shown);
    // Without a rectangle the whole screen counts. On a screen 1080 wide, a width of 0.5 gives
    // 540, and 1.5 is cut to 1080.
    const Area area = Known(placement).area.value_or(Area{0, 0, 1, 1});
    const int width = int(std::clamp(area.width, 0.f, 1.f) * float(Engine::Screen::width()));
    const int height = int(std::clamp(area.height, 0.f, 1.f) * float(Engine::Screen::height()));
    Queue([this, placement, width, height] { CallHandler(m_sizeChanged, placement, width, height); });
    return true;
}

void Ads::Hide(const std::string& placement) {
    // The state remains Shown here; the callback given to the device in `Show` sets it to Hidden.
    if (GetState(placement) == State::Shown) Engine::Adverts::hide();
}

// Its end is still told, since the game waits for it.
void Ads::OnDispose() {
    const auto isShown = [](const auto& entry) { return entry.second.state == State::Shown; };
    if (std::ranges::any_of(m_placements, isShown)) Engine::Adverts::hide();
}

// Available and Unavailable are logged for any name, even one that was not added. Impression and
// Click need a known placement with a rectangle and throw otherwise.
void Ads::TrackEvent(const std::string& placement, EventType type, const std::string& id) {
    Require();
    if (type == EventType::Available || type == EventType::Unavailable) {
        const char* const event =
            type == EventType::Available ? "ads_placement_available" : "ads_placement_unavailable";
        return Analytics::LogOwn(event, {{"placement", placement}});
    }
    if (!Known(placement).area) {
        throw std::logic_error("You are not allowed to post " + std::string(Base::enumName(type)) +
                               " event for the given placement");
    }
    Analytics::LogOwn(type == EventType::Click ? "ads_click" : "ads_impression",
                      {{"placement", placement}, {"id", id}});
}

} // namespace Velcor
