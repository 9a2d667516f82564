/*
 * Joins the tables of the client's folders in one list.
 */
#include "client/type_table.h"

// Only addresses are stored, so it does not matter which table is constructed first. Read the
// tables through it only after static initialisation.
const std::vector<const Engine::Types*> clientTypes = {
    &accountsTypes,     &automationTypes,   &boardViewTypes,    &cheatsTypes,      &cutsceneTypes,      &dataTypes,
    &eventTypes,        &frameworkTypes,    &helpDeskTypes,     &inboxTypes,       &levelEditorTypes,   &levelTypes,
    &levelUiTypes,      &logsTypes,         &notificationTypes, &onlineTypes,      &pieceVisualsTypes,  &shopTypes,
    &storyContentTypes, &storyJournalTypes, &worldMapTypes,     &worldQuestsTypes, &worldTutorialTypes, &worldTypes,
};
