/*
 * Turns the console's log into a set of attachments and posts them to the backend. Each public
 * send method fills in an Upload and starts CoSendLogVelcor, which lets one upload through at a
 * time. The coroutine writes the text into a temporary file, reads that file in the background,
 * trims it, adds the state of the player and the device, and waits for the answer. Post reports
 * success and failure through one callback that carries the id or -1. Waiting requests rely on
 * m_isSending being cleared when the current one ends.
 */
#include "base/fields.h"
#include "base/text.h"
#include "client/data/offline_meta_game_state.h"
#include "client/data/player.h"
#include "client/devtools/cheats/debug_popup.h"
#include "client/devtools/logs/console.h"
#include "client/devtools/logs/log_text.h"
#include "client/framework/tasks/awaited.h"
#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/framework/tasks/coroutine_runner.h"
#include "client/framework/views/popup_host.h"
#include "client/framework/views/spinner_popup.h"
#include "client/level/game_scene.h"
#include "client/level/game_state_manager.h"
#include "client/online/session/session_manager.h"
#include "client/online/sync/game_server.h"
#include "client/services/analytics/analytics.h"
#include "engine/content/files.h"
#include "engine/device/browser.h"
#include "engine/device/device.h"
#include "engine/interface/canvas.h"
#include "engine/loop/at_end.h"
#include "engine/loop/background.h"

// The console sends the log to the backend.

namespace Dunmere {

using Base::toText;
using Velcor::GameLogs;

static void PrintTasksAndClocks() {
    Kesmar::CoroutineRunner::Instance()->PrintState();
    Kesmar::Managers::TimeManager::Instance()->PrintState();
}

// The switch has no default, so compilers can warn about an enumerator that is not listed; until
// it is, such a platform is reported as Android.
static const char* PlatformName(Engine::Platform platform) {
    switch (platform) {
    case Engine::Platform::OSXPlayer:
        return "OSXPlayer";
    case Engine::Platform::WindowsPlayer:
        return "WindowsPlayer";
    case Engine::Platform::IPhonePlayer:
        return "IPhonePlayer";
    case Engine::Platform::Android:
        break;
    }
    return "Android";
}

// Whoever reads a log must not be able to log in as its player.
static std::string SaveWithoutTokens() {
    // A local value rather than a reference, so that blanking these three tokens does not log the
    // running player out.
    PlayerData data = Player::Instance()->Data();
    data.facebookAccessToken = data.appleIdentityToken = data.googleIdentityToken = "";
    // The player and the rollback record may both be absent, so each is tested before its token is
    // blanked.
    if (data.player) data.player->sessionToken = "";
    if (auto& rollback = data.localData.sessionRollbackData) rollback->refreshToken = "";
    return Base::toJson(data, {.indented = true});
}

std::string Console::GetInfoContent() {
    const BuildInfo& build = *BuildInfo::Get();
    const Engine::Device& device = Engine::device();
    const std::string lines[] = {"-- Game --",
                                 "Version: " + build.VersionWithoutEnv(),
                                 "Branch: " + build.branch,
                                 "Revision: " + build.commitShort,
                                 build.cheats ? "Cheats: True" : "Cheats: False",
                                 "Environment: " + std::string(Base::enumName(build.serverEnvironment)),
                                 "",
                                 "-- Device --",
                                 std::string("Platform: ") + PlatformName(device.platform),
                                 "Model: " + device.model,
                                 "OS: " + device.operatingSystem,
                                 "Memory: " + toText(device.systemMemory),
                                 "GPU memory: " + toText(device.graphicsMemory)};
    std::string text;
    for (const std::string& line : lines) text += line + "\n";
    return text;
}

void Console::PrintGameState() {
    const auto scene = GameScene::Instance();
    if (scene && scene->GameStateManager()) scene->GameStateManager()->PrintInputs(true);
    PrintTasksAndClocks();
}

// Called before the coroutine starts, so that whatever it logs is already there when the text is
// gathered. SendPreviousSession leaves it out, since the present state does not belong to that
// file.
void Console::PrintStates() {
    if (GameScene::Instance()) PrintGameState();
    GameServer::PrintRequests();
    PrintTasksAndClocks();
}

// Only the source is set: lastBytes stays npos, so the whole file goes, and the missing screenshot
// makes Attachments ask m_ui for one.
Running Console::SendLog() {
    PrintStates();
    return Kesmar::RunCoroutine(object(), CoSendLogVelcor({.source = CACHE_PATH()}));
}

void Console::SendShortLog() { SendShortLogWith(m_ui->GetScreenshot(), {}); }

// No source is given, so WriteFileToSend writes out the entries of m_logs instead of copying a
// file.
Running Console::SendShortLogWith(Jpeg screenshot, SentCallback callback) {
    SetShow(true);
    PrintStates();
    return Kesmar::RunCoroutine(
        object(), CoSendLogVelcor({.screenshot = std::move(screenshot), .callback = std::move(callback)}));
}

// Does nothing if there is no earlier log. A lastBytes of npos sends all of it, 102'400 only its
// end.
void Console::SendPreviousSession(size_t lastBytes) {
    if (!m_hasPreviousSessionLog || !Engine::Files::exists(PREVIOUS_SESSION_CACHE_PATH())) return;
    Kesmar::RunCoroutine(object(), CoSendLogVelcor({.source = PREVIOUS_SESSION_CACHE_PATH(), .lastBytes = lastBytes}));
}

// A file of its own, because the log goes on growing while it is read.
bool Console::WriteFileToSend(const Upload& upload) const {
    // The file is copied whole; lastBytes is applied later, to the text that has been read back.
    if (!upload.source.empty()) return Engine::Files::copy(upload.source, CACHE_PATH_TEMP());
    std::string text;
    for (const Log& log : m_logs) text += GetLogString(log) + "\n";
    return Engine::Files::write(CACHE_PATH_TEMP(), text);
}

// Takes the upload by value, because the coroutine's frame must own it across the suspensions; a
// reference could dangle after the first one.
Task Console::CoSendLogVelcor(Upload upload) {
    while (m_isSending) co_yield nullptr;
    // Nothing suspends between the end of the wait and this line, so of several waiting requests
    // only the first to be resumed gets through.
    m_isSending = true;
    m_listUI->setActive(false);
    const auto spinner = Kesmar::UI::PopupHost::Show<SpinnerPopup>("Building log...");
    // Runs when the frame is destroyed, so every way out frees the next upload and closes the
    // spinner. It is declared after the spinner because it refers to it and must be destroyed
    // first.
    const Engine::AtEnd finish = [&] {
        m_isSending = false;
        if (spinner) spinner->Close();
        if (m_ui && m_show) m_ui->Toggle();
    };
    const bool isWritten = WriteFileToSend(upload);
    co_yield nullptr; // the host sets a popup's sorting in its first frame
    if (spinner) {
        spinner->canvas->setSortingLayer("Debug");
        spinner->canvas->setSortingOrder(1000);
    }

    // The path is worked out here and captured by value, so the background work does not touch the
    // console.
    const auto reading = Engine::Background::run([path = CACHE_PATH_TEMP()] { return Engine::Files::read(path); });
    while (!reading->isDone()) co_yield Co::Wait(0.2f);
    std::optional<std::string>& text = reading->result();
    // Serves as the callback for Post and as the thing waited for below. Failure has to call it
    // too, or the wait would not end.
    const Kesmar::Awaited<std::int64_t> id;
    // Both are tested: after a failed write the temporary file may still hold an earlier upload,
    // which would read without trouble.
    if (isWritten && text) {
        // Keeps the end, where the newest lines are. With 300,000 bytes and a limit of 102,400,
        // the first 197,600 go; npos is never exceeded, so nothing is cut.
        if (text->size() > upload.lastBytes) text->erase(0, text->size() - upload.lastBytes);
        Post(Attachments(*text, upload.screenshot), id);
    } else {
        DebugPopup::Show("Error", "Failed to read log");
        id(-1);
    }
    while (!id) co_yield nullptr;
    if (upload.callback) upload.callback(*id);
}

std::vector<GameLogs::Item> Console::Attachments(const std::string& gameLog, Jpeg screenshot) const {
    std::vector<GameLogs::Item> items;
    const auto add = [&](const char* description, const char* name, const char* type,
                         const std::optional<std::string>& bytes) {
        // A part without a value is left out, while an empty text still becomes an attachment.
        if (bytes) items.emplace_back(description, name, type, *bytes);
    };
    add("Screenshot", "screenshot.jpg", "image/jpeg", screenshot ? screenshot : m_ui->GetScreenshot());
    add("Game Log", "game_log.txt", "text/plain", gameLog);
    add("Player Data", "player_data.json", "application/json", SaveWithoutTokens());
    add("App Config", "MasterConfiguration.json", "application/json",
        Base::toJson(*Player::Instance()->MasterConfig(), {.indented = true}));
    add("Analytics", "analytics_log.txt", "text/plain", Analytics::GetLogBytes());
    add("Funnel", "funnel_log.txt", "text/plain", Analytics::GetFunnelLogBytes());
    add("Level Inputs", "level_inputs.txt", "text/plain", Analytics::GetLevelInputLogBytes());
    add("Level Summary Validation", "level_summary_validation.txt", "text/plain",
        Analytics::GetLevelSummaryValidationBytes());
    add("Info", "info.txt", "text/plain", GetInfoContent());
    return items;
}

// Each outcome shows a popup and then calls done, with the id or with -1.
void Console::Post(const std::vector<GameLogs::Item>& items, SentCallback done) const {
    using Core::GameShared::Chapter;
    // Built before the post and captured by value, so the popup names the level and quest as they
    // were when sending began, even if the answer comes much later.
    const std::string context = "\n\nLevel: " + toText(m_levelNumber) + "\nLevel file: " + m_levelFile +
                                "\nQuest: " + toText(Chapter::ChapterFromId(m_questId)) + "-" +
                                toText(Chapter::NumberFromId(m_questId));
    const auto sent = [context, done](std::int64_t id) {
        DebugPopup::Show("Log Sent", toText(id) + context, "Confirm", "Open URL",
                         [id] { Engine::Browser::open(SessionManager::GetGameLogURL(id)); });
        done(id);
    };
    const auto failed = [done](GameLogs::ErrorCode code, const std::string& message) {
        DebugPopup::Show("Log Send Failed",
                         "Error code: " + std::string(Base::enumName(code)) + "\nMessage: " + message);
        done(-1);
    };
    const auto service = SessionManager::Instance()->GameLogs();
    // Goes through the same failure path, so that done is still called; otherwise the coroutine
    // would wait on and hold m_isSending against later uploads.
    if (!service) return failed(GameLogs::ErrorCode::NetworkError, NoLogService);
    service->Post("Log", items, sent, failed);
}

} // namespace Dunmere
