#pragma once

#include "client/common.h"
#include "client/framework/views/popup.h"
#include "client/level/data/difficulty_content.h"
#include "client/level_ui/hud/hud_objective_list.h"
#include "core/meta/rewards/purchases.h"
#include "engine/interface/ui_rect.h"

#include <functional>
#include <memory>

namespace Dunmere {

class ILevelFlow;

// Sells moves. Who grants them answers through it.
class IOutOfMove {
public:
    virtual ~IOutOfMove() = default;
    virtual void OnPurchased(bool success, const std::function<void()>& onComplete) = 0;
    virtual const SoftIAP* Product() const = 0;
};

// Offers more moves when there are none left, and shows what is still missing.
class OutOfMovesPopup : public Kesmar::UI::Popup, public IOutOfMove {
public:
    using Objectives = GenericList<ObjectiveStatus>;

    void SetContent(std::optional<Kesmar::ContentTable> content) override;
    void Purchase();
    void OnPurchased(bool success, const std::function<void()>& onComplete) override;
    const SoftIAP* Product() const override { return m_product.get(); }
    virtual void GiveUp();

private:
    void InitItems(const Objectives& objectives);

    Ref<DifficultyContent> m_difficultyContent;
    Ref<HudObjectiveItem> m_objectiveBlueprint;
    Ref<ObjectiveSprites> m_objectiveSprites;
    Ref<Engine::UiRect> m_itemsParent;
    std::shared_ptr<ILevelFlow> m_levelFlow;
    std::shared_ptr<const SoftIAP> m_product;

    BOOST_DESCRIBE_CLASS(OutOfMovesPopup, (Kesmar::UI::Popup), (Purchase, GiveUp), (),
                         (m_difficultyContent, m_objectiveBlueprint, m_objectiveSprites, m_itemsParent))
};

} // namespace Dunmere
