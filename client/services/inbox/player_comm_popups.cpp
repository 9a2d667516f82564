/*
 * Fills a letter popup from one message, and wires the buttons of a second popup that offers
 * support. SetupComm stores the message before anything else, because its helpers read m_data. The
 * picture may still be downloading at that point; SetSprite then finishes the job when
 * RaiseTextureReady reports this message. A message with rewards hides the two ordinary buttons
 * and puts its buttonA on the reward button instead.
 */
#include "client/services/inbox/player_comm_popups.h"

#include "base/text.h"
#include "client/framework/tasks/co.h"
#include "client/services/inbox/player_comm_controller_logic.h"

#include <algorithm>

namespace Puzzle::PlayerCommunication {

using TextureListener = Base::Callback<void(const MessageData&)>;
using TupleNameImage = PlayerCommGenericPopup::TupleNameImage;

// The first entry with the name wins. An unknown name gives null, which SetupButton takes as "keep
// the present sprite" and SetupMessageType as "hide the icon".
static Ref<Engine::Sprite> SpriteNamed(const std::vector<TupleNameImage>& sprites, const std::string& name) {
    const auto found = std::ranges::find(sprites, name, &TupleNameImage::name);
    return found != sprites.end() ? found->sprite : nullptr;
}

void PlayerCommGenericPopup::SetupComm(std::shared_ptr<MessageData> data, Ref<IPlayerCommModel> model) {
    m_isOpen = true;
    m_data = std::move(data);
    m_titleText->setText(m_data->titleText);
    SetupImage();
    m_bodyTitleText->setText(m_data->bodyTitleText);
    m_bodyText->setText(m_data->bodyText);
    SetupButtons();
    CloseButton()->click.add([message = m_data] { message->PutAway(); }); // the back key presses it too
    SetupMessageType();
    m_counter->setText(m_data->counter);
    SetupReward(*model);
}

// It takes the place of the last letter at once, so the second half of a double tap would dismiss it unread.
Task PlayerCommGenericPopup::CoAppear() {
    co_yield Co::Wait(0.3f);
    OnAppeared();
}

void PlayerCommGenericPopup::Close() {
    // The flag falls before the base class closes, so IsOpen() already answers false while
    // Popup::Close() runs.
    m_isOpen = false;
    Popup::Close();
}

void PlayerCommGenericPopup::SetupImage() {
    if (m_data->assetImage) {
        Engine::Log::info("[PlayerCommies] Set Image");
    } else if (!m_data->assetCdnUri.empty()) {
        Engine::Log::info("[PlayerCommies] No Image");
        PlayerCommControllerLogic::RaiseTextureReady->add(
            TextureListener::of<&PlayerCommGenericPopup::SetSprite>(this));
    }
    // With no download running there is nothing to wait for, so ShowImage settles the frame at
    // once, with or without a picture.
    const bool isOnItsWay = m_data->download.isRunning();
    m_spinner->setActive(isOnItsWay);
    m_commImage->object()->setActive(false);
    if (!isOnItsWay) ShowImage();
}

void PlayerCommGenericPopup::SetSprite(const MessageData& data) {
    // The event is raised for other messages too. Identity is tested by address, so an equal copy
    // of the message would not count.
    if (&data != m_data.get()) return;
    if (data.assetImage) Engine::Log::info("[PlayerCommies] Set Image delay");
    m_spinner->setActive(false);
    ShowImage();
    // Must name the same method and object as SetupImage did, to match the listener added there.
    PlayerCommControllerLogic::RaiseTextureReady->remove(TextureListener::of<&PlayerCommGenericPopup::SetSprite>(this));
}

// Without one, the text takes its room.
void PlayerCommGenericPopup::ShowImage() {
    m_imageFrame->setActive(bool(m_data->assetImage));
    m_commImage->setSprite(m_data->assetImage);
    m_commImage->object()->setActive(true);
}

void PlayerCommGenericPopup::SetupButtons() {
    SetupButton(m_buttonA, m_data->HasRewards() ? std::nullopt : m_data->buttonA);
    SetupButton(m_buttonB, m_data->HasRewards() ? std::nullopt : m_data->buttonB);
}

// Without data the button is only hidden. An empty label or an unknown colour leaves the button's
// present text or sprite.
void PlayerCommGenericPopup::SetupButton(Ref<Engine::Button> button, const std::optional<ButtonData>& data) {
    button->object()->setActive(data.has_value());
    if (!data) return;
    if (!data->label.empty()) button->getInChildren<Engine::SdfText>()->setText(data->label);
    if (const auto sprite = SpriteNamed(m_buttonColors, data->color)) button->get<Engine::Image>()->setSprite(sprite);
    // Clears handlers of an earlier setup, so that one click does not run two actions.
    button->click.removeAll();
    // Copies the data, since the parameter may be a temporary that is gone long before the click.
    button->click.add([this, pressed = *data] {
        if (pressed.action) pressed.action(pressed);
        Close();
    });
}

void PlayerCommGenericPopup::SetupMessageType() {
    const auto sprite = SpriteNamed(m_typeImages, m_data->feedType);
    m_typeImage->setSprite(sprite);
    m_typeImage->object()->setActive(bool(sprite));
}

void PlayerCommGenericPopup::SetupReward(const IPlayerCommModel& model) {
    m_container->object()->setActive(m_data->HasRewards());
    SetupButton(m_rewardButton, m_data->HasRewards() ? m_data->buttonA : std::nullopt);
    if (!m_data->HasRewards()) return;
    // Slots beyond the last reward stay hidden: with two rewards and three slots, the third
    // remains off.
    for (const auto& slot : m_rewards) slot->setActive(false);
    for (std::size_t i = 0; const PlayerCommReward& reward : *m_data->rewards) {
        // The rewards must not outnumber the slots, as at() throws past the end.
        const auto slot = m_rewards.at(i++);
        slot->setActive(true);
        // The slot's own image is its frame.
        slot->getAllInChildren<Engine::Image>().back()->setSprite(model.GetRewardIcon(reward.type));
        slot->getInChildren<Engine::SdfText>()->setText(Base::toText(reward.amount));
    }
}

void PlayerCommErrorPopup::Setup(std::function<void()> onSupport) {
    m_open = true;
    m_laterBtn->click.add([this] { Close(); });
    m_supportBtn->click.add([this, onSupport = std::move(onSupport)] {
        // An empty callback is allowed; the popup then just closes.
        if (onSupport) onSupport();
        Close();
    });
}

void PlayerCommErrorPopup::Close() {
    m_open = false;
    Popup::Close();
}

} // namespace Puzzle::PlayerCommunication
