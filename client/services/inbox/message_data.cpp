/*
 * Turns a backend message into the texts, rewards, image address and buttons that a popup shows.
 * The constructor reads everything at once, and IsValid then tells whether the result can be
 * shown. Button actions and PutAway report back through the logic's ProcessMessage, which also
 * claims rewards. Dispose ends the download and frees the image.
 */
#include "client/services/inbox/message_data.h"

#include "client/services/inbox/player_comm_controller_logic.h"
#include "engine/device/browser.h"
#include "engine/interface/afterimage.h"

#include <algorithm>
#include <utility>

namespace Puzzle::PlayerCommunication {

static constexpr std::size_t MostRewards = 3; // the popup has no more slots

// A missing property and an empty one look the same to the callers.
static std::string PropertyOf(const Core::Wire::Texts& properties, const std::string& name) {
    const auto found = properties.find(name);
    return found != properties.end() ? found->second : "";
}

static std::string TextOf(const MessageData::Message& message, std::string_view name) {
    for (const auto* text : message.GetTextContentElements()) {
        if (text->Name == name) return text->Value;
    }
    return "";
}

// None means that the message never had rewards, an empty list that all are claimed. IsValid
// accepts the first and refuses the second.
static std::optional<PlayerCommRewards> UnclaimedRewardsOf(const MessageData::Message& message) {
    const auto elements = message.GetRewardContentElements();
    if (elements.empty()) return std::nullopt;
    PlayerCommRewards rewards;
    for (const auto* element : elements) {
        // Claimed rewards take no slot: of five with the first one claimed, the second to the
        // fourth are kept and the fifth is left out.
        if (element->IsClaimed() || rewards.size() == MostRewards) continue;
        rewards.push_back({element->ProductName, element->ProductQuantity});
    }
    return rewards;
}

MessageData::MessageData(std::shared_ptr<const Message> message, PlayerCommControllerLogic& logic, std::string feed)
    : titleText(TextOf(*message, "titleText")), bodyTitleText(TextOf(*message, "bodyTitleText")),
      bodyText(TextOf(*message, "bodyText")), url(PropertyOf(message->Properties, "url")), message(message),
      feedType(std::move(feed)), rewards(UnclaimedRewardsOf(*message)), m_logic(logic) {
    if (const auto assets = message->GetAssetContentElements(); !assets.empty()) assetCdnUri = assets.front()->CdnUrl;
    const CustomElements custom = message->GetCustomContentElements();
    buttonA = GetButtonData(custom, "buttonA");
    buttonB = GetButtonData(custom, "buttonB");
    const auto surveys = message->GetSurveyContentElements();
    // The survey's address replaces the button's own. It reaches the browser because the "webpage"
    // action reads the address when pressed.
    if (buttonB && !surveys.empty()) buttonB->url = surveys.front()->Url;
}

std::optional<ButtonData> MessageData::GetButtonData(const CustomElements& elements, const std::string& key) {
    const auto element = std::ranges::find(elements, key, &Velcor::PlayerComm::ContentElement::Name);
    if (element == elements.end()) return std::nullopt;
    const Core::Wire::Texts& properties = (*element)->Properties;
    ButtonData button{.label = PropertyOf(properties, "Label"),
                      .color = PropertyOf(properties, "Color"),
                      .url = PropertyOf(properties, "Url")};
    // An action other than the two below leaves the function empty. Such a button only closes the
    // popup, and the message stays unread.
    const std::string action = PropertyOf(properties, "Action");
    if (action == "close") {
        // Captures this, so the data must stay at its address; that is why it cannot be copied.
        button.action = [this](const ButtonData&) { m_logic.ProcessMessage(*this); };
    } else if (action == "webpage") {
        button.action = [this](const ButtonData& pressed) {
            m_logic.ProcessMessage(*this);
            Engine::Browser::open(pressed.url);
        };
    }
    return button;
}

bool MessageData::IsValid() const {
    if (titleText.empty() || bodyTitleText.empty() || bodyText.empty() || (!buttonA && !buttonB)) return false;
    const auto canBeShown = [this](const PlayerCommReward& reward) {
        return reward.amount != 0 && !reward.type.empty() && m_logic.Model()->GetRewardIcon(reward.type);
    };
    // Each reward left must have an amount, a type and an icon. One bad reward refuses the whole
    // message.
    return !rewards || (!rewards->empty() && std::ranges::all_of(*rewards, canBeShown));
}

void MessageData::PutAway() {
    const auto comesAgain = [](const std::optional<ButtonData>& button) { return button && !button->action; };
    // Rewards keep it from being processed here, because ProcessMessage would claim them without a
    // press.
    if (!HasRewards() && !comesAgain(buttonA) && !comesAgain(buttonB)) m_logic.ProcessMessage(*this);
}

void MessageData::Dispose() {
    // Stopped first, since the download writes to this object and could otherwise set an image
    // after the cleanup.
    download.stop();
    if (!assetImage) return;
    Engine::destroy(assetImage->texture(), Engine::Afterimage::Seconds); // the closed letter still fades
    // Emptying the member lets the destructor call Dispose again without effect.
    Engine::destroy(std::exchange(assetImage, nullptr));
}

} // namespace Puzzle::PlayerCommunication
