#pragma once

#include "client/common.h"
#include "client/framework/localization/localized_text.h"
#include "engine/interface/button.h"
#include "engine/interface/image.h"

#include <functional>
#include <string>
#include <vector>

namespace Highfold::Shop {

// The panel on which the shop says why nothing has been bought.
class ShopFeedback : public Engine::Component {
public:
    enum class Feedback : int { NetworkError = 0, PurchaseCancel = 1, PurchaseFailure = 2 };
    struct FeedbackData {
        Feedback Type = Feedback::NetworkError;
        std::string Title, Message; // keys
        Ref<Engine::Sprite> Face;
    };

    void InitFeedback(Feedback message, std::function<void()> onClose); // without an action its button hides the panel

private:
    Ref<Engine::Button> m_closeBtn;
    Ref<Kesmar::UI::LocalizedSdfText> m_title, m_errorTxt;
    std::vector<FeedbackData> m_data; // the first also stands for kinds that have none
    Ref<Engine::Image> m_face;
    bool m_showFace = false;

    BOOST_DESCRIBE_CLASS(ShopFeedback, (Engine::Component), (), (),
                         (m_closeBtn, m_title, m_errorTxt, m_data, m_face, m_showFace))
};
BOOST_DESCRIBE_ENUM(ShopFeedback::Feedback, NetworkError, PurchaseCancel, PurchaseFailure)
BOOST_DESCRIBE_STRUCT(ShopFeedback::FeedbackData, (), (Type, Title, Message, Face))

} // namespace Highfold::Shop
