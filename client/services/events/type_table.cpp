/*
 * Lists the live events' components for the engine, so that it knows their types.
 */
#include "client/type_table.h"

#include "client/services/events/event_badge.h"
#include "client/services/events/event_controller.h"
#include "client/services/events/event_progress_bar.h"
#include "client/services/events/event_skin.h"
#include "client/services/events/event_toast.h"
#include "client/services/events/event_view.h"
#include "client/services/events/single_player_event_popup.h"

// The entries are in alphabetical order. EventView has none of its own: scenes use GameEventView
// or MetaEventView, which build on it. A new component of the live events belongs here too.
const Engine::Types eventTypes = {
    Engine::type<Highfold::Events::EventBadge>(),
    Engine::type<Highfold::Events::EventController>(),
    Engine::type<Highfold::Events::EventProgressBar>(),
    Engine::type<Highfold::Events::EventSkin>(),
    Engine::type<Highfold::Events::EventToast>(),
    Engine::type<Highfold::Events::GameEventView>(),
    Engine::type<Highfold::Events::MetaEventBadge>(),
    Engine::type<Highfold::Events::MetaEventView>(),
    Engine::type<Highfold::Events::SinglePlayerEventPopup>(),
};
