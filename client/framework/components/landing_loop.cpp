/*
 * Prepares the landing items, then plays their sequences in list order whenever the connector
 * calls back. Each list entry is resolved anew through `ConvertItem`, both at the start and in
 * every run.
 */
#include "client/framework/components/landing_loop.h"

#include "engine/log/log.h"

#include <string>

namespace Log = Engine::Log;

using Callback = LandingLoopConnectionBase::Callback;

void LandingLoop::start() {
    for (const auto& entry : m_landingList) {
        const auto item = ConvertItem(entry);
        if (!item) continue;
        Log::info("[LandingLoop] Init landing " + entry->name());
        item->Init();
    }
    // Registered only after all items have had their `Init`, so that a callback cannot start a
    // sequence on an unprepared item.
    m_connector->Register(Callback::of<&LandingLoop::RunLoop>(this));
}

void LandingLoop::destroyed() {
    if (m_connector) m_connector->Unregister(Callback::of<&LandingLoop::RunLoop>(this));
}

void LandingLoop::RunLoop() { Engine::start(this, RunLoopSequence()); }

Engine::Routine LandingLoop::RunLoopSequence() {
    for (const auto& entry : m_landingList) {
        const auto item = ConvertItem(entry);
        if (!item) continue;
        // Copied before the wait, because the entry may be gone when the sequence is over.
        const std::string name = entry->name();
        Log::info("[LandingLoop] Starting " + name);
        if (item->RequireSequence()) {
            co_yield item->LandingSequence();
            // The item may have been destroyed during its own sequence, so it is tested again
            // before it is asked. A blocking item ends the whole run, but one that needed no
            // sequence never blocks.
            if (item && item->IsBlocking()) co_return;
        }
        Log::info("[LandingLoop] Ending " + name);
    }
}

// An empty entry is skipped silently, while one of the wrong kind is logged and then skipped.
Engine::Ref<ILandingItem> LandingLoop::ConvertItem(const Engine::Ref<Engine::Object>& entry) {
    if (!entry) return nullptr;
    if (const auto item = Engine::as<ILandingItem>(entry)) return item;
    const auto object = Engine::as<Engine::SceneObject>(entry);
    const auto item = object ? object->get<ILandingItem>() : nullptr;
    if (!item) {
        Log::error("[LandingLoop] " + entry->name() + " " + std::string(entry->type().shortName) +
                   " is not ILandingItem");
    }
    return item;
}
