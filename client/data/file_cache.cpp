#include "client/data/file_cache.h"

#include "base/fields.h"
#include "engine/content/files.h"
#include "engine/log/log.h"
#include "engine/loop/per_run.h"

namespace Dunmere {

static Engine::PerRun<std::string> levelPoolPath;

std::optional<FileCache::LevelPool> FileCache::GetSecretsLevelPool() {
    if (levelPoolPath->empty()) return {};
    try {
        return Base::fromJson<LevelPool>(Engine::Files::read(*levelPoolPath).value());
    } catch (const std::exception& error) {
        Engine::Log::error("Failed to deserialize end game level pool: " + std::string(error.what()));
        levelPoolPath->clear();
        return {};
    }
}

void FileCache::CacheSecretsLevelPool(std::string path, const std::string&) { *levelPoolPath = std::move(path); }

} // namespace Dunmere
