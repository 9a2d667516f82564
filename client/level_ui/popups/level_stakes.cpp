/*
 * Works out what leaving or losing a level would cost and puts it into the parts of the popup that
 * asks. The checks read the running game and the player's energy, while the display functions fill
 * in objectives, tokens or a progress bar. Nothing is kept between calls. The event displays use
 * the first entry of ActiveEventsLevelStart, so the order of that list decides which event is
 * shown.
 */
#include "client/level_ui/popups/level_stakes.h"

#include "client/data/player.h"
#include "client/framework/support/transform_extensions.h"
#include "client/level/game_scene.h"
#include "client/level/game_state_manager.h"
#include "core/rules/gamelogic.h"

#include <algorithm>

namespace Dunmere::LevelStakes {

bool HasMadeAMove() {
    const auto scene = GameScene::Instance();
    // Without a scene or its game logic no move counts as made.
    const auto gamelogic = scene ? scene->GameStateManager()->Gamelogic() : nullptr;
    return gamelogic && gamelogic->GamePlayMovesMade > 0;
}

bool WillLoseLife(const Kesmar::UI::UIView& popup) {
    // HasMadeAMove is the default for a popup that has no value under this key. Infinite energy
    // overrules either, so then no life is lost.
    return popup.GetContentValue("willLoseLife", HasMadeAMove()) && !Player::IsEnergyInfinite();
}

void ShowObjectives(const GenericList<ObjectiveStatus>& status, const ObjectiveItemBlueprints& blueprints,
                    Ref<Engine::UiRect> parent) {
    for (const ObjectiveStatus& objective : status) {
        const auto item = blueprints.Create(objective.type, HudObjectiveItem::ModeType::Status);
        Kesmar::SetUIParent(item->get<Engine::UiRect>(), parent, false);
        item->InitStatus(objective);
    }
}

bool AreTokensAtStake(const IEventController& events) {
    return std::ranges::any_of(events.ActiveEventsLevelStart(),
                               [&](const auto& event) { return events.ShowLossAversion(*event); });
}

SinglePlayerEventPtr ShowTokens(const IEventController& events, Engine::Image& token, Engine::SdfText& count,
                                Kesmar::UI::LocalizedSdfText& text) {
    const auto all = events.ActiveEventsLevelStart();
    // Without an active event the parts keep what they showed, and the caller gets null.
    if (all.empty()) return nullptr;
    const auto skin = events.GetSkinForEvent(*all.front());
    // A score of 12 reads "x12".
    count.setText("x" + std::to_string(events.GetLevelCompleteScore(*all.front())));
    token.setSprite(skin->Token());
    text.setText(skin->TextKey("lossText"));
    return all.front();
}

void ShowReward(const IEventController& events, Ref<Highfold::Events::EventProgressBar> bar,
                Kesmar::UI::LocalizedSdfText& text) {
    const auto all = events.ActiveEventsLevelStart();
    // This must come before front, which is undefined on an empty list.
    if (all.empty()) return;
    const auto info = events.GetProgressBarInfo(*all.front());
    bar->InitProgressBar(info);
    text.setText(info.skin->TextKey("lossText"));
    Engine::start(bar, bar->AnimateProgressBarSequence(info.score, info.tier, info.tier));
}

} // namespace Dunmere::LevelStakes
