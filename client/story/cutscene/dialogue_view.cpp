/*
 * Shows a dialogue one line at a time. Show picks the first line, each Next reports the line just
 * read and moves on, and running out of lines passes the end back to the HUD, which destroys the
 * view. Portraits and images are made anew for a line, while the text box stays as long as its
 * blueprint does. Presses are held back until CoBeSeen has run to its end.
 */
#include "client/story/cutscene/dialogue_view.h"

#include "client/data/player.h"
#include "client/framework/audio/audio_wrapper.h"
#include "client/framework/signals/cutscene_events.h"
#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/story/content/cutscene_chapter_resources.h"
#include "client/story/content/story_manager.h"
#include "client/story/cutscene/cutscene_controller.h"
#include "client/story/cutscene/cutscene_hud.h"
#include "client/world/map/character_visuals.h"

#include <algorithm>
#include <utility>

namespace Highfold {

// The text box

void DialogueTextBoxView::OnAwake() {
    UIView::OnAwake();
    AudioWrappers::Core::AudioWrapper::Post("SFX/UI/DialoguePopupOpen");
    m_nameBoxTag = Engine::as<Kesmar::UI::PositionTag>(FindTag("nameBox"));
    if (!m_nameBoxTag) return Engine::Log::error(name() + " has no position tag \"nameBox\"");
    // Kept before Init moves the box, so that each line is placed from the same origin and not
    // from where the last one left it.
    m_nameBoxOrigPos = m_nameBoxTag->CurrentPosition();
}

// Alias gives one key for all such speakers, CustomAlias builds a key that ends in the line's
// character, and other styles use the character's own key. Hidden does not get here, as Init
// returns before it.
static std::string SpeakerNameKey(const DialogueData::DialogueLine& line) {
    using enum DialogueData::CharacterNameStyle;
    if (line.nameStyle == Alias) return DialogueData::ALIAS_CHARACTER_KEY;
    if (line.nameStyle != CustomAlias) return line.CharacterLocKey();
    return std::string(DialogueData::CHARACTERS_LOC_GROUP) + "/" + DialogueData::CUSTOM_ALIASES_GROUP + "/" +
           line.character;
}

void DialogueTextBoxView::Init(const DialogueData::DialogueLine& line) {
    const bool isNamed = line.HasCharacter() && line.nameStyle != DialogueData::CharacterNameStyle::Hidden;
    const bool isRight = line.characterSide == DialogueData::CharacterSide::Right;
    // The box may still hold the line before, so the tags are set in both directions: a line
    // without text empties the old words.
    SetTagContent("text", line.HasText() ? line.TextLocKey() : "");
    SetTagContent(NAME_BOX_VISIBILITY_TAG_NAME, isNamed);
    SetTagContent(LEFT_ARROW_TAG_NAME, isNamed && !isRight);
    SetTagContent(RIGHT_ARROW_TAG_NAME, isNamed && isRight);
    // The old name and position may stay, since the visibility tag above has hidden the box.
    if (!isNamed) return;
    SetTagContent(CHARACTER_NAME_TAG, SpeakerNameKey(line));
    // Mirrors the left position for a speaker on the right: x of -120 becomes 120, and y stays.
    if (m_nameBoxTag) m_nameBoxTag->SetContent(Vector2(m_nameBoxOrigPos.x * (isRight ? -1 : 1), m_nameBoxOrigPos.y));
}

// From line to line

void DialogueView::Show(DialogueData::Dialogue dialogue, std::string dialogueName, Ref<CutsceneHud> hud, int line) {
    m_hud = hud;
    m_dialogue = std::move(dialogue);
    m_dialogueName = std::move(dialogueName);
    // Left comes first because SetCharacterPortrait uses the side's number as the index here and
    // in m_currentPortraits.
    m_characterTags = {FindTag("leftCharacterVisible"), FindTag("rightCharacterVisible")};
    m_referenceImageTag = FindTag("referenceImageVisible");
    // Read before the first line is shown, because SetCharacterPortrait overwrites this scale. The
    // left side's value serves both sides.
    m_origPortraitScale = m_characterTags[0]->transform()->localScale().x;
    m_lineNum = std::max(line, 0) - 1;
    Kesmar::RunCoroutine(object(), CoBeSeen());
    // Has to stay last: with no line left it ends the dialogue, and the HUD destroys this view.
    ShowNextLine();
}

// Else a click that was meant for what came before turns the first page unread.
Task DialogueView::CoBeSeen() {
    co_yield nullptr; // the frame that makes it may take long, and shows it only at its end
    co_yield Co::Wait(object()->get<Engine::ClipPlayer>()); // the words fade in
    co_yield Co::WaitRealtime(SecondsUntilSeen);
    m_isSeen = true;
}

void DialogueView::OnDestroy() {
    // The featured image hangs in the scene's container and not under this view, so it would stay
    // behind if it were not removed here.
    ClearReferenceImage();
    ClearFeaturedImage();
    UIView::OnDestroy();
}

void DialogueView::Next() {
    AudioWrappers::Core::AudioWrapper::Post("SFX/UI/Select");
    // Reports the line being left, since the count goes up only in ShowNextLine.
    Signals::Fire<Dunmere::GameEvents::Cutscene::DialogueLineShown>(m_dialogueName, m_lineNum);
    if (m_hud->IsOpen(this)) ShowNextLine(); // a tutorial may have ended the dialogue at this line
}

void DialogueView::ShowNextLine() {
    // With three lines, 0 to 2 are shown and the step to 3 ends the dialogue without firing
    // NextDialogue.
    if (++m_lineNum >= std::ssize(m_dialogue.lines)) return m_hud->HandleDialogueEnded();
    ShowLine(m_dialogue.lines[std::size_t(m_lineNum)]);
    Signals::Fire<Dunmere::GameEvents::Cutscene::NextDialogue>();
}

// One line

void DialogueView::ShowLine(const Line& line) {
    ShowTextBox(line);
    ShowPortraits(line);
    ShowImages(line);
}

void DialogueView::ShowTextBox(const Line& line) {
    Ref<DialogueTextBoxView> blueprint = line.HasText() ? m_dialogueTextBoxBlueprint : nullptr;
    // Overrides the choice above, so a line with this emotion gets its box even when it has no
    // text.
    if (line.emotion == DialogueEmotionData::CharacterEmotion::NoPortrait) blueprint = m_featuredImageTextBoxBlueprint;
    // Compares with the blueprint of the last line, so the box is remade only on a change. A new
    // box posts its opening sound in OnAwake; a kept one stays quiet. With no blueprint the old
    // box goes and none takes its place.
    if (std::exchange(m_textBoxBlueprint, blueprint) != blueprint) {
        ClearTextBox();
        if (blueprint) m_textBox = Engine::instantiate(blueprint, m_textBoxContainer);
    }
    if (m_textBox) m_textBox->Init(line);
}

void DialogueView::ShowPortraits(const Line& line) {
    using enum DialogueData::CharacterSide;
    const auto side = line.characterSide == Right ? Right : Left; // a delivered side may be any number
    ClearPortraits();
    if (line.HasCharacter()) {
        SetCharacterPortrait(line.character, side, line.emotion, line.customEmotion, m_origPortraitScale);
    }
    if (line.HasSecondCharacter()) {
        // The second character stands opposite and a little smaller: with a scale of 1 and the
        // default difference of 0.05, it gets 0.95.
        SetCharacterPortrait(line.secondCharacter, CharacterSideHelper::Opposite(side), line.secondCharacterEmotion,
                             line.secondCharacterCustomEmotion, m_origPortraitScale - m_portraitScaleDiff);
    }
}

void DialogueView::ClearPortraits() {
    for (Ref<Engine::SceneObject>& portrait : m_currentPortraits) Destroy(portrait);
}

void DialogueView::SetCharacterPortrait(const std::string& character, DialogueData::CharacterSide side,
                                        DialogueEmotionData::CharacterEmotion emotion, const std::string& customName,
                                        float scale) {
    const auto emotions = Dunmere::Player::Instance()->StoryManager().FindCharacterEmotions(character);
    if (!emotions) return Engine::Log::error("Character '" + character + "' not found");
    const auto portrait = emotions->FindEmotionPortrait(emotion, customName);
    // A known character without a portrait for this emotion leaves its side empty and logs
    // nothing, unlike an unknown character.
    if (!portrait) return;
    const auto slot = std::size_t(side);
    const auto parent = m_characterTags[slot]->transform();
    // The scale goes on the parent, so the portrait keeps the one from its own blueprint.
    parent->setLocalScale({scale, scale, 1});
    m_currentPortraits[slot] = Engine::instantiate(portrait, parent);
}

void DialogueView::ShowImages(const Line& line) {
    ClearReferenceImage();
    const auto controller = CutsceneController::Instance();
    const auto resources = controller ? controller->Resources() : nullptr;
    if (!resources) return Engine::Log::error("CutsceneChapterResources not configured for the current scene");

    const auto reference = line.HasReferenceImage() ? resources->FindReferenceImage(line.referenceImageName) : nullptr;
    // Set for each line, so the frame is hidden again when a line has no picture or its name is
    // not found.
    m_referenceImageTag->SetContent(bool(reference));
    if (reference) m_referenceImage = Engine::instantiate(reference, m_referenceImageTag->transform());

    ClearFeaturedImage();
    // A scene without a container shows no featured images, and this is not logged as an error.
    if (!controller->FeaturedImageContainer() || !line.HasFeaturedImage()) return;
    if (const auto featured = resources->FindFeaturedImage(line.featuredImageName)) {
        m_featuredImage = Engine::instantiate(featured, controller->FeaturedImageContainer());
    }
}

} // namespace Highfold
