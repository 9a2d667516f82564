/*
 * Collects errors and warnings in two lists, in the order of their arrival, and joins each list
 * into one text, so that a dump writes at most one entry of each kind to the log.
 */
#include "client/data/configuration/validation_report.h"

#include "engine/log/log.h"

namespace Dunmere::Data {

static std::string Join(const std::vector<ValidationReport::Item>& items) {
    std::string text;
    // Comparing addresses finds the first item, so a line break stands only between messages and
    // not before the first.
    for (const auto& item : items) text += (&item == &items.front() ? "" : "\n") + item.message;
    return text;
}

void ValidationReport::LogWarning(std::string message, Ref<Engine::Object> context) {
    m_warnings.push_back({std::move(message), context});
}
void ValidationReport::LogError(std::string message, Ref<Engine::Object> context) {
    m_errors.push_back({std::move(message), context});
}

std::string ValidationReport::ErrorString() const { return Join(m_errors); }
std::string ValidationReport::WarningString() const { return Join(m_warnings); }

void ValidationReport::DumpToConsole() const {
    if (HasErrors()) Engine::Log::error("Validation errors:\n" + ErrorString());
    if (HasWarnings()) Engine::Log::warning("Validation warnings:\n" + WarningString());
}

} // namespace Dunmere::Data
