/*
 * Passes the meta game's messages to the engine's log at the matching level, and joins a
 * collection into a single entry.
 */
#pragma once

#include "client/common.h"
#include "core/meta/meta_game_logger.h"
#include "engine/log/log.h"

namespace Dunmere {

// Lets the meta game write to the engine's log.
class EngineMetaGameLogger final : public Core::GameShared::MetaGameLogger {
public:
    using MetaGameLogger::LogCollection;

    void Log(const std::string& text) override { Engine::Log::info(text); }
    void LogWarning(const std::string& text) override { Engine::Log::warning(text); }
    void LogError(const std::string& text) override { Engine::Log::error(text); }
    void LogCollection(const std::string& title, const GenericList<std::string>& items) override {
        // The title "A" with the items "x" and "y" becomes three lines, each with its own line
        // end, the last included.
        std::string text = title + '\n';
        for (const std::string& item : items) text += item + '\n';
        Log(text);
    }
};

} // namespace Dunmere
