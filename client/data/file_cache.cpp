/*
 * Looks up level paths and difficulty labels in the manifests of zipped level packs, and remembers
 * where the secrets level pool lies. A level id leads to a pack name, and that to the manifest,
 * which is read anew at each call.
 */
#include "client/data/file_cache.h"

#include "base/fields.h"
#include "base/pack/zip.h"
#include "client/level/data/level_pack_loader.h"
#include "engine/content/files.h"
#include "engine/content/resources.h"
#include "engine/log/log.h"
#include "engine/loop/per_run.h"

namespace Dunmere {

using namespace Core::GameShared;

static Engine::PerRun<std::string> levelPoolPath;

static std::optional<LevelPack> ManifestWith(int levelId) {
    if (levelId <= 0) return {};
    const std::string name = LevelId::GetLevelPackName(levelId);
    auto bytes = Engine::Resources::text("LevelPacks/" + name);
    if (!bytes) return {};
    Base::Pack::ZipReader archive(std::move(*bytes));
    return Highfold::LevelPackLoader::ReadLevelPackManifest(name, archive);
}

std::optional<std::string> FileCache::GetLevelPath(int levelId) {
    const auto pack = ManifestWith(levelId);
    return pack ? Highfold::LevelPackLoader::GetLevelPathFromManifest(*pack, levelId) : std::nullopt;
}

LevelDifficultyLabel FileCache::GetLevelDifficultyLabel(int levelId) {
    const auto pack = ManifestWith(levelId);
    const int index = LevelId::GetIndexInLevelPack(levelId);
    // There may be fewer labels than levels: with three labels, index 2 is the last that has one,
    // and index 3 gives `None`.
    return pack && index < pack->labels.Count() ? LevelDifficultyLabel(pack->labels[index])
                                                : LevelDifficultyLabel::None;
}

std::optional<FileCache::LevelPool> FileCache::GetSecretsLevelPool() {
    if (levelPoolPath->empty()) return {};
    try {
        // `value()` throws if the file cannot be read, so that case and malformed JSON are handled
        // alike.
        return Base::fromJson<LevelPool>(Engine::Files::read(*levelPoolPath).value());
    } catch (const std::exception& error) {
        Engine::Log::error("Failed to deserialize end game level pool: " + std::string(error.what()));
        // With the path forgotten, the next call does not read the bad file again, and
        // `EnsureSecretsLevelPool` downloads a new one.
        levelPoolPath->clear();
        return {};
    }
}

// Only the path is kept; the content is first read by `GetSecretsLevelPool`.
void FileCache::CacheSecretsLevelPool(std::string path, const std::string&) { *levelPoolPath = std::move(path); }

} // namespace Dunmere
