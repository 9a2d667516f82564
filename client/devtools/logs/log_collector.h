#pragma once

#include "base/date.h"
#include "client/online/backend/game_logs.h"
#include "engine/log/log.h"

#include <exception>
#include <functional>
#include <list>
#include <mutex>
#include <string>
#include <vector>

// Keeps a log file for each run, and the important entries of this one in memory: all that are no mere information, and
// the newest of the others. Any thread may call it. What cannot be read or written is thrown.
class LogCollector {
public:
    using Type = Engine::Log::Type;
    using Items = std::vector<Velcor::GameLogs::Item>;

    struct LogEntry {
        Base::Date timestamp; // local
        Type type;
        std::string message, stackTrace;
    };

    static constexpr int MaxFilesCount = 4;        // of earlier runs
    static constexpr int FlushToFileThreshold = 8; // entries that may wait for a write
    static constexpr int MaxDebugLogsCount = 16;

    LogCollector();
    ~LogCollector();

    static LogCollector& Instance();
    static void RuntimeInitialize(); // before the first scene; it collects only for developers

    void Activate();
    void OnLogMessage(std::string_view message, std::string_view stackTrace, Type type);
    void OnUnhandledException(const std::exception& exception);
    static bool IsCritical(Type type);
    bool HasUnreportedException() const;

    void FlushToFile();
    const std::string& GetCurrentSessionFileName() const { return m_fileName; }
    void DeleteOldLogFiles(int maxFilesCount);

    std::vector<LogEntry> ImportantLogs() const;       // the newest first
    std::string GetErrorLog(int maxSymbols) const;     // the oldest first; 0: whole
    std::vector<std::string> ReadAllSavedLogs() const; // the newest first

    Items ExportAll();
    Items ExportImportant() const;
    // Without a service it fails at once.
    void PostToVelcor(Velcor::GameLogs* gameLogs, bool postAll, std::function<void(std::int64_t id)> onSuccess,
                      std::function<void(const std::string& message)> onError);

private:
    void Heard(const Engine::Log::Line& line) { OnLogMessage(line.text, line.trace, line.type); }
    void RemoveExtraLogs();
    static void FormatLogEntry(std::string& text, const LogEntry& entry);
    std::vector<std::string> RunFiles() const; // their names, the newest first
    std::string ReadRunFile(const std::string& name) const;

    const std::string m_folder, m_fileName;
    const Base::TimeSpan m_utcOffset;
    const Engine::Log::Listener m_listener;
    mutable std::recursive_mutex m_mutex;
    std::vector<LogEntry> m_logsToSave;
    std::list<LogEntry> m_importantLogs; // written, the oldest first
    int m_debugLogsCount = 0;            // in both lists
    bool m_hasUnreportedException = false;
    bool m_isActive = false;
};
