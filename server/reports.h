/*
 * Keeps recent analytics events and game logs in the database, which must outlive the object, and
 * gives them back for reading.
 */
#pragma once

#include "core/wire/reports.h"
#include "server/database.h"
#include "server/exchange.h"

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace Server {

// The newest analytics events and game logs.
class Reports {
public:
    // Both limits hold for all players together, so a busy player can push out the entries of
    // others.
    static constexpr std::int64_t KeptEvents = 10'000, KeptLogs = 20;

    explicit Reports(Database& database) : m_database(database) {}

    void AddEvents(const std::string& player, const std::vector<Wire::AnalyticsEvent>& events);
    std::vector<Wire::AnalyticsEvent> Events(); // oldest first

    Wire::StoredLog AddLog(const std::string& player, const Wire::PostLog& log);
    std::optional<std::string> LogText(std::int64_t id);

private:
    Database& m_database;
};

} // namespace Server
