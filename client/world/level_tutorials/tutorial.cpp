/*
 * Fills a tutorial panel with its content and carries it from entrance to removal. The setters
 * pass over parts that the template lacks. CoShow plays the entrance and lets the text type itself
 * out before the answers appear; CoHide plays an exit that suits the next step, then destroys the
 * object. CoShow keeps the entrance clip that it picked, so that OnEnable can put the panel back
 * into its final pose.
 */
#include "client/world/level_tutorials/tutorial.h"

#include "client/framework/audio/audio_wrapper.h"
#include "client/framework/platform/kesmar_config.h"
#include "client/framework/platform/screen_utils.h"
#include "client/framework/support/transform_extensions.h"
#include "client/framework/tasks/co.h"
#include "client/framework/tasks/game_time_manager.h"
#include "client/story/cutscene/typewriter.h"
#include "client/world/level_tutorials/ftue.h"
#include "engine/input/input.h"
#include "engine/interface/layout.h"

#include <algorithm>

namespace Dunmere {

// A clip stops where it is when a popup hides the tutorials, and the panel would come back half there.
void Tutorial::OnEnable() {
    // Before CoShow has picked an entrance there is no pose to restore, so an earlier enabling
    // changes nothing.
    if (!m_entrance || !m_animator->play(m_entrance->name())) return;
    m_animator->state(m_entrance->name())->setNormalisedTime(1);
    m_animator->sample();
}

void Tutorial::SetText(std::string key) {
    if (m_label) m_label->setText(std::move(key));
}

void Tutorial::SetTapToContinue(bool enabled) {
    if (m_tapToContinue) m_tapToContinue->setActive(enabled);
}

void Tutorial::SetAlignment(ClientConfiguration::FTUEAlignment alignment) {
    using enum ClientConfiguration::FTUEAlignment;
    const auto root = m_animationRoot;
    if (!root) return;
    // Anchor and pivot share this height, so y counts from the matching edge: 1 is the top, 0 the
    // bottom. The two half alignments stay anchored in the middle and move by a quarter of the
    // reference height.
    const float anchor = alignment == Top ? 1 : alignment == Bottom ? 0 : 0.5f;
    float y = 0;
    if (alignment == TopHalf) y = ScreenUtils::REFERENCE_HEIGHT * 0.25f;
    if (alignment == BottomHalf) y = ScreenUtils::REFERENCE_HEIGHT * -0.25f;
    if (alignment == Top && m_minBoundingBox) {
        Engine::Layout::rebuildNow(*root);
        // Needs the sizes from the rebuild above. With a pivot of 0.5, a root 400 high and a box
        // 700 high, y is 1.5 * 400 - 700 = -100, which lowers the panel; a box of 500 gives 100,
        // which is cut to 0.
        y = std::min(0.f, (m_minBoundingBox->pivot().y + 1) * root->size().y - m_minBoundingBox->size().y);
    }
    const float x = root->anchoredPosition().x;
    root->setAnchors({root->anchorMin().x, anchor}, {root->anchorMax().x, anchor});
    root->setPivot({root->pivot().x, anchor});
    root->setAnchoredPosition({x, y});
    Engine::Layout::rebuildNow(*root);
}

void Tutorial::SetChoices(const GenericList<std::string>& choices) {
    for (int i = 0; i < int(m_options.size()); ++i) {
        const auto label = m_options[std::size_t(i)];
        if (i < choices.Count()) {
            label->setText(choices[i]);
        } else {
            // With two labels and one answer the second label goes; answers beyond the labels are
            // dropped.
            label->object()->setActive(false);
        }
    }
}

void Tutorial::SetOptionsVisible(bool visible) {
    for (const auto& button : m_optionButtons) button->object()->setActive(visible);
}

void Tutorial::SetInfoGraphic(Ref<Engine::Sprite> sprite) {
    if (!m_infoGraphic) return;
    if (sprite) m_infoGraphic->setSprite(sprite);
    m_infoGraphic->object()->setActive(bool(sprite));
}

Task Tutorial::CoShow(bool reappear) {
    Kesmar::ForceRefreshLayout(get<Engine::UiRect>());
    Engine::Log::info("Tutorial.CoShow");
    FTUE::Instance()->HoldBackKey();
    if (!m_appearAudioEvent.empty()) AudioWrappers::Core::AudioWrapper::Post(m_appearAudioEvent);
    SetOptionsVisible(false);

    if (m_animator) {
        m_entrance = reappear ? m_animations.reappear : m_animations.appear;
        const Running freeze = Co::HideLoadingFreeze(m_animator, m_entrance->name());
        co_yield Co::Wait(freeze);
        co_yield Co::Wait(0.3f);
    } else if (m_animationRoot) {
        m_animationRoot->setLocalScale({0.5f, 0.5f, 0.5f});
        const Tween growth =
            Tween::scale(m_animationRoot, {1, 1, 1}, 0.3f).ease(Ease::OutBack).on(GameTimeManager::DefaultClock());
        co_yield Co::Wait(growth);
    }

    if (const auto typewriter = getInChildren<Typewriter>(Engine::See::All)) {
        const auto ftue = FTUE::Instance();
        const bool hasReader = !*Kesmar::KesmarConfig::isUnattended;
        // A release of the pointer or the skipping of the lesson cuts the typing short, and an
        // unattended run does not wait for it at all.
        while (hasReader && typewriter->IsAnimating() && !Engine::Input::pointerWentUp() && !ftue->IsSkipping()) {
            co_yield nullptr;
        }
        typewriter->Skip();
        SetOptionsVisible(true);
        co_yield nullptr; // the tap that ends the typing does not close the step
    }
    co_yield Co::Wait(0.2f);
    Engine::Log::info("Tutorial.CoShow Done");
    FTUE::Instance()->HoldBackKey(); // a change of scene may have given it back meanwhile
}

Task Tutorial::CoHide(HideType hideType) {
    Engine::Log::info("Tutorial.CoHide");
    if (!m_disappearAudioEvent.empty()) AudioWrappers::Core::AudioWrapper::Post(m_disappearAudioEvent);
    // Reappear matches neither branch, so that panel is destroyed without a clip or a wait.
    if (hideType == HideType::ReappearLater) {
        co_yield nullptr;
    } else if (m_animator && hideType != HideType::Reappear) {
        const bool onlyText = hideType == HideType::LeaveCharacter && m_animations.textDisappear;
        m_animator->play((onlyText ? m_animations.textDisappear : m_animations.disappear)->name());
        co_yield Co::Wait(m_animator);
    }
    // The object may have gone during the waits above.
    if (exists()) Engine::destroy(object());
    Engine::Log::info("Tutorial.CoHide Done");
}

} // namespace Dunmere
