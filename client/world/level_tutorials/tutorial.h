#pragma once

#include "client/common.h"
#include "client/framework/components/behaviour.h"
#include "client/framework/localization/localized_text.h"
#include "core/meta/config/client_configuration.h"
#include "engine/interface/button.h"
#include "engine/interface/image.h"
#include "engine/motion/clip_player.h"

#include <string>
#include <vector>

namespace Dunmere {

// The panel of one step of a tutorial: a text, and a hint to tap or two answers. Who speaks is up to its template.
class Tutorial : public Kesmar::Behaviour {
public:
    // Reappear: at once, because the same character goes on in the next panel. ReappearLater: that comes a frame later,
    // and so this one stays until then. LeaveCharacter: only the text goes.
    enum class HideType : int { Hide = 0, Reappear = 1, LeaveCharacter = 2, ReappearLater = 3 };

    struct Animations {
        Ref<Engine::Clip> appear, reappear, disappear, textDisappear;
    };

    void OnEnable() override;

    void SetText(std::string key);
    void SetTapToContinue(bool enabled);
    void SetAlignment(ClientConfiguration::FTUEAlignment alignment);
    void SetChoices(const GenericList<std::string>& choices);
    void SetOptionsVisible(bool visible);
    void SetInfoGraphic(Ref<Engine::Sprite> sprite);

    void OptionClicked(int index) { m_choice = index; }
    bool HasChosen() const { return m_choice >= 0; }
    bool WaitHide() const { return m_waitHide; } // the next step waits until it has gone

    virtual Task CoShow(bool reappear);
    virtual Task CoHide(HideType hideType); // destroys its object

private:
    // Set by the template; each of them may be missing
    Ref<Engine::UiRect> m_animationRoot;
    Ref<Engine::ClipPlayer> m_animator;
    Animations m_animations;
    Ref<Kesmar::UI::LocalizedSdfText> m_label;
    Ref<Engine::SceneObject> m_tapToContinue;
    Ref<Engine::Image> m_infoGraphic;
    std::vector<Ref<Engine::Button>> m_optionButtons;
    std::vector<Ref<Kesmar::UI::LocalizedSdfText>> m_options;
    Ref<Engine::UiRect> m_minBoundingBox; // what must stay on the screen when it stands at the top
    bool m_waitHide = false;
    std::string m_appearAudioEvent, m_disappearAudioEvent;

    int m_choice = -1;
    Ref<Engine::Clip> m_entrance; // with which it has come

    BOOST_DESCRIBE_CLASS(Tutorial, (Kesmar::Behaviour), (OptionClicked), (),
                         (m_animationRoot, m_animator, m_animations, m_label, m_tapToContinue, m_infoGraphic,
                          m_optionButtons, m_options, m_minBoundingBox, m_waitHide, m_appearAudioEvent,
                          m_disappearAudioEvent))
};
BOOST_DESCRIBE_STRUCT(Tutorial::Animations, (), (appear, reappear, disappear, textDisappear))

} // namespace Dunmere
