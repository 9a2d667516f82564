#pragma once

#include "client/common.h"
#include "client/framework/views/popup.h"
#include "core/meta/rewards/purchases.h"
#include "engine/loop/routine.h"
#include "engine/motion/clip_player.h"

#include <cstdint>
#include <functional>
#include <string>

namespace Highfold {

// Counts down to the next point of energy and sells a refill. It closes by itself when energy has come back.
// Content: "keepOpen" prevents that; "OnPurchase" runs after a refill, "OnCancel" at any other end.
class OutOfEnergyPopup : public Kesmar::UI::Popup {
public:
    static void ShowUnlessOpen(); // what a press on a bar does

    void OnStart() override;
    void OnEnable() override;
    void SetContent(std::optional<Kesmar::ContentTable> content) override;
    void Close() override;

    void UpdateAmount();
    void PurchaseClicked();

private:
    static constexpr float REFRESH_SECONDS = 0.2f;

    Engine::Routine PlayHeart();
    void Refill(const std::string& detail, const std::function<void()>& logPurchase);
    static void SendToShop();

    Ref<Engine::ClipPlayer> m_animation;
    std::int64_t m_requiredEnergy = 0;
    SoftIAP m_iap;
    bool m_keepOpen = false;

    BOOST_DESCRIBE_CLASS(OutOfEnergyPopup, (Kesmar::UI::Popup), (PurchaseClicked), (), (m_animation, m_requiredEnergy))
};

} // namespace Highfold
