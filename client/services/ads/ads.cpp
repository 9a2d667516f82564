/*
 * Keeps the list of placements by name and stands between them and the backend's ads service.
 * `Init` connects the three report handlers, then builds the placements and asks each to add
 * itself. Requests go from a placement through this class to the service; reports come back with a
 * name, which is looked up to find the placement again. The service is fetched anew through
 * `Manager` for each request, because a login may replace it, and its absence reads as a refusal
 * or as the state Failed.
 */
#include "client/services/ads/ads.h"

#include "base/fields.h"
#include "base/text.h"
#include "client/data/player.h"
#include "client/framework/tasks/awaited.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/online/session/session_manager.h"

#include <algorithm>
#include <stdexcept>

namespace Dunmere {

// Null when there is no session manager or its session is not initialized, so each caller tests
// the pointer before use.
std::shared_ptr<Velcor::Ads> Ads::Manager() {
    if (!SessionManager::IsInstantiated()) return nullptr;
    const auto session = SessionManager::Instance();
    return session->IsSessionInitialized() ? session->Ads() : nullptr;
}

void Ads::Init() {
    const auto player = Player::Instance();
    if (!player->LocalData().isConsentGiven) return Engine::Log::warning("Consent hasn't been given, can't init ads");
    // Emptied before the service is looked up: without a service both lists then stay empty, and
    // with one `Register` would otherwise refuse the same names as taken.
    m_placements.clear();
    m_interstitials.clear();
    const auto manager = Manager();
    if (!manager) return;

    manager->StartSession();
    // A service that a login has replaced still tells the end of its advert, perhaps after this object has gone.
    const auto forwardTo = [self = Ref<Ads>(this)](auto handler) {
        // The open argument list lets one lambda serve all three handlers, though `OnStateChanged`
        // takes two values and the others three. `self` is tested at each report, not when the
        // handler is set.
        return [self, handler](const auto&... report) {
            if (self) (self.get()->*handler)(report...);
        };
    };
    manager->SetRewardResultHandler(forwardTo(&Ads::OnRewardResult));
    manager->SetSizeChangedHandler(forwardTo(&Ads::OnSizeChanged));
    manager->SetStateChangedHandler(forwardTo(&Ads::OnStateChanged));

    if (const auto* const config = player->MasterConfig()->GetAdsConfiguration()) {
        for (const auto& [name, range] : config->levelCompletedAdLevelRanges) {
            const auto placement = std::make_shared<LevelCompletedAdPlacement>(this, name);
            // Only a placement that was added becomes an interstitial. The order of the
            // configuration is the order in which `CoShowInterstitials` tries them.
            if (placement->Add()) m_interstitials.push_back(placement);
        }
    }
    std::make_shared<DefaultRewardVideoAdPlacement>(this)->Add();
    std::make_shared<CrossPromoAdPlacement>(this)->Add();
}

void Ads::OnDestroy() {
    // This reaches the current service only. For one that was replaced earlier, the test of `self`
    // in the handlers of `Init` does the work.
    if (const auto manager = Manager()) {
        manager->SetRewardResultHandler(nullptr);
        manager->SetSizeChangedHandler(nullptr);
        manager->SetStateChangedHandler(nullptr);
    }
    SingletonBehaviour::OnDestroy();
}

// The placements

bool Ads::Register(const Placement& placement) {
    const std::string name = placement->Name();
    // The name is the key by which reports find their placement. With two of one name,
    // `GetAdPlacement` would find just the first.
    if (name.empty() || GetAdPlacement(name)) {
        Engine::Log::warning("Ad placement left out, its name is empty or taken: " + name);
        return false;
    }
    m_placements.push_back(placement);
    Engine::Log::info("Added ad placement: " + name);
    return true;
}

bool Ads::AddPlacement(const Placement& placement) {
    const auto manager = Manager();
    // The service is tested first, so that nothing enters the list when there is none. `Register`
    // comes before the service's own call, so a refused name does not reach it.
    if (!manager || !Register(placement)) return false;
    manager->AddPlacement(placement->Name());
    return true;
}

bool Ads::AddPlacementNormalized(const Placement& placement, float x, float y, float width, float height) {
    const auto manager = Manager();
    if (!manager || !Register(placement)) return false;
    manager->AddPlacementNormalized(placement->Name(), x, y, width, height);
    return true;
}

Ads::Placement Ads::GetAdPlacement(const std::string& name) const {
    const auto found = std::ranges::find(m_placements, name, &AdPlacement::Name);
    return found != m_placements.end() ? *found : nullptr;
}

// The service of a newer login does not know the placements before the next `Init`.
Ads::State Ads::AskState(const AdPlacement& placement, bool logsRefusal) const {
    const auto manager = Manager();
    if (!manager || !GetAdPlacement(placement.Name())) return State::Failed;
    // A listed placement may still be unknown to the service, which then throws. That becomes the
    // same answer as a missing service, and `logsRefusal` decides whether a trace is left.
    try {
        return manager->GetState(placement.Name());
    } catch (const std::invalid_argument& refusal) {
        if (logsRefusal) Engine::Log::exception(refusal);
        return State::Failed;
    }
}

Ads::State Ads::GetState(const AdPlacement& placement) const { return AskState(placement, true); }

bool Ads::IsReady(const AdPlacement& placement) const { return AskState(placement, false) == State::Ready; }

bool Ads::IsAvailable(const AdPlacement& placement) const {
    // With no service a listed placement counts as available, though `AskState` would say Failed;
    // hence the test of `Manager` comes first. With a service any state but Failed will do, so a
    // placement can be available and not yet ready.
    return GetAdPlacement(placement.Name()) && (!Manager() || AskState(placement, false) != State::Failed);
}

bool Ads::IsAvailable(const std::string& name) const {
    const Placement placement = GetAdPlacement(name);
    return placement && placement->IsAvailable();
}

bool Ads::IsReady(const std::string& name) const {
    const Placement placement = GetAdPlacement(name);
    return placement && placement->IsReady();
}

bool Ads::IsWaitingForVideoReward() const {
    return std::ranges::any_of(m_placements, [](const Placement& placement) {
        const auto video = std::dynamic_pointer_cast<RewardVideoAdPlacement>(placement);
        // `RewardReceived` starts as true, so a video that was never shown is not waited for.
        // Placements of other kinds fail the cast and are passed over.
        return video && !video->RewardReceived();
    });
}

// Showing

bool Ads::Show(const AdPlacement& placement) {
    const auto manager = Manager();
    if (manager && manager->Show(placement.Name())) return true;
    Engine::Log::warning("Showing Ad placement " + placement.Name() + " failed");
    return false;
}

void Ads::Hide(const AdPlacement& placement) {
    if (const auto manager = Manager()) manager->Hide(placement.Name());
}

bool Ads::Show(const std::string& name) {
    const Placement placement = GetAdPlacement(name);
    return placement && placement->Show(nullptr);
}

void Ads::Hide(const std::string& name) {
    if (const Placement placement = GetAdPlacement(name)) placement->Hide();
}

Running Ads::ShowInterstitials() { return Kesmar::RunCoroutine(object(), CoShowInterstitials()); }

Task Ads::CoShowInterstitials() {
    const std::vector<Placement> interstitials = m_interstitials; // a login meanwhile makes a new list
    for (const Placement& placement : interstitials) {
        // Made anew for each placement: a refused `Show` runs its action at once, and a shared
        // flag would then make the next advert look closed already.
        const Kesmar::Awaited<> isClosed;
        if (!placement->CanShow() || !placement->Show(isClosed)) continue;
        while (!isClosed) co_yield nullptr;
        // One advert is enough for a call. If the first of three placements cannot be shown and
        // the second can, the third is not tried.
        break;
    }
}

bool Ads::ShowVideoReward(const std::string& name, RewardVideoAdPlacement::CompleteAction onComplete,
                          AdPlacement::Action onFail) {
    // The cast gives null for an unknown name as well as for a placement of another kind, so one
    // test covers both. True means only that the coroutine was started, not that a reward was
    // given.
    const auto video = std::dynamic_pointer_cast<RewardVideoAdPlacement>(GetAdPlacement(name));
    if (!video) return false;
    Kesmar::RunCoroutine(object(),
                         RewardVideoAdPlacement::CoShowVideo(video, std::move(onComplete), std::move(onFail)));
    return true;
}

// What the service reports

Ads::Placement Ads::HandlerOf(const std::string& name) const {
    const Placement placement = GetAdPlacement(name);
    if (!placement) Engine::Log::warning("Placement handler not found: " + name);
    return placement;
}

void Ads::OnStateChanged(const std::string& name, State state) {
    Engine::Log::info("Ads.OnStateChanged for " + name + ": " + std::string(Base::enumName(state)));
    // The pointer held here keeps the placement alive through the calls below, even if one of them
    // leads to `Init`, which empties the list.
    const Placement placement = HandlerOf(name);
    if (!placement) return;
    placement->OnStateChanged(state);
    OnAdPlacementStateChanged.fire(*placement);
    // Set last, so code run by the two calls above still reads the earlier value from
    // `IsShowingAd`. Other states leave the flag alone: a report of Ready while an advert is up
    // does not end it.
    if (state == State::Hidden || state == State::Shown) m_isShowingAd = state == State::Shown;
}

void Ads::OnSizeChanged(const std::string& name, int width, int height) {
    Engine::Log::info("Ads.OnSizeChanged for " + name + ": " + Base::toText(width) + ", " + Base::toText(height));
    if (const Placement placement = HandlerOf(name)) placement->OnSizeChanged(width, height);
}

void Ads::OnRewardResult(const std::string& name, Velcor::Ads::RewardResult result, const std::string& voucherId) {
    Engine::Log::info("Ads.OnRewardResult for " + name + ": " + std::string(Base::enumName(result)) + " (" + voucherId +
                      ")");
    if (const Placement placement = HandlerOf(name)) placement->OnRewardResult(result, voucherId);
}

} // namespace Dunmere
