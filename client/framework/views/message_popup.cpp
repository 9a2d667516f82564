/*
 * Finds the content for a message type and has PopupHost show a MessagePopup with it. A new type
 * needs an entry in Messages, or Show throws.
 */
#include "client/framework/views/message_popup.h"

#include "client/framework/views/popup_host.h"

#include <map>

using Kesmar::ContentTable;

// Holds functions, so that a table is built afresh for each popup and can be given away.
static const std::map<MessagePopup::MessageType, ContentTable (*)()> Messages = {
    {MessagePopup::MessageType::CannotEnableLocalNotification,
     [] {
         return ContentTable{{"title", "LOCAL NOTIFICATIONS/cannotEnableTitle"},
                             {"message", "LOCAL NOTIFICATIONS/cannotEnableMessage"}};
     }},
};

Engine::Ref<MessagePopup> MessagePopup::Show(MessageType type) {
    const auto message = Messages.find(type);
    if (message == Messages.end()) {
        throw std::runtime_error("Missing message popup content: " + Kesmar::Value(type).ToText());
    }
    return Kesmar::UI::PopupHost::Show<MessagePopup>(message->second());
}

void MessagePopup::SetContent(std::optional<ContentTable> content) {
    Popup::SetContent(std::move(content));
    // Reads the content, so it has to be set before.
    ApplyContentSorting();
}
