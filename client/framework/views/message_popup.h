#pragma once

#include "client/framework/views/popup.h"

// A title and a message, and what else its content says.
class MessagePopup : public Kesmar::UI::Popup {
public:
    enum class MessageType : int { CannotEnableLocalNotification = 0 };

    static Engine::Ref<MessagePopup> Show(MessageType type); // throws where there is no content for it

    void SetContent(std::optional<Kesmar::ContentTable> content) override;

private:
    BOOST_DESCRIBE_CLASS(MessagePopup, (Kesmar::UI::Popup), (), (), ())
};
BOOST_DESCRIBE_ENUM(MessagePopup::MessageType, CannotEnableLocalNotification)
