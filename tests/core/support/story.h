#pragma once

#include "core/meta/config/master_configuration.h"

#include <string>
#include <vector>

namespace Core::GameShared {

struct IMetaGameSyncedSaveData;

// A configuration of chapters 1, 2 and so on, and of their secret reports, each written as its quests in the order of
// play:
//
//     L        a level          G3       a grind of three          C        a click
//     (L L)    a group          {L LL}   a group of two choices, one followed by a level, the other by two
//     D3       a dig of three   K        a key quest
//
// Quests are numbered as they are written, a group before what is in it and a choice before what follows it. An empty
// text stands for a chapter without a secret report.
MasterConfiguration Story(const std::vector<std::string>& chapters, const std::vector<std::string>& secretReports = {});

// The lists of the story, "1001 1002 | 1003:2 1004*": completed, then active ones with their count and whether they
// wait to be claimed.
std::string Quests(const IMetaGameSyncedSaveData& saveData);
std::string SecretsQuests(const IMetaGameSyncedSaveData& saveData);

} // namespace Core::GameShared
