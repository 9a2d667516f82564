/*
 * Fills the card of an action with its name, price and icon, and ties the button to a callback.
 * The parts of the card are found by their tags. After a purchase, `ShineStarDecountSequence` can
 * play the shine while the price drops to 0.
 */
#include "client/story/cutscene/cutscene_action_hotspot_view.h"

#include "client/framework/audio/music_handler.h"
#include "client/framework/localization/localized_text.h"
#include "client/framework/views/content_tag.h"
#include "client/story/content/story_manager.h"
#include "engine/interface/image.h"
#include "engine/motion/clip_player.h"
#include "engine/objects/transform.h"

namespace Highfold {

void CutsceneActionHotspotView::Init(Ref<CutsceneActionData> actionData, std::function<void()> callback) {
    m_actionData = actionData;
    const std::int64_t price = actionData->Cost().amount;
    SetTagContent("actionName", actionData->ActionNameLocKey());
    SetPrice(price);
    // Exactly one of the two buttons shows: the star button for a price of 3, the other for a
    // price of 0.
    SetTagContent("starButton", price > 0);
    SetTagContent("letsGoButton", price <= 0);
    if (actionData->ActionType() != CutsceneActionType::Undefined) ShowIcon(actionData->ActionType());

    // `Init` may be called again on the same card. Without this, one press would also run the
    // callback of the earlier action.
    m_button->click.removeAll();
    m_button->click.add([type = actionData->ActionType(), callback = std::move(callback)] {
        MusicHandler::CutSceneAction(type);
        if (callback) callback();
    });
}

void CutsceneActionHotspotView::ShowIcon(CutsceneActionType type) {
    // Asks for the look of an action that can be paid for, whatever the player owns, so the card
    // does not turn grey as a hotspot does.
    const auto look = StoryManager::Data()->IconMapping()->GetHotspotContent(type, true);
    const auto tag = FindTag("icon");
    if (!look.icon || !tag) return;
    tag->SetContent(look.icon);
    tag->get<Engine::Image>()->setColour(look.colour);
}

Ref<Engine::Transform> CutsceneActionHotspotView::TweenTarget() const { return FindTag("tweenTarget")->transform(); }

void CutsceneActionHotspotView::SetPrice(std::int64_t price) {
    if (const auto tag = FindTag("price")) tag->get<Kesmar::UI::LocalizedSdfText>()->SetArgument("amount", price);
}

Engine::Routine CutsceneActionHotspotView::ShineStarDecountSequence() {
    const auto animation = m_button->get<Engine::ClipPlayer>();
    // The price changes in the middle of the shine: for an animation of 1 second, after 0.5. The
    // second wait lets the routine end together with the animation.
    const float half = animation->state("StarButtonShine")->length() / 2;
    animation->play("StarButtonShine");
    co_yield Engine::Seconds(half);
    SetPrice(0);
    co_yield Engine::Seconds(half);
}

} // namespace Highfold
