/*
 * Joins the tables of the folders by their addresses, so a new class goes into its folder's table.
 */
#include "client/type_table.h"

const Engine::Types frameworkTypes = {
    &frameworkAudioTypes, &frameworkComponentsTypes,   &frameworkGraphicsTypes,
    &frameworkInputTypes, &frameworkLocalizationTypes, &frameworkPlatformTypes,
    &frameworkTasksTypes, &frameworkViewsTypes,        &frameworkWidgetsTypes,
};
