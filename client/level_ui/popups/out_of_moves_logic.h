#pragma once

#include "client/common.h"
#include "client/framework/localization/localized_text.h"
#include "engine/interface/button.h"

#include <cstdint>
#include <functional>

namespace Highfold::LevelEnd {

// What the buttons of an offer of moves show and do.
struct OutOfMovesInfo {
    bool ShowAds;
    std::int32_t Coin; // that the player holds
    std::int32_t CoinPrice;
    std::function<void()> OnCoinsPurchase;

    bool HasCoin() const { return Coin > 0; }
};

class IOutOfMovesButtons {
public:
    virtual ~IOutOfMovesButtons() = default;
    virtual void InitButtons(const OutOfMovesInfo& info) = 0;
};

// Moves for coins, and moves for watching an advert.
class OutOfMovesButtons : public Engine::Component, public IOutOfMovesButtons {
public:
    void InitButtons(const OutOfMovesInfo& info) override;

private:
    Ref<Engine::Button> m_coinsMoves, m_adsMoves;
    Ref<Kesmar::UI::LocalizedSdfText> m_coinTxt;

    BOOST_DESCRIBE_CLASS(OutOfMovesButtons, (Engine::Component), (), (), (m_coinsMoves, m_adsMoves, m_coinTxt))
};

} // namespace Highfold::LevelEnd

// Offers moves. Who sells them answers through it; `onComplete` grants them.
class IOutOfMove {
public:
    virtual ~IOutOfMove() = default;
    virtual Ref<Highfold::LevelEnd::IOutOfMovesButtons> ActionButtons() const = 0;
    virtual void OnPurchased(bool success, const std::function<void()>& onComplete) = 0;
    virtual const SoftIAP* Product() const = 0;
};

namespace Dunmere {

// Reads the numbers of an offer from its product.
class OutOfMovesLogic {
public:
    explicit OutOfMovesLogic(IOutOfMove& outOfMove) : m_outOfMove(outOfMove) {}

    Highfold::LevelEnd::OutOfMovesInfo GetButtonsInfo(bool showAds, std::function<void(IOutOfMove&)> onPurchase) const;
    std::int32_t GetMoveCount() const;

private:
    IOutOfMove& m_outOfMove;
};

} // namespace Dunmere
