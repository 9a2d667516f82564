#pragma once

#include "client/framework/views/popup.h"
#include "client/services/inbox/message_data.h"
#include "engine/interface/image.h"
#include "engine/text/text.h"

namespace Puzzle::PlayerCommunication {

// A message as a letter: with up to two buttons, or with its rewards and the button that claims them.
class PlayerCommGenericPopup : public Kesmar::UI::Popup, public IPlayerCommPopup {
public:
    struct TupleNameImage {
        std::string name;
        Ref<Engine::Sprite> sprite;
    };

    void SetupComm(std::shared_ptr<MessageData> data, Ref<IPlayerCommModel> model) override;
    bool IsOpen() const override { return m_isOpen; }
    Task CoAppear() override;
    void Close() override;

private:
    void SetupImage();
    void SetupButtons();
    void SetupButton(Ref<Engine::Button> button, const std::optional<ButtonData>& data);
    void SetupMessageType();
    void SetupReward(const IPlayerCommModel& model);
    void SetSprite(const MessageData& data);
    void ShowImage();

    Ref<Engine::SdfText> m_titleText, m_bodyTitleText, m_bodyText, m_counter;
    Ref<Engine::Button> m_buttonA, m_buttonB;
    std::vector<TupleNameImage> m_buttonColors;
    Ref<Engine::Image> m_typeImage;
    std::vector<TupleNameImage> m_typeImages; // by feed
    Ref<Engine::SceneObject> m_imageFrame;    // around the image and its spinner
    Ref<Engine::Image> m_commImage;
    Ref<Engine::SceneObject> m_spinner;
    Ref<Engine::UiRect> m_container;                 // of the rewards
    std::vector<Ref<Engine::SceneObject>> m_rewards; // at least three slots, each with an image and a text below it
    Ref<Engine::Button> m_rewardButton;
    std::shared_ptr<MessageData> m_data;
    bool m_isOpen = false;

    BOOST_DESCRIBE_CLASS(PlayerCommGenericPopup, (Kesmar::UI::Popup), (), (),
                         (m_titleText, m_bodyTitleText, m_bodyText, m_counter, m_buttonA, m_buttonB, m_buttonColors,
                          m_typeImage, m_typeImages, m_imageFrame, m_commImage, m_spinner, m_container, m_rewards,
                          m_rewardButton))
};
BOOST_DESCRIBE_STRUCT(PlayerCommGenericPopup::TupleNameImage, (), (name, sprite))

// Says that the rewards of a message could not be claimed, and offers the help desk.
class PlayerCommErrorPopup : public Kesmar::UI::Popup, public IPlayerCommErrorPopup {
public:
    void Setup(std::function<void()> onSupport) override;
    bool IsOpen() const override { return m_open; }
    void Close() override;

private:
    Ref<Engine::Button> m_laterBtn, m_supportBtn;
    bool m_open = false;

    BOOST_DESCRIBE_CLASS(PlayerCommErrorPopup, (Kesmar::UI::Popup), (), (), (m_laterBtn, m_supportBtn))
};

} // namespace Puzzle::PlayerCommunication
