/*
 * Fetches the event and inbox controllers by their asset paths and calls InitController on each,
 * in that order.
 */
#include "client/online/startup/start_without_splash.h"

#include "client/framework/components/mvc_concept.h"
#include "engine/content/assets.h"

namespace Dunmere {

void StartWithoutSplash() {
    for (const char* name : {"/templates/events/EventController", "/templates/inbox/Inbox"}) {
        Engine::Assets::get<Kesmar::MVCConcept::Controller<>>(name)->InitController();
    }
}

} // namespace Dunmere
