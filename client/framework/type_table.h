#pragma once

#include "engine/content/type_table.h"

extern const Engine::Types frameworkTypes; // the classes of this room that files may name

// Those of its folders
extern const Engine::Types frameworkAudioTypes;
extern const Engine::Types frameworkComponentsTypes;
extern const Engine::Types frameworkGraphicsTypes;
extern const Engine::Types frameworkInputTypes;
extern const Engine::Types frameworkLocalizationTypes;
extern const Engine::Types frameworkPlatformTypes;
extern const Engine::Types frameworkTasksTypes;
extern const Engine::Types frameworkViewsTypes;
extern const Engine::Types frameworkWidgetsTypes;
