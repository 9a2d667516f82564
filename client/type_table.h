/*
 * Declares the tables of classes and the list that joins them. The extern gives these const
 * objects external linkage: a file that defines one has to see its declaration first, or the table
 * stays private to that file and the list cannot link to it.
 */
#pragma once

#include "engine/content/type_table.h"

#include <vector>

// All of them, for the program and for tests of the content.
extern const std::vector<const Engine::Types*> clientTypes;

// The classes that files may name, a table for each folder that has a type_table.cpp.
extern const Engine::Types boardViewTypes;
// A declaration adds nothing to clientTypes by itself; a table is reached through the list only if
// its address is in the initialiser there.
extern const Engine::Types dataTypes;
extern const Engine::Types automationTypes;
extern const Engine::Types cheatsTypes;
extern const Engine::Types levelEditorTypes;
extern const Engine::Types logsTypes;
extern const Engine::Types frameworkTypes, frameworkAudioTypes, frameworkComponentsTypes, frameworkGraphicsTypes,
    frameworkInputTypes, frameworkLocalizationTypes, frameworkPlatformTypes, frameworkTasksTypes, frameworkViewsTypes,
    frameworkWidgetsTypes;
extern const Engine::Types levelTypes;
extern const Engine::Types levelUiTypes, levelUiHudTypes, levelUiInventoryTypes, levelUiPopupsTypes;
extern const Engine::Types accountsTypes;
extern const Engine::Types onlineTypes;
extern const Engine::Types pieceVisualsTypes, pieceVisualsAnimationTypes, pieceVisualsBlockersTypes,
    pieceVisualsBoostersTypes, pieceVisualsEffectsTypes, pieceVisualsLayersTypes, pieceVisualsObjectivesTypes,
    pieceVisualsPathsTypes, pieceVisualsSpritesTypes;
extern const Engine::Types eventTypes;
extern const Engine::Types helpDeskTypes;
extern const Engine::Types inboxTypes;
extern const Engine::Types notificationTypes;
extern const Engine::Types shopTypes;
extern const Engine::Types storyContentTypes;
extern const Engine::Types cutsceneTypes;
// Defined in client/story/journal/type_table.cpp, which includes this header.
extern const Engine::Types storyJournalTypes;
extern const Engine::Types worldTypes, worldMapTypes, worldQuestsTypes, worldTutorialTypes;
