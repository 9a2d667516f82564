/*
 * Looks up the texts of a skin by their keys and checks that the parts it treats as required are
 * there.
 */
#include "client/services/events/event_skin.h"

#include "client/framework/localization/localizer.h"

namespace Highfold::Events {

std::string EventSkin::Translate(const LocalizationKey& key) { return Kesmar::UI::Localizer::Localize(key.Value); }

std::string EventSkin::Validate() const {
    // Each missing part adds its name and a space, so an empty result means that none of the
    // checked ones is missing. Other pictures and texts are not checked.
    std::string missing;
    if (m_eventTheme.empty()) missing += "name ";
    if (m_title.Value.empty()) missing += "title ";
    if (m_tokenText.Value.empty()) missing += "tokenName ";
    if (!m_token) missing += "token ";
    if (!m_mascot) missing += "mascot ";
    return missing;
}

void EventSkin::ValidateSkin() const {
    const std::string missing = Validate();
    if (missing.empty()) return Engine::Log::info("Valid skin");
    Engine::Log::error("EventSkin " + name() + " missing " + missing);
}

} // namespace Highfold::Events
