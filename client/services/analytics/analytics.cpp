#include "client/services/analytics/analytics.h"

#include "base/fields.h"
#include "client/services/analytics/recorded.h"

#include <stdexcept>

namespace Dunmere {

void Analytics::CurrencyUsed(const std::string& type, std::int64_t free, std::int64_t paid, CurrencyUseAction action,
                             CurrencyUseTarget target, std::int64_t amountGained, const Text& detail) {
    Recorded::Reported().uses.push_back({type, free, paid, action, target, amountGained, detail.value_or("")});
}

void Analytics::CurrencyGained(const std::string& type, std::int64_t free, std::int64_t paid, CurrencyGainAction action,
                               CurrencyGainSource source, const Text& detail) {
    Recorded::Reported().gains.push_back({type, free, paid, action, source, detail.value_or("")});
}

void Analytics::ShopOpened(ShopOpenSource source, const Text& detail) {
    Recorded::Reported().shopOpenings.push_back({source, detail.value_or("")});
}

Analytics::CurrencyGainSource Analytics::ItemBundleSourceToCurrencyGainSource(ItemBundle::SourceType sourceType) {
    using Source = ItemBundle::SourceType;
    static constexpr std::pair<Source, CurrencyGainSource> ITEM_BUNDLE_SOURCE_TO_CURRENCY_GAIN_SOURCE[] = {
        {Source::MysteryBox, CurrencyGainSource::ProgressionRewardBox},
        {Source::SecretsMysteryBox, CurrencyGainSource::SecretsProgressionRewardBox},
        {Source::GiftBox, CurrencyGainSource::GiftBoxAd},
        {Source::SecretsTokenTrack, CurrencyGainSource::SecretsTokenTrack},
        {Source::Donation, CurrencyGainSource::Donation},
        {Source::SecretsLeaderboardUnlocked, CurrencyGainSource::SecretsLeaderboardUnlock},
        {Source::Quest, CurrencyGainSource::Quest},
        {Source::DailyLoginWeekly, CurrencyGainSource::DailyLoginWeekly},
    };
    for (const auto& [bundleSource, gainSource] : ITEM_BUNDLE_SOURCE_TO_CURRENCY_GAIN_SOURCE) {
        if (bundleSource == sourceType) return gainSource;
    }
    throw std::runtime_error("Missing item bundle source to currency gain source mapping for: " +
                             std::string(Base::enumName(sourceType)));
}

Analytics::CurrencyUseTarget Analytics::GetCurrencyUseTargetFromInventoryGroup(InventoryGroup group) {
    switch (group) {
    case InventoryGroup::Energy:
        return CurrencyUseTarget::Energy;
    case InventoryGroup::Booster:
        return CurrencyUseTarget::Booster;
    case InventoryGroup::PowerUp:
        return CurrencyUseTarget::PowerUp;
    default:
        return CurrencyUseTarget::None;
    }
}

// TODO(first version): nothing is sent yet.
void Analytics::OnDestroy() { SingletonBehaviour::OnDestroy(); }
void Analytics::LogLevelInputs(const std::string&) {}
void Analytics::ClearLogs() {}
void Analytics::Initialize() {}
void Analytics::SetEventController(Ref<Highfold::Events::IEventController>) {}
void Analytics::LevelStarted(const Gamelogic&, const Network::Data::EnterLevelResponse&, const ClientLevelInfo&,
                             const LevelStartInfo&) {}
void Analytics::LevelEnded(const Gamelogic&, const Network::Data::EnterLevelResponse&, const ClientLevelInfo&) {}
void Analytics::TutorialStarted(const std::string&, int, int, bool) {}
void Analytics::TutorialExtraClicks(const std::string&, int, int, bool, int percentage) {
    Recorded::Reported().extraClickPercentages.push_back(percentage);
}
void Analytics::TutorialSkipped(const std::string&, int, int, bool) {}
void Analytics::LogFTUEStep(FTUEStep, bool) {}
void Analytics::LogLevelFTUEStep(FTUEStep, const ILevelFlow&) {}
void Analytics::FTUE(EventFTUE eventFtue) { Recorded::Reported().ftue.push_back(eventFtue); }
void Analytics::SkipDialogue(int) {}
void Analytics::LogDialogues(int, const std::vector<float>&, const std::vector<int>&, const std::vector<int>&) {}
void Analytics::ChapterCompleted(int) {}
void Analytics::EpisodeCompleted(int) {}
void Analytics::CaseItemTooltipShown(int) {}
void Analytics::ItemUsed(const ConsumableConfig&, std::int64_t, std::int64_t, CurrencyUseTarget) {}
void Analytics::ItemGained(const ConsumableConfig&, std::int64_t, std::int64_t, CurrencyGainSource, const Text&) {}
void Analytics::IAPPurchased(const Velcor::Product*, const Velcor::PurchaseDetails*, const std::string&) {}
void Analytics::IAPPurchaseFailed(const Velcor::PurchaseInfo&, const std::string&) {}
void Analytics::OutOfCoins(ShopOpenSource, const Text&) {}
void Analytics::OfferShown(const std::string&, OfferEntryPoint) {}
void Analytics::SurveyShown(const std::string&) {}
void Analytics::VideoAdShown(const std::string&, const std::string&, bool, Velcor::Ads::RewardResult, float) {}
void Analytics::Error(ErrorType) {}
void Analytics::NetworkProviderLogin(LoginEntryPoint, AccountType, NetworkProviderManagerResult) {}
void Analytics::GDPR(GDPREvent, const Text&) {}
void Analytics::TrackingPermissionRequest(bool, bool) {}
void Analytics::LoadingTime(LoadingTimeStep, float, float) {}
void Analytics::UiAction(const Text&, const Text&, const Text&, const Text&, const Text&) {}
void Analytics::UiAction(const Text&, const Text&, const Text&, const Text&) {}
void Analytics::AppRate(AppRatingResponse, int) {}
void Analytics::LogAudioSession(const std::map<std::string, std::string>&) {}
void Analytics::LevelUp() {}
void Analytics::SecretsIntroShown() {}
void Analytics::SecretTileRevealed(int, const std::string&, int, std::int64_t) {}
void Analytics::SecretRevealed(int, const std::string&) {}

} // namespace Dunmere
