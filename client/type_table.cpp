#include "client/type_table.h"

#include "client/board_view/type_table.h"
#include "client/data/type_table.h"
#include "client/devtools/automation/type_table.h"
#include "client/devtools/cheats/type_table.h"
#include "client/devtools/level_editor/type_table.h"
#include "client/devtools/logs/type_table.h"
#include "client/framework/type_table.h"
#include "client/level/type_table.h"
#include "client/level_ui/type_table.h"
#include "client/online/accounts/type_table.h"
#include "client/online/type_table.h"
#include "client/piece_visuals/type_table.h"
#include "client/services/events/type_table.h"
#include "client/services/helpdesk/type_table.h"
#include "client/services/inbox/type_table.h"
#include "client/services/notifications/type_table.h"
#include "client/services/shop/type_table.h"
#include "client/story/content/type_table.h"
#include "client/story/cutscene/type_table.h"
#include "client/story/journal/type_table.h"
#include "client/world/type_table.h"

const std::vector<const Engine::Types*> clientTypes = {
    &accountsTypes,     &automationTypes,   &boardViewTypes,    &cheatsTypes,      &cutsceneTypes,      &dataTypes,
    &eventTypes,        &frameworkTypes,    &helpDeskTypes,     &inboxTypes,       &levelEditorTypes,   &levelTypes,
    &levelUiTypes,      &logsTypes,         &notificationTypes, &onlineTypes,      &pieceVisualsTypes,  &shopTypes,
    &storyContentTypes, &storyJournalTypes, &worldMapTypes,     &worldQuestsTypes, &worldTutorialTypes, &worldTypes,
};
