/*
 * Lists the two automation components by type, so that content files can name them.
 */
#include "client/type_table.h"

#include "client/devtools/automation/tessik_automation_hud.h"
#include "engine/interface/dropdown.h"
#include "engine/interface/image.h"
#include "engine/interface/toggle.h"

const Engine::Types automationTypes = {
    Engine::type<Dunmere::TessikAutomationButton>(),
    Engine::type<Dunmere::TessikAutomationHUD>(),
};
