#pragma once

#include "client/common.h"
#include "client/framework/views/content_tags.h"
#include "client/framework/views/ui_view.h"
#include "client/story/content/dialogue_data.h"
#include "engine/input/pointer.h"

#include <array>
#include <string>

namespace Highfold {

class CutsceneHud;

// The words of a line, and the name of who speaks them on the speaker's side.
class DialogueTextBoxView : public Kesmar::UI::UIView {
public:
    static constexpr const char* LEFT_ARROW_TAG_NAME = "leftArrow";
    static constexpr const char* RIGHT_ARROW_TAG_NAME = "rightArrow";
    static constexpr const char* NAME_BOX_VISIBILITY_TAG_NAME = "nameBoxVisible";
    static constexpr const char* CHARACTER_NAME_TAG = "characterName";

    void OnAwake() override;
    void Init(const DialogueData::DialogueLine& line);

private:
    Ref<Kesmar::UI::PositionTag> m_nameBoxTag;
    Vector2 m_nameBoxOrigPos; // for a speaker on the left

    BOOST_DESCRIBE_CLASS(DialogueTextBoxView, (Kesmar::UI::UIView), (), (), ())
};

// Shows one dialogue line by line: a text box, up to two portraits and the pictures that a line names. The HUD makes
// it, and destroys it after the last line.
class DialogueView : public Kesmar::UI::UIView, public Engine::PressGate {
public:
    void OnDestroy() override;
    bool letsPressesThrough() const override { return m_isSeen; }

    void Show(DialogueData::Dialogue dialogue, std::string dialogueName, Ref<CutsceneHud> hud, int line);
    void Next(); // the player moves on

    const std::string& DialogueName() const { return m_dialogueName; }
    int LineNumber() const { return m_lineNum; }

private:
    using Line = DialogueData::DialogueLine;

    Task CoBeSeen();
    void ShowNextLine();
    void ShowLine(const Line& line);
    void ShowTextBox(const Line& line);
    void ShowPortraits(const Line& line);
    void ShowImages(const Line& line);
    void SetCharacterPortrait(const std::string& character, DialogueData::CharacterSide side,
                              DialogueEmotionData::CharacterEmotion emotion, const std::string& customName,
                              float scale);
    void ClearTextBox() { DestroyObject(m_textBox); }
    void ClearPortraits();
    void ClearReferenceImage() { Destroy(m_referenceImage); }
    void ClearFeaturedImage() { Destroy(m_featuredImage); }

    Ref<DialogueTextBoxView> m_dialogueTextBoxBlueprint;
    Ref<DialogueTextBoxView> m_featuredImageTextBoxBlueprint; // for a speaker who is not seen
    Ref<Engine::Transform> m_textBoxContainer;
    float m_portraitScaleDiff = 0.05f; // who listens is that much smaller

    Ref<CutsceneHud> m_hud;
    DialogueData::Dialogue m_dialogue;
    std::string m_dialogueName;
    int m_lineNum = 0;
    bool m_isSeen = false;
    Ref<DialogueTextBoxView> m_textBoxBlueprint, m_textBox;
    std::array<Ref<Engine::SceneObject>, 2> m_currentPortraits; // by side
    std::array<Ref<Kesmar::UI::ContentTag>, 2> m_characterTags; // their parents
    float m_origPortraitScale = 1;
    Ref<Kesmar::UI::ContentTag> m_referenceImageTag;
    Ref<Engine::SceneObject> m_referenceImage;
    Ref<Engine::SceneObject> m_featuredImage; // in the scene, outside the view

    BOOST_DESCRIBE_CLASS(DialogueView, (Kesmar::UI::UIView), (Next), (),
                         (m_dialogueTextBoxBlueprint, m_featuredImageTextBoxBlueprint, m_textBoxContainer,
                          m_portraitScaleDiff))
};

} // namespace Highfold
