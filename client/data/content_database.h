#pragma once

#include "client/common.h"
#include "engine/objects/ref.h"

#include <string>

namespace Dunmere {

class ConsumableData;

namespace Data {
class CharacterData;
class LocationData;
} // namespace Data

// Finds the assets of the world by their ids.
// TODO(first version): there are no places and people yet.
class ContentDatabase {
public:
    static Ref<ConsumableData> FindConsumable(const std::string& type); // none for an unknown one
    static Ref<Data::LocationData> FindLocation(const std::string& /*id*/) { return nullptr; }
    static Ref<Data::CharacterData> FindCharacter(const std::string& /*id*/) { return nullptr; }
};

} // namespace Dunmere
