/*
 * Sends analytics events to the backend and, in builds with cheats, also writes them to the log,
 * to a text file and, if the player's debug data asks for it, to a popup. `Report` adds the
 * player's state to an event before it goes to `Log`, while milestones go through `LogSingular`,
 * which also fires a signal. `Initialize` connects the two signals and clears the files, and
 * `OnDestroy` disconnects the same signals. The rest appends to and reads four files in the
 * temporary cache folder.
 */
#include "client/services/analytics/analytics.h"

#include "base/clock.h"
#include "client/data/player.h"
#include "client/devtools/cheats/scrollable_debug_popup.h"
#include "client/devtools/csv/csv.h"
#include "client/framework/signals/game_events.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/online/backend/backend_analytics.h"
#include "client/online/session/session_manager.h"
#include "client/services/analytics/reporting.h"
#include "engine/content/files.h"

#include <sstream>

namespace Dunmere {

// A missing build info counts as a build for players.
static bool IsForDevelopers() { return BuildInfo::Get() && BuildInfo::Get()->cheats; }

void Analytics::Initialize() {
    Analytics* const analytics = &*Instance();
    // Each pair registered here must be unregistered in `OnDestroy`, or a signal could still be
    // bound to an object that is gone.
    Signals::Register<GameEvents::ProgressIncreased, &Analytics::ProgressIncreased>(analytics);
    Signals::Register<GameEvents::FacebookLoggedIn, &Analytics::FacebookLogin>(analytics);
    ClearLogs();
}

void Analytics::OnDestroy() {
    Signals::Unregister<GameEvents::ProgressIncreased, &Analytics::ProgressIncreased>(this);
    Signals::Unregister<GameEvents::FacebookLoggedIn, &Analytics::FacebookLogin>(this);
    SingletonBehaviour::OnDestroy();
}

void Analytics::SetEventController(Ref<Highfold::Events::IEventController> controller) {
    Instance()->EventController = controller;
}

// Sending. Without a backend an event is dropped.

static bool AreEventsShown() { return Player::Instance()->Data().debug.debugAnalytics; }

void Analytics::Log(const std::string& eventName, const Args& args) {
    if (IsForDevelopers()) {
        std::string text = "Analytics: " + eventName + "\n";
        for (const auto& [key, value] : args) text += key + ": " + value + "\n";
        Engine::Log::info(text);
        // `text` ends with a line break and `WriteToLog` adds another, so a blank line follows
        // each event with arguments in the file.
        WriteToLog(text);
        if (AreEventsShown()) {
            std::string coloured;
            for (const auto& [key, value] : args) coloured += "<color=#2D6DE6FF>" + key + ":</color> " + value + "\n";
            ScrollableDebugPopup::Show(eventName, coloured);
        }
    }
    if (const auto& backend = SessionManager::Instance()->Analytics()) {
        backend->Log(eventName, {args.begin(), args.end()});
    }
}

void Analytics::Log(const std::string& eventName) {
    if (IsForDevelopers()) {
        const std::string text = "Analytics: " + eventName;
        Engine::Log::info(text);
        WriteToLog(text);
        if (AreEventsShown()) ScrollableDebugPopup::Show(eventName, "No parameters");
    }
    // An event without arguments goes out by another call of the backend than one with arguments,
    // so an empty `Args` given to the other overload is not the same as this.
    if (const auto& backend = SessionManager::Instance()->Analytics()) backend->LogPostInstallEvent(eventName);
}

void Analytics::Report(const std::string& eventName, Base::FunctionRef<void(Args& args)> add) {
    Reporting::Guarded("Failed to log " + eventName, [&] {
        // The state of the player goes in first, then `add` puts in the event's own values and can
        // see what is there already. All of it runs inside `Guarded`, the building of the
        // arguments included.
        Args args = Reporting::CreatePlayerStateArgs();
        add(args);
        Log(eventName, args);
    });
}

bool Analytics::PutOffUntilMetaGame(std::function<void()> callback) {
    // False means that the callback was not taken and will not run, so the caller goes on by
    // itself. True means that it runs later, from the coroutine.
    if (Player::Instance()->HasMetaGame()) return false;
    const Ref<Analytics> analytics = Instance();
    Kesmar::RunCoroutine(analytics->object(), analytics->CoWaitForMetaGame(std::move(callback)));
    return true;
}

// The callback is taken by value so that the coroutine owns it. A reference could dangle after the
// first wait, when the caller has long returned.
Task Analytics::CoWaitForMetaGame(std::function<void()> callback) {
    while (!Player::Instance()->HasMetaGame()) co_yield nullptr;
    callback();
}

// Milestones

static bool IsWithingHoursFromStart(int hours) {
    // A player without data yet counts as new, and the first start is then not looked up. The
    // limit itself is included: with 48 hours, a start exactly 48 hours ago still passes.
    return !Player::Instance()->HasData() || Base::now() - Reporting::Counts().firstStartTime <= hours * Base::Hour;
}

void Analytics::LogSingular(const std::string& eventName) {
    try {
        Log(eventName);
        // Fired only when `Log` has not thrown. An exception from either call ends in the log here
        // and does not reach the game code that reported the milestone.
        Signals::Fire<GameEvents::SingularEventSent>(eventName);
    } catch (const std::exception& error) {
        Engine::Log::error(error.what());
    }
}

void Analytics::LogSingularWith48H(const std::string& eventName) {
    LogSingular(eventName);
    // A second event beside the first, not in its place: a quick player sends `level_30_completed`
    // and then `level_30_completed_in_48h`.
    if (IsWithingHoursFromStart(48)) LogSingular(eventName + "_in_48h");
}

void Analytics::ProgressIncreased() {
    if (!Player::Instance()->HasMetaGame()) return; // the server has told of progress that was made elsewhere
    // Only these exact values send something. Progress that goes from 4 to 6 in one step sends
    // nothing for 5.
    switch (Player::Instance()->SagaProgress()) {
    case 1:
        return LogSingular("tutorial_completed");
    case 5:
        return LogSingular("level_5_completed");
    case 20:
        return LogSingular("level_20_completed");
    case 30:
        return LogSingularWith48H("level_30_completed");
    case 50:
        return LogSingularWith48H("level_50_completed");
    case 79:
        return LogSingularWith48H("level_79_completed");
    }
}

void Analytics::FacebookLogin() { LogSingular("FacebookLogin"); }

// The files for developers

static void AppendLogFile(const std::string& path, const std::string& text, const char* failure) {
    // Outside developer builds this does nothing and reports no error. The parentheses make the
    // right side a `std::string` first, since two plain character pointers cannot be added.
    if (IsForDevelopers() && !Engine::Files::append(path, text)) Engine::Log::error(failure + ("Cannot write " + path));
}

static std::optional<std::string> ReadLogFile(const std::string& path, const char* failure) {
    auto bytes = Engine::Files::read(path);
    // A missing file is normal, as nothing may have been written yet, so only a file that exists
    // and cannot be read is logged. The caller gets an empty optional in both cases.
    if (!bytes && !Engine::Files::isMissing(path)) Engine::Log::error(failure + ("Cannot read " + path));
    return bytes;
}

std::string Analytics::AnalyticsLogFile() { return Engine::Folders::temporaryCache() + "/analytics_log.txt"; }
std::string Analytics::AnalyticsFunnelLogFile() { return Engine::Folders::temporaryCache() + "/funnel_log.txt"; }
std::string Analytics::LevelInputsLogFile() { return Engine::Folders::temporaryCache() + "/level_inputs.txt"; }
std::string Analytics::AnalyticsLevelSummaryValidationFile() {
    return Engine::Folders::temporaryCache() + "/level_summary_validation.txt";
}

void Analytics::ClearLogs() {
    for (const std::string& path :
         {AnalyticsLogFile(), AnalyticsFunnelLogFile(), AnalyticsLevelSummaryValidationFile(), LevelInputsLogFile()}) {
        // A missing file counts as cleared. The first file that cannot be removed ends the loop,
        // and those after it in the list stay as they are.
        if (Engine::Files::isMissing(path) || Engine::Files::remove(path)) continue;
        return Engine::Log::error("Failed to clear analytics log: Cannot remove " + path);
    }
}

void Analytics::WriteToLog(const std::string& text) {
    AppendLogFile(AnalyticsLogFile(), text + "\n", "Failed to write analytics log: ");
}

void Analytics::LogFunnelStep(const std::string& step) {
    AppendLogFile(AnalyticsFunnelLogFile(), step + "\n", "Failed to write analytics funnel log: ");
}

void Analytics::LogLevelInputs(const std::string& inputs) {
    // The blank line keeps the inputs of one call apart from those of the next.
    AppendLogFile(LevelInputsLogFile(), inputs + "\n\n", "Failed to write level inputs log: ");
}

void Analytics::LogLevelSummaryValidation(const LevelSummaryValidationStep& step) {
    std::ostringstream line;
    // Unlike the other writers, this one adds no line break of its own and appends exactly what
    // `WriteObject` has put out.
    CSV::WriteObject(line, step);
    AppendLogFile(AnalyticsLevelSummaryValidationFile(), line.str(), "");
}

// Reading is not tied to developer builds, as writing is. Where nothing was written, this and the
// three getters below give an empty optional.
std::optional<std::string> Analytics::GetLogBytes() {
    return ReadLogFile(AnalyticsLogFile(), "Failed to read analytics log: ");
}

std::optional<std::string> Analytics::GetFunnelLogBytes() {
    return ReadLogFile(AnalyticsFunnelLogFile(), "Failed to read analytics funnel log: ");
}

std::optional<std::string> Analytics::GetLevelInputLogBytes() {
    return ReadLogFile(LevelInputsLogFile(), "Failed to read level inputs log: ");
}

std::optional<std::string> Analytics::GetLevelSummaryValidationBytes() {
    return ReadLogFile(AnalyticsLevelSummaryValidationFile(), "Failed to read level summary validation: ");
}

} // namespace Dunmere
