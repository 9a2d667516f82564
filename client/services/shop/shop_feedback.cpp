/*
 * Fills the shop's feedback panel with the title, text and face for one kind of message and gives
 * its button a single action.
 */
#include "client/services/shop/shop_feedback.h"

#include <algorithm>

namespace Highfold::Shop {

void ShopFeedback::InitFeedback(Feedback message, std::function<void()> onClose) {
    object()->setActive(true);
    if (!onClose) onClose = [this] { object()->setActive(false); };
    // The panel is reused, so the actions of earlier messages must go first.
    m_closeBtn->click.removeAll();
    m_closeBtn->click.add(std::move(onClose));

    const auto found = std::ranges::find(m_data, message, &FeedbackData::Type);
    // m_data needs at least one entry, as at(0) throws on an empty list.
    const FeedbackData& data = found != m_data.end() ? *found : m_data.at(0);
    m_title->setText(data.Title);
    m_errorTxt->setText(data.Message);
    m_face->setSprite(data.Face);
    m_face->object()->setActive(m_showFace);
}

} // namespace Highfold::Shop
