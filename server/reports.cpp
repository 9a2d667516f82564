/*
 * Stores analytics events as JSON and game logs as one text apiece, and after an insertion deletes
 * what is older than the limits allow.
 */
#include "server/reports.h"

#include "base/fields.h"
#include "base/pack/crypto.h"

namespace Server {

void Reports::AddEvents(const std::string& player, const std::vector<Wire::AnalyticsEvent>& events) {
    for (const Wire::AnalyticsEvent& event : events) {
        m_database.Run("INSERT OR IGNORE INTO analytics (player, id, event) VALUES (?, ?, ?)",
                       {player, event.id, Base::toJson(event)});
    }
    // If the highest number is 12,345, rows up to 2,345 go and at most 10,000 remain. In an empty
    // table the maximum is null, and nothing is deleted.
    m_database.Run("DELETE FROM analytics WHERE number <= (SELECT max(number) FROM analytics) - ?", {KeptEvents});
}

std::vector<Wire::AnalyticsEvent> Reports::Events() {
    std::vector<Wire::AnalyticsEvent> events;
    m_database.Each("SELECT event FROM analytics ORDER BY number", {}, [&](const Database::Row& row) {
        events.push_back(Base::fromJson<Wire::AnalyticsEvent>(row.Text(0)));
    });
    return events;
}

Wire::StoredLog Reports::AddLog(const std::string& player, const Wire::PostLog& log) {
    std::string text = log.description + "\n";
    try {
        for (const Wire::LogItem& item : log.logItems) {
            text += "\n== " + item.fileName + " ==\n" + Base::Pack::fromBase64(item.content);
        }
    } catch (const Base::Pack::Error& error) {
        // Bad base64 is the client's error, hence 400; nothing has been inserted by then.
        throw Refused(400, error.what());
    }
    m_database.Run("INSERT INTO game_logs (player, text) VALUES (?, ?)", {player, text});
    // Must be read before another insertion changes it. With id 25, logs up to 5 are deleted, so
    // the new one is among those kept.
    const std::int64_t id = m_database.LastInsertedId();
    m_database.Run("DELETE FROM game_logs WHERE id <= ?", {id - KeptLogs});
    return {id};
}

std::optional<std::string> Reports::LogText(std::int64_t id) {
    return m_database.Text("SELECT text FROM game_logs WHERE id = ?", {id});
}

} // namespace Server
