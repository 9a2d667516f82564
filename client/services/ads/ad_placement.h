#pragma once

#include "client/common.h"
#include "client/online/backend/backend_ads.h"

#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace Dunmere {

class Ads;

// An occasion for an advert, with the rule that says when it may be shown.
class AdPlacement : public std::enable_shared_from_this<AdPlacement> {
public:
    using Action = std::function<void()>;
    using RewardResult = Velcor::Ads::RewardResult;

    explicit AdPlacement(Ref<Ads> ads) : m_ads(ads) {}
    virtual ~AdPlacement() = default;

    virtual std::string Name() const = 0;
    virtual bool Add(); // false when the name is taken
    virtual bool CanShow() const { return IsReady(); }
    virtual bool IsAvailable() const;
    virtual bool IsReady() const;
    virtual bool Show(Action onHide); // the action may be empty; it runs at once when nothing is shown
    virtual void Hide();
    Velcor::Ads::State State() const;

    virtual void OnStateChanged(Velcor::Ads::State state);
    virtual void OnSizeChanged(int /*width*/, int /*height*/) {}
    virtual void OnRewardResult(RewardResult, const std::string& /*voucherId*/) {}

protected:
    static bool Refuse(const Action& onHide);

    const Ref<Ads> m_ads;

private:
    std::vector<Action> m_onHideCallbacks;
};

// In the world after a win, while the player's progress lies in the range that the configuration has for its name.
class LevelCompletedAdPlacement final : public AdPlacement {
public:
    LevelCompletedAdPlacement(Ref<Ads> ads, std::string name) : AdPlacement(ads), m_name(std::move(name)) {}

    std::string Name() const override { return m_name; }
    bool CanShow() const override;
    bool Show(Action onHide) override;

private:
    const std::string m_name;
};

// For other games, over the whole screen.
class CrossPromoAdPlacement final : public AdPlacement {
public:
    using AdPlacement::AdPlacement;

    std::string Name() const override { return "MainMenuPopup.default"; }
    bool Add() override;
    bool Show(Action onHide) override;
};

// A video for which the player gets something. Only `CoShowVideo` shows it.
class RewardVideoAdPlacement : public AdPlacement {
public:
    using CompleteAction = std::function<void(const std::string& uniqueId)>;
    using AdPlacement::AdPlacement;

    virtual std::string NameForAnalytics() const = 0;
    bool RewardReceived() const { return m_rewardReceived; } // false while a video runs

    bool Show(Action onHide) override;
    void OnRewardResult(RewardResult result, const std::string& voucherId) override;
    // Exactly one of the two actions runs.
    static Task CoShowVideo(std::shared_ptr<RewardVideoAdPlacement> self, CompleteAction onComplete, Action onFail);

private:
    bool m_rewardReceived = true;
    RewardResult m_rewardResult = RewardResult::RewardFailed;
    std::string m_rewardVoucherId;
};

// The one video that the game has.
class DefaultRewardVideoAdPlacement final : public RewardVideoAdPlacement {
public:
    using RewardVideoAdPlacement::RewardVideoAdPlacement;

    std::string Name() const override { return "RewardVideo.default"; }
    std::string NameForAnalytics() const override { return Name(); }
};

} // namespace Dunmere
