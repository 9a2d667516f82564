#pragma once

#include "client/common.h"
#include "core/meta/config/level_packs.h"

#include <memory>
#include <optional>
#include <string>

namespace Base::Pack {
class ZipReader;
}

namespace Highfold {

// Reads levels out of their packs. A pack is an archive with a manifest, "levels.json", and a file for each level.
class LevelPackLoader {
public:
    using LevelConfig = std::shared_ptr<const LevelConfiguration>; // none when there is no such level
    using LevelPack = Core::GameShared::LevelPack;

    static constexpr std::size_t FILE_SIZE_LIMIT = 8 << 20; // a larger file of a pack is refused as unreadable

    LevelConfig GetBundledLevel(int levelId) const; // from the packs that ship
    LevelConfig GetLevel(int levelId) const;        // from the developer's own folder
    LevelConfig LoadLevelConfigurationFromZip(const std::string& levelPackName, int levelId,
                                              Base::Pack::ZipReader& archive) const;

    // None when the pack has no such file.
    static std::optional<std::string> ReadFile(Base::Pack::ZipReader& archive, const std::string& name);
    static std::optional<LevelPack> ReadLevelPackManifest(const std::string& archiveName,
                                                          Base::Pack::ZipReader& archive);
    static std::optional<LevelPack> loadLevelPack(const std::string& zipFileName);
    static std::optional<std::string> GetLevelPathFromManifest(const LevelPack& levelPack, int levelId);
    static std::string Describe(const LevelPack& levelPack); // for the log
};

} // namespace Highfold
