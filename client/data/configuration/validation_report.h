#pragma once

#include "client/common.h"
#include "engine/objects/object.h"

#include <string>
#include <string_view>
#include <vector>

namespace Dunmere::Data {

// What is wrong with the data of the game.
class ValidationReport {
public:
    struct Item {
        std::string message;
        Ref<Engine::Object> context; // what it is about
    };

    explicit ValidationReport(int maxProgress = 1) : m_maxProgress(maxProgress) {}

    void Step(std::string_view) { ++m_progress; } // with the name of what is looked at next
    void LogWarning(std::string message, Ref<Engine::Object> context = {});
    void LogError(std::string message, Ref<Engine::Object> context = {});

    int Progress() const { return m_progress; }
    int MaxProgress() const { return m_maxProgress; }
    int ErrorCount() const { return int(m_errors.size()); }
    int WarningCount() const { return int(m_warnings.size()); }
    bool HasErrors() const { return !m_errors.empty(); }
    bool HasWarnings() const { return !m_warnings.empty(); }
    std::string ErrorString() const; // a line each
    std::string WarningString() const;
    void DumpToConsole() const;

private:
    std::vector<Item> m_warnings, m_errors;
    int m_maxProgress;
    int m_progress = 0;
};

} // namespace Dunmere::Data
