#include "client/level_ui/popups/out_of_moves_popup.h"

#include "client/framework/audio/audio_wrapper.h"
#include "client/level/flows/level_flow.h"
#include "core/board/config/consumable_type.h"

namespace Dunmere {

using AudioWrappers::Core::AudioWrapper;

void OutOfMovesPopup::SetContent(std::optional<Kesmar::ContentTable> content) {
    Popup::SetContent(std::move(content));
    const auto look = m_difficultyContent->GetContentOutOfMoves();
    SetTagContent("frame", look.frameBox);
    SetTagContent("titleColor", look.textColor);
    m_levelFlow = GetContent<std::shared_ptr<ILevelFlow>>("levelFlow");
    m_product = GetContent<std::shared_ptr<const SoftIAP>>("product");
    if (const auto objectives = GetContent<std::shared_ptr<const Objectives>>("objectives")) InitItems(*objectives);
    if (!m_product) return;
    for (const auto& item : m_product->items) {
        if (item.type == ConsumableType::Moves) SetTagContent("moves", item.amount);
    }
    if (m_product->price) SetTagContent("price", m_product->price->amount);
}

void OutOfMovesPopup::InitItems(const Objectives& objectives) {
    for (const auto& status : objectives) {
        const auto item = Engine::instantiate(m_objectiveBlueprint, m_itemsParent);
        item->SetIcon(m_objectiveSprites->GetSprite(status.type));
        item->SetStatus(status);
    }
}

void OutOfMovesPopup::Purchase() {
    if (!IsDisappearing()) RunCallback("OnPurchase", Ref<OutOfMovesPopup>(this));
}

void OutOfMovesPopup::OnPurchased(bool success, const std::function<void()>& onComplete) {
    if (success) {
        GameScene::Instance()->ShowCoinBar(false);
        AudioWrapper::Post("SFX/UI/Purchase");
        if (m_levelFlow) m_levelFlow->LeaveLevelCanceled();
        Close();
    }
    if (onComplete) onComplete();
}

void OutOfMovesPopup::GiveUp() {
    if (IsDisappearing() || (m_levelFlow && m_levelFlow->InterruptLeavingLevel(this))) return;
    GameScene::Instance()->ShowCoinBar(false);
    Close();
    RunCallback("OnGiveUp");
    AudioWrapper::Post("SFX/UI/Back");
}

} // namespace Dunmere
