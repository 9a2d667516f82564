/*
 * Groups a whole master configuration with the display texts and asset names that belong to its
 * ids. The texts sit in maps keyed by the same kind of id as the thing they describe, so a reader
 * joins the two sides by key. There are no methods here: the structs carry data, and the
 * descriptions at the end expose their fields to generic code. The maps keep their keys sorted,
 * which gives the same order on each walk whatever the order of insertion.
 */
#pragma once

#include "base/describe.h"
#include "core/board/runtime/generic_list.h"
#include "core/meta/config/master_configuration.h"

#include <cstdint>
#include <map>
#include <string>

namespace Core::ExcelImporter {

// What the designers' spreadsheets give: the configuration, and the texts and pictures that go with its ids. Nothing
// uses it yet.
struct ExcelImportData {
    // Holds texts only. The nested types come first because the maps below store them by value,
    // and several share a name with a configuration type. The GameShared qualifier on the map keys
    // tells the two apart: in collectionTypes the key is the configuration's type and the value is
    // the text struct.
    struct Localization {
        struct Name {
            std::string name;
        };
        struct Described {
            std::string name;
            std::string description;
        };
        struct Consumable {
            std::string name;
            std::string description;
            std::string fixerQuestDescription;
            std::string fixerQuestCompletion;
        };
        struct Quest {
            std::string name;
            std::string hotspot;
            std::string description;
            std::string completion;
        };
        struct CollectionItem {
            std::string name;
            std::string description;
            std::string relationToVictim;
            std::string reactions;
        };
        // Age and weight are text like the rest, so they can hold units or words and are not meant
        // for arithmetic.
        struct Character {
            std::string name;
            std::string age;
            std::string weight;
            std::string eyeColor;
            std::string baseCharacterId;
        };
        struct CollectionType {
            std::string finalItemName;
            std::string finalItemHeader;
        };
        struct CollectionItemType {
            std::string itemTypeName;
            std::string itemTypeHeader;
        };

        // Consumables, locations, characters, products and fixers are keyed by text. Quests,
        // collection items, chapters and secret reports are keyed by number.
        std::map<std::string, Consumable> consumables;
        std::map<std::string, Name> locations;
        std::map<int32_t, Quest> quests;
        std::map<int32_t, CollectionItem> collectionItems;
        std::map<std::string, Character> characters;
        std::map<std::string, Name> hardIaps;
        std::map<std::string, Name> softIaps;
        std::map<int32_t, Name> chapters;
        std::map<int32_t, Name> secretReports;
        // Enum keys sort by their numeric value, not by their name.
        std::map<GameShared::PhaseType, Name> chapterPhases;
        std::map<GameShared::PhaseResultType, Name> chapterPhaseResults;
        std::map<GameShared::CollectionType, CollectionType> collectionTypes;
        std::map<GameShared::CollectionItemType, CollectionItemType> collectionItemTypes;
        std::map<GameShared::CollectionItemTag, Name> collectionTags;
        std::map<std::string, Described> fixers;
    };

    GameShared::MasterConfiguration masterConfig;
    Localization localization;
    // These four maps go from text to text, so an id that is a number elsewhere has to be written
    // out as text before it is looked up here.
    std::map<std::string, std::string> idToBundleMapping;
    std::map<std::string, std::string> collectionItemSprites;
    std::map<std::string, std::string> collectionItemIconBlueprintTypes;
    std::map<std::string, std::string> evidenceVisuals;
    // A list of its own, separate from the consumables inside masterConfig.economyConfig. Nothing
    // here keeps the two in step.
    GameShared::GenericList<GameShared::ConsumableConfig> consumables;
    GameShared::GenericList<int32_t> abTestChapters;
};
// Each level of nesting is described separately, from the small text structs up to the whole. A
// new field has to be added to its struct and to the matching list.
BOOST_DESCRIBE_STRUCT(ExcelImportData::Localization::Name, (), (name))
BOOST_DESCRIBE_STRUCT(ExcelImportData::Localization::Described, (), (name, description))
BOOST_DESCRIBE_STRUCT(ExcelImportData::Localization::Consumable, (),
                      (name, description, fixerQuestDescription, fixerQuestCompletion))
BOOST_DESCRIBE_STRUCT(ExcelImportData::Localization::Quest, (), (name, hotspot, description, completion))
BOOST_DESCRIBE_STRUCT(ExcelImportData::Localization::CollectionItem, (),
                      (name, description, relationToVictim, reactions))
BOOST_DESCRIBE_STRUCT(ExcelImportData::Localization::Character, (), (name, age, weight, eyeColor, baseCharacterId))
BOOST_DESCRIBE_STRUCT(ExcelImportData::Localization::CollectionType, (), (finalItemName, finalItemHeader))
BOOST_DESCRIBE_STRUCT(ExcelImportData::Localization::CollectionItemType, (), (itemTypeName, itemTypeHeader))
BOOST_DESCRIBE_STRUCT(ExcelImportData::Localization, (),
                      (consumables, locations, quests, collectionItems, characters, hardIaps, softIaps, chapters,
                       secretReports, chapterPhases, chapterPhaseResults, collectionTypes, collectionItemTypes,
                       collectionTags, fixers))
BOOST_DESCRIBE_STRUCT(ExcelImportData, (),
                      (masterConfig, localization, idToBundleMapping, collectionItemSprites,
                       collectionItemIconBlueprintTypes, evidenceVisuals, consumables, abTestChapters))

} // namespace Core::ExcelImporter
