/*
 * Collects log lines and unhandled exceptions, writes them to this run's file and keeps a
 * selection in memory for reports. Activate hooks the collector up; from then on each line enters
 * through OnLogMessage and waits in m_logsToSave until FlushToFile appends it to the file and
 * moves it to m_importantLogs. Reports draw on these two lists or on the files of several runs.
 * One recursive mutex guards the lists, because methods that hold it call others that take it
 * again.
 */
#include "client/devtools/logs/log_collector.h"

#include "base/clock.h"
#include "client/devtools/logs/log_text.h"
#include "client/framework/platform/build_info.h"
#include "engine/content/files.h"
#include "engine/device/device.h"
#include "engine/device/program.h"
#include "engine/loop/per_run.h"
#include "engine/loop/time.h"

#include <algorithm>
#include <cstdio>
#include <stdexcept>

namespace Log = Engine::Log;

static constexpr const char* NoDescription = "No description";

// The pattern takes year, month, day, hour, minute, second and, if it wants to, millisecond.
static std::string FormatTime(const char* pattern, Base::Date time) {
    // A pattern that stops at the seconds leaves the last argument unread, which printf allows.
    // The milliseconds are the remainder of those since midnight: 1,234,567 gives 567.
    char text[64];
    std::snprintf(text, sizeof text, pattern, time.year(), time.month(), time.day(), time.hour(), time.minute(),
                  time.second(), int(time.timeOfDay().whole(Base::Millisecond) % 1000));
    return text;
}

// When the run of a file began; for a file with another name, its last change.
static Base::Date RunFileTime(const std::string& folder, const std::string& name) {
    // The process id is matched but not stored, so six conversions make a full match:
    // 4711_2024-05-06-07-08-09.log gives 6 May 2024, 07:08:09.
    int year, month, day, hour, minute, second;
    if (std::sscanf(name.c_str(), "%*[0-9]_%4d-%2d-%2d-%2d-%2d-%2d.log", &year, &month, &day, &hour, &minute,
                    &second) == 6) {
        try {
            return Base::Date::of(year, month, day, hour, minute, second);
        } catch (const std::out_of_range&) { // it only looks like one of ours
        }
    }
    return Engine::Files::lastChange(folder + "/" + name);
}

// The process id keeps apart two processes started in the same second. The listener captures this,
// so the collector must stay where it was built; nothing is registered before Activate.
LogCollector::LogCollector()
    : m_folder(Engine::Folders::persistent()),
      m_fileName(std::to_string(Engine::Program::processId()) +
                 FormatTime("_%04d-%02d-%02d-%02d-%02d-%02d.log", Base::now())),
      m_utcOffset(Engine::Time::utcOffset()), m_listener([this](const Log::Line& line) { Heard(line); }) {}

// An inactive collector has registered nothing. An active one must withdraw both callbacks, since
// they point to it.
LogCollector::~LogCollector() {
    if (!m_isActive) return;
    Log::removeListener(m_listener);
    Engine::Program::onUnhandledException({});
}

LogCollector& LogCollector::Instance() {
    static Engine::PerRun<LogCollector> instance;
    return *instance;
}

// Without build information only a development device turns collecting on.
void LogCollector::RuntimeInitialize() {
    const BuildInfo* build = BuildInfo::Get();
    if (!Engine::device().isDevelopment && !(build && build->cheats)) return;
    Instance().Activate();
    Instance().DeleteOldLogFiles(MaxFilesCount);
}

void LogCollector::Activate() {
    // The exchange returns the old value, so a second call does nothing and no line is heard
    // twice.
    if (std::exchange(m_isActive, true)) return;
    Log::addListener(m_listener);
    Engine::Program::onUnhandledException([this](const std::exception& exception) { OnUnhandledException(exception); });
}

// Collecting

bool LogCollector::IsCritical(Type type) { return type == Log::Assert || type == Log::Error || type == Log::Exception; }

bool LogCollector::HasUnreportedException() const {
    const std::lock_guard lock(m_mutex);
    return m_hasUnreportedException;
}

// Being critical, the entry is written to the file before this returns, which matters if the
// program is about to end.
void LogCollector::OnUnhandledException(const std::exception& exception) {
    OnLogMessage(exception.what(), "", Log::Exception);
}

void LogCollector::OnLogMessage(std::string_view message, std::string_view stackTrace, Type type) {
    const std::lock_guard lock(m_mutex);
    m_logsToSave.push_back({Base::now() + m_utcOffset, type, std::string(message), std::string(stackTrace)});
    if (IsCritical(type)) m_hasUnreportedException = true;
    if (type == Log::Info) {
        m_debugLogsCount += 1;
        RemoveExtraLogs();
    }
    // An error is written at once, together with all that was waiting before it. Other entries
    // wait until there are more than 8, so the ninth triggers the write.
    if (IsCritical(type) || int(m_logsToSave.size()) > FlushToFileThreshold) FlushToFile();
}

// Drops the oldest information entries first, and only written ones, although the count includes
// those still waiting. With a limit of 16, the seventeenth pushes one out. The caller must hold
// the lock.
void LogCollector::RemoveExtraLogs() {
    for (auto entry = m_importantLogs.begin();
         entry != m_importantLogs.end() && m_debugLogsCount > MaxDebugLogsCount;) {
        if (entry->type == Log::Info) {
            entry = m_importantLogs.erase(entry);
            m_debugLogsCount -= 1;
        } else {
            ++entry;
        }
    }
}

void LogCollector::FormatLogEntry(std::string& text, const LogEntry& entry) {
    text += FormatTime("%04d.%02d.%02d %02d:%02d:%02d.%03d", entry.timestamp) + " | " +
            Dunmere::LogTypeName(entry.type) + " | " + entry.message + "\n" + entry.stackTrace + "\n";
}

// Entries stay pending until they are in the file.
void LogCollector::FlushToFile() {
    const std::lock_guard lock(m_mutex);
    std::string text;
    for (const LogEntry& entry : m_logsToSave) FormatLogEntry(text, entry);
    if (!Engine::Files::append(m_folder + "/" + m_fileName, text))
        throw std::runtime_error("Cannot write " + m_fileName);
    // Appending at the end keeps the list in order of age, on which RemoveExtraLogs and
    // ImportantLogs depend. The count of information entries covers both lists, so it does not
    // change here.
    std::ranges::move(m_logsToSave, std::back_inserter(m_importantLogs));
    m_logsToSave.clear();
}

// The files

std::vector<std::string> LogCollector::RunFiles() const {
    std::vector<std::string> names = Engine::Files::list(m_folder);
    std::erase_if(names, [](const std::string& name) { return !name.ends_with(".log"); });
    // Files with equal times keep the order in which the folder listed them.
    std::ranges::stable_sort(names, std::greater(),
                             [this](const std::string& name) { return RunFileTime(m_folder, name); });
    return names;
}

// Throws if the file cannot be read, so one unreadable file makes ReadAllSavedLogs and ExportAll
// fail as a whole.
std::string LogCollector::ReadRunFile(const std::string& name) const {
    auto text = Engine::Files::read(m_folder + "/" + name);
    if (!text) throw std::runtime_error("Cannot read " + name);
    return std::move(*text);
}

void LogCollector::DeleteOldLogFiles(int maxFilesCount) {
    const std::vector<std::string> names = RunFiles();
    // The names come newest first, so with a maximum of 4 and six files, those at 4 and 5 go. This
    // run's file is spared wherever it stands; 0 removes all the others.
    for (size_t i = size_t(maxFilesCount); i < names.size(); ++i) {
        if (names[i] != m_fileName) Engine::Files::remove(m_folder + "/" + names[i]);
    }
}

std::vector<std::string> LogCollector::ReadAllSavedLogs() const {
    std::vector<std::string> texts;
    for (const std::string& name : RunFiles()) texts.push_back(ReadRunFile(name));
    return texts;
}

// Reports

std::vector<LogCollector::LogEntry> LogCollector::ImportantLogs() const {
    const std::lock_guard lock(m_mutex);
    // Waiting entries are newer than written ones, so they come first, and each list is walked
    // backwards.
    std::vector<LogEntry> entries(m_logsToSave.rbegin(), m_logsToSave.rend());
    entries.insert(entries.end(), m_importantLogs.rbegin(), m_importantLogs.rend());
    return entries;
}

std::string LogCollector::GetErrorLog(int maxSymbols) const {
    const std::lock_guard lock(m_mutex);
    std::string text;
    // The written list is enough, because OnLogMessage flushes critical entries as soon as they
    // arrive.
    for (const LogEntry& entry : m_importantLogs) {
        if (IsCritical(entry.type)) text += entry.message + "\n" + entry.stackTrace + "\n\n";
    }
    return maxSymbols > 0 ? std::string(Dunmere::FirstCharacters(text, size_t(maxSymbols))) : text;
}

LogCollector::Items LogCollector::ExportAll() {
    // Brings the waiting entries into this run's file before the files are read.
    FlushToFile();
    Items items;
    for (const std::string& name : RunFiles()) {
        const std::string text = ReadRunFile(name);
        if (!text.empty()) items.emplace_back(NoDescription, name, "text/plain", text);
    }
    return items;
}

// Works from memory alone, so the entries still waiting are included without a write.
LogCollector::Items LogCollector::ExportImportant() const {
    std::string text;
    for (const LogEntry& entry : ImportantLogs()) FormatLogEntry(text, entry);
    return {{NoDescription, "short_" + m_fileName, "text/plain", text}};
}

void LogCollector::PostToVelcor(Velcor::GameLogs* gameLogs, bool postAll, std::function<void(std::int64_t)> onSuccess,
                                std::function<void(const std::string&)> onError) {
    if (!gameLogs) return onError(Dunmere::NoLogService);
    // Files are deleted only once an id has come back, so a failed post leaves them for another
    // try. The collector must still exist when the answer arrives.
    const auto sent = [this, onSuccess](std::int64_t id) {
        DeleteOldLogFiles(0);
        onSuccess(id);
    };
    const auto failed = [onError](Velcor::GameLogs::ErrorCode, const std::string& message) { onError(message); };
    gameLogs->Post(NoDescription, postAll ? ExportAll() : ExportImportant(), sent, failed);
}
