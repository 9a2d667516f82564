/*
 * Turns a level id into a level configuration by way of its pack. The id gives the pack's name and
 * an index; the manifest inside the archive gives the path at that index, and that entry is then
 * parsed. GetBundledLevel and GetLevel differ in where the bytes come from and both end in
 * LoadLevelConfigurationFromZip. JSON errors are caught and logged on the way, so callers get null
 * or none; ReadFile itself throws.
 */
#include "client/data/configuration/level_pack_loader.h"

#include "base/fields.h"
#include "base/pack/zip.h"
#include "client/data/configuration/game_data.h"
#include "core/board/config/level_configuration.h"
#include "engine/content/files.h"
#include "engine/content/resources.h"

namespace Highfold {

using namespace Core::GameShared;
using Base::Pack::ZipReader;

LevelPackLoader::LevelConfig LevelPackLoader::GetBundledLevel(int levelId) const {
    const std::string pack = LevelId::GetLevelPackName(levelId);
    auto bytes = Engine::Resources::text("LevelPacks/" + pack);
    // A pack that is not bundled gives null without a log entry, unlike a missing file in
    // GetLevel.
    if (!bytes) return nullptr;
    ZipReader archive(std::move(*bytes));
    return LoadLevelConfigurationFromZip(pack, levelId, archive);
}

LevelPackLoader::LevelConfig LevelPackLoader::GetLevel(int levelId) const {
    if (levelId <= 0) return nullptr;
    const std::string pack = LevelId::GetLevelPackName(levelId);
    const std::string path = Dunmere::Data::GameData::GetDunmerePath("Assets/GameData/Resources/" + pack + ".bytes");
    auto bytes = Engine::Files::read(path);
    if (!bytes) {
        Engine::Log::error("Pack file doesn't exist: " + path);
        return nullptr;
    }
    // An empty file holds no archive, so it is turned away before ZipReader gets it.
    if (bytes->empty()) return nullptr;
    ZipReader archive(std::move(*bytes));
    return LoadLevelConfigurationFromZip(pack, levelId, archive);
}

std::optional<std::string> LevelPackLoader::ReadFile(ZipReader& archive, const std::string& name) {
    // The size is checked before the read, so the contents of an oversized entry are not fetched.
    // Throwing JsonError sends it through the same catch blocks as malformed JSON. A file of
    // exactly 8 MiB still passes.
    if (archive.size(name) > FILE_SIZE_LIMIT) throw Base::JsonError("The file is too large");
    return archive.read(name);
}

// A missing entry gives none while malformed text throws, so callers can tell the two apart.
template<class T> static std::optional<T> ReadFromPack(ZipReader& archive, const std::string& name) {
    const auto text = LevelPackLoader::ReadFile(archive, name);
    return text ? std::optional<T>(Base::fromJson<T>(*text)) : std::nullopt;
}

LevelPackLoader::LevelConfig LevelPackLoader::LoadLevelConfigurationFromZip(const std::string& levelPackName,
                                                                            int levelId, ZipReader& archive) const {
    const auto manifest = ReadLevelPackManifest(levelPackName, archive);
    const auto path = manifest ? GetLevelPathFromManifest(*manifest, levelId) : std::nullopt;
    if (!path) return nullptr;
    // The manifest was handled by its own try block, so a failure here concerns this one level,
    // and the message names its id.
    try {
        auto level = ReadFromPack<LevelConfiguration>(archive, *path);
        return level ? std::make_shared<const LevelConfiguration>(std::move(*level)) : nullptr;
    } catch (const Base::JsonError&) {
        Engine::Log::error("Could not load level file from cache: " + std::to_string(levelId));
        return nullptr;
    }
}

std::optional<LevelPack> LevelPackLoader::ReadLevelPackManifest(const std::string& archiveName, ZipReader& archive) {
    try {
        return ReadFromPack<LevelPack>(archive, "levels.json");
    } catch (const Base::JsonError&) {
        Engine::Log::error("Could not load level pack manifest: " + archiveName);
        return std::nullopt;
    }
}

std::optional<LevelPack> LevelPackLoader::loadLevelPack(const std::string& zipFileName) {
    auto bytes = Engine::Files::read(zipFileName);
    if (!bytes) return std::nullopt;
    ZipReader archive(std::move(*bytes));
    return ReadLevelPackManifest(zipFileName, archive);
}

std::optional<std::string> LevelPackLoader::GetLevelPathFromManifest(const LevelPack& levelPack, int levelId) {
    const int index = LevelId::GetIndexInLevelPack(levelId);
    // A manifest of 20 levels accepts indexes 0 to 19; anything else is logged and gives none.
    if (index >= 0 && index < levelPack.levels.Count()) return levelPack.levels[index];
    Engine::Log::error("Level " + std::to_string(levelId) + " is outside levels array in " + Describe(levelPack));
    return std::nullopt;
}

std::string LevelPackLoader::Describe(const LevelPack& levelPack) {
    const auto family = LevelPackOrderId::Names().find(levelPack.levelPackOrderId);
    // An unknown family leaves the name empty, so pack 3 then reads " pack 3".
    return (family != LevelPackOrderId::Names().end() ? family->second : "") + " pack " +
           std::to_string(levelPack.packNumber);
}

} // namespace Highfold
