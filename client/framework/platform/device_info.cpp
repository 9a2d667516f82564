/*
 * Takes both storage paths straight from the engine's folders, so nothing is cached here.
 */
#include "client/framework/platform/device_info.h"

#include "engine/content/files.h"

namespace Kesmar::Platform {

std::string DeviceInfo::PersistentDataPath() { return Engine::Folders::persistent(); }
std::string DeviceInfo::TemporaryCachePath() { return Engine::Folders::temporaryCache(); }

} // namespace Kesmar::Platform
