/*
 * Shows adverts through the ads service and reports back to the caller by callback. Plain
 * placements keep onHide until OnStateChanged reports Hidden; a refused one runs it at once, so
 * the caller goes on either way. Reward videos take another path: CoShowVideo shows the advert,
 * then polls until OnRewardResult has stored a result, and ends in onComplete or onFail.
 */
#include "client/services/ads/ad_placement.h"

#include "client/data/offline_meta_game_state.h"
#include "client/data/player.h"
#include "client/framework/platform/kesmar_config.h"
#include "client/online/startup/velcor_login_system.h"
#include "client/scenes/scene_manager.h"
#include "client/services/ads/ads.h"
#include "client/services/analytics/analytics.h"
#include "client/world/world_scene.h"

namespace Dunmere {

bool AdPlacement::Add() { return m_ads->AddPlacement(shared_from_this()); }
bool AdPlacement::IsAvailable() const { return m_ads->IsAvailable(*this); }
bool AdPlacement::IsReady() const { return m_ads->IsReady(*this); }
void AdPlacement::Hide() { m_ads->Hide(*this); }
Velcor::Ads::State AdPlacement::State() const { return m_ads->GetState(*this); }

bool AdPlacement::Refuse(const Action& onHide) {
    if (onHide) onHide();
    return false;
}

bool AdPlacement::Show(Action onHide) {
    if (*Kesmar::KesmarConfig::isUnattended) {
        Engine::Log::info("Skipping ad during automation");
        return Refuse(onHide);
    }
    if (!m_ads->Show(*this)) return Refuse(onHide);
    if (onHide) m_onHideCallbacks.push_back(std::move(onHide));
    return true;
}

void AdPlacement::OnStateChanged(Velcor::Ads::State state) {
    if (state != Velcor::Ads::State::Hidden) return;
    // The list is emptied first, so each callback runs once, and one that shows the advert again
    // adds to a fresh list instead of the one being walked.
    for (const Action& onHide : std::exchange(m_onHideCallbacks, {})) onHide();
}

// After a level

bool LevelCompletedAdPlacement::CanShow() const {
    const auto player = Player::Instance();
    const auto* const config = player->MasterConfig()->GetAdsConfiguration();
    const auto* const range = config ? config->levelCompletedAdLevelRanges.find(m_name) : nullptr;
    if (!range || !AdPlacement::CanShow()) return false;
    // Both ends count: a range of 20 to 40 lets through a progress of 20 and of 40, but not 41.
    if (player->SagaProgress() < range->min || player->SagaProgress() > range->max) return false;
    const auto world = WorldScene::Instance();
    return SceneManager::IsIn<WorldScene>() && world && world->LevelResult() == LevelEndReason::Completed;
}

bool LevelCompletedAdPlacement::Show(Action onHide) {
    if (!CanShow()) return Refuse(onHide);
    // On refusal the base has already run onHide, so it must not run again here.
    if (!AdPlacement::Show(std::move(onHide))) return false;
    Analytics::SurveyShown(m_name);
    return true;
}

// For other games

bool CrossPromoAdPlacement::Add() { return m_ads->AddPlacementNormalized(shared_from_this(), 0, 0, 1, 1); }

bool CrossPromoAdPlacement::Show(Action onHide) {
    return CanShow() ? AdPlacement::Show(std::move(onHide)) : Refuse(onHide);
}

// Videos

namespace {

// A video takes the player out of the game, and coming back from it is no occasion to ask for the terms again.
class ResumeChecksLock {
public:
    ResumeChecksLock() { Hold(true); }
    ~ResumeChecksLock() { Hold(false); }
    ResumeChecksLock(const ResumeChecksLock&) = delete;

private:
    void Hold(bool isHeld) const {
        if (m_login) m_login->SetSkipTermsAndErasureResumeChecks(isHeld, "RewardVideoAdPlacement");
    }

    // Initialised before the constructor's body, so Hold(true) can use it. Kept so that the
    // release reaches the same login system.
    const Ref<VelcorLoginSystem> m_login = VelcorLoginSystem::Instance();
};

} // namespace

bool RewardVideoAdPlacement::Show(Action) {
    Engine::Log::error("Reward video should not be shown this way: " + Name());
    return false;
}

void RewardVideoAdPlacement::OnRewardResult(RewardResult result, const std::string& voucherId) {
    m_rewardResult = result;
    m_rewardVoucherId = voucherId;
    // Ends the wait in CoShowVideo, so the result is stored first.
    m_rewardReceived = true;
}

Task RewardVideoAdPlacement::CoShowVideo(std::shared_ptr<RewardVideoAdPlacement> self, CompleteAction onComplete,
                                         Action onFail) {
    // Lives in the coroutine's frame, so it holds through the waits and is released on each way
    // out, also when the coroutine is destroyed midway.
    const ResumeChecksLock lock;
    const bool isReady = self->IsReady();
    Engine::Log::info("CoShowVideo " + self->Name() + " isReady=" + (isReady ? "True" : "False"));
    if (!isReady) {
        if (onFail) onFail();
        co_return;
    }

    const std::string uniqueId = OfflineMetaGameState::NewGuid();
    const double start = Engine::Time::real();
    // Stands when the video is refused, which then ends in onFail.
    self->m_rewardResult = RewardResult::RewardFailed;
    // The base version by name, because the override here only logs and returns false. No callback
    // goes along, as OnRewardResult brings the outcome.
    const bool isShown = self->AdPlacement::Show(nullptr);
    self->m_rewardReceived = !isShown; // no result comes for a video that was refused
    Analytics::VideoAdShown(uniqueId, self->NameForAnalytics(), false, self->m_rewardResult, 0);
    while (!self->m_rewardReceived) co_yield nullptr;

    const RewardResult result = self->m_rewardResult;
    const float seconds = isShown ? float(Engine::Time::real() - start) : 0;
    Analytics::VideoAdShown(uniqueId, self->NameForAnalytics(), true, result, seconds);
    if (result == RewardResult::RewardCompleted || result == RewardResult::RewardConfirmed) {
        if (onComplete) onComplete(uniqueId);
    } else if (onFail) {
        onFail();
    }
}

} // namespace Dunmere
