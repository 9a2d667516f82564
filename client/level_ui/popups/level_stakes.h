#pragma once

#include "client/common.h"
#include "client/framework/localization/localized_text.h"
#include "client/framework/views/ui_view.h"
#include "client/level_ui/hud/objective_item_blueprints.h"
#include "client/services/events/event_progress_bar.h"

// What a player loses who gives a level up: what the objectives have come to, a life, and the tokens of a live event.
// The popups of a level that is left and of one that is lost tell it alike.
namespace Dunmere::LevelStakes {

using Highfold::Events::IEventController;
using Highfold::Events::SinglePlayerEventPtr;

bool HasMadeAMove();                                // in the level that runs: its fee is taken with the first
bool WillLoseLife(const Kesmar::UI::UIView& popup); // its content "willLoseLife" may say otherwise
bool AreTokensAtStake(const IEventController& events);

void ShowObjectives(const GenericList<ObjectiveStatus>& status, const ObjectiveItemBlueprints& blueprints,
                    Ref<Engine::UiRect> parent);

// Both show the first event of the level, if it has one.
SinglePlayerEventPtr ShowTokens(const IEventController& events, Engine::Image& token, Engine::SdfText& count,
                                Kesmar::UI::LocalizedSdfText& text);
void ShowReward(const IEventController& events, Ref<Highfold::Events::EventProgressBar> bar,
                Kesmar::UI::LocalizedSdfText& text);

} // namespace Dunmere::LevelStakes
