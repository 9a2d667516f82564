/*
 * Holds the one build record of the run, parsed from JSON text on first need and kept in a per-run
 * slot. Get fills the slot through Use when it is still empty, and the other static methods go
 * through Get. Use also copies the cheats switch to KesmarConfig.
 */
#include "client/framework/platform/build_info.h"

#include "base/fields.h"
#include "client/framework/platform/kesmar_config.h"
#include "engine/content/resources.h"
#include "engine/log/log.h"

#include <optional>

static Engine::PerRun<std::optional<BuildInfo>> s_instance;

const BuildInfo* BuildInfo::Get() {
    if (!*s_instance) {
        const auto text = Engine::Resources::text("gameConfig");
        if (!text) {
            Engine::Log::error("Cannot find gameConfig.json resource");
            return nullptr;
        }
        Use(*text);
    }
    return &**s_instance;
}

void BuildInfo::Use(const std::string& text) {
    Engine::Log::info("Deserializing BuildInfo:\n" + text);
    *s_instance = Base::fromJson<BuildInfo>(text);
    Engine::Log::info("Deserialized: " + Base::toJson(**s_instance));
    *Kesmar::KesmarConfig::cheats = (*s_instance)->cheats;
}

// Get comes first so that there is a record to change. The change is made in the stored record
// itself, so the pointers that Get returns show it.
void BuildInfo::UseLocalEnvironment() {
    if (!Get()) return;
    (*s_instance)->serverEnvironment = Environment::Local;
    (*s_instance)->offlineAssets = false;
}

bool BuildInfo::IsProduction() {
    const BuildInfo* running = Get();
    return running && running->serverEnvironment == Environment::Production;
}

bool BuildInfo::HasCheats(const char* what) {
    const BuildInfo* running = Get();
    if (running && running->cheats) return true;
    Engine::Log::warning(std::string(what) + " needs a build with cheats");
    return false;
}

// The number comes from this object, the environment from the running build. Version 1.2 with
// revision 34 on a staging build with cheats gives "1.2.34sc".
std::string BuildInfo::Version() const {
    std::string version = VersionWithoutEnv();
    const BuildInfo* running = Get();
    if (!running) return version;
    if (running->serverEnvironment == Environment::Staging) version += 's';
    if (running->serverEnvironment == Environment::Development) version += 'd';
    if (running->serverEnvironment == Environment::Production && cheats) version += 'p';
    if (running->cheats) version += 'c';
    return version;
}
