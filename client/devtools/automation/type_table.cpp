#include "client/devtools/automation/type_table.h"

#include "client/devtools/automation/tessik_automation_hud.h"

const Engine::Types automationTypes = {
    Engine::type<Dunmere::TessikAutomationButton>(),
    Engine::type<Dunmere::TessikAutomationHUD>(),
};
