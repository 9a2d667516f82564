#pragma once

#include "base/date.h"
#include "client/common.h"
#include "client/framework/widgets/layout_panels.h"
#include "client/online/backend/game_logs.h"
#include "engine/drawing/assets/render_texture.h"
#include "engine/log/log.h"
#include "engine/loop/per_run.h"
#include "engine/loop/routine.h"
#include "engine/text/text.h"

#include <deque>
#include <functional>
#include <optional>
#include <string>
#include <vector>

namespace Dunmere {

class ConsoleUI;

// In builds with cheats: writes every line of the log into a file, lists the newest on the screen, and sends the log to
// the backend with all that a developer needs to understand it. It lives for the whole run.
class Console : public Kesmar::Behaviour {
public:
    struct Log {
        Base::Date timeStamp; // local
        std::string message, stackTrace;
        Engine::Log::Type type;
    };
    using Jpeg = std::optional<std::string>;
    using SentCallback = std::function<void(std::int64_t id)>; // -1: it has failed

    static constexpr size_t MAX_END_LOGS = 500;

    static Ref<Console> Instance() { return *s_instance; } // none in a player's game
    static std::string CACHE_PATH();
    static std::string PREVIOUS_SESSION_CACHE_PATH();
    static std::string CACHE_PATH_TEMP(); // what is being sent
    static std::string GetInfoContent();

    void OnAwake() override;
    void OnDestroy() override;

    bool Show() const { return m_show; }
    void SetShow(bool show);
    bool HasError() const { return m_hasError; } // one has come since the list was last shown
    void SetHasError(bool hasError);
    void HandleLog(const Engine::Log::Line& line);
    void ClickedLog(const Log& log);
    void ClosePopup();
    void PrintGameState();

    // One upload at a time: a second request waits for the first. The short ones send what the list holds.
    Running SendLog();
    Running SendShortLogWith(Jpeg screenshot, SentCallback callback);
    void SendLogClicked() { SendLog(); }
    void SendShortLog();
    void SendPreviousSessionLog() { SendPreviousSession(std::string::npos); }
    void SendShortPreviousSessionLog() { SendPreviousSession(102'400); }

private:
    struct Upload {
        std::string source{};                 // the file to send; none: the entries of the list
        size_t lastBytes = std::string::npos; // of that file
        Jpeg screenshot{};
        SentCallback callback{};
    };

    static std::string GetLogString(const Log& log);
    void BuildUI();
    void ShowRows();
    void KeepPlace();
    void AddUI();
    void FillRow(size_t index);
    void SetPopupText(const Log& log);
    void CaptureContext();

    void PrintStates();
    void SendPreviousSession(size_t lastBytes);
    Task CoSendLogVelcor(Upload upload);
    bool WriteFileToSend(const Upload& upload) const;
    std::vector<Velcor::GameLogs::Item> Attachments(const std::string& gameLog, Jpeg screenshot) const;
    void Post(const std::vector<Velcor::GameLogs::Item>& items, SentCallback done) const;

    Ref<ConsoleUI> m_ui;
    Ref<Engine::SceneObject> m_listUI;
    Ref<Kesmar::UI::LayoutFlowPanel> m_panel;
    Ref<Engine::UiRect> m_element; // a button with a label, copied for each row
    Ref<Engine::ScrollView> m_scrollRect;
    Ref<Engine::SceneObject> m_popup; // one entry, whole
    Ref<Engine::SceneObject> m_sendGameStateButton, m_sendPreviousSessionLogButton;

    std::deque<Log> m_logs;
    std::vector<Ref<Engine::UiRect>> m_rows; // for the entries from that one on
    size_t m_firstRow = 0;
    bool m_show = false;
    int m_levelNumber = 0; // these three: when the list was opened
    std::string m_levelFile;
    int m_questId = 0;
    std::string m_cachePath;
    bool m_hasError = false;
    bool m_hasPreviousSessionLog = false;
    bool m_isSending = false;

    static inline Engine::PerRun<Ref<Console>> s_instance;

    BOOST_DESCRIBE_CLASS(Console, (Kesmar::Behaviour),
                         (ClosePopup, PrintGameState, SendLogClicked, SendShortLog, SendPreviousSessionLog,
                          SendShortPreviousSessionLog),
                         (),
                         (m_ui, m_listUI, m_panel, m_element, m_scrollRect, m_popup, m_sendGameStateButton,
                          m_sendPreviousSessionLogButton))
};

// The button that opens the console. It takes a picture first, so that an upload shows the game.
class ConsoleUI : public Kesmar::Behaviour {
public:
    void Toggle();
    void SetError(bool hasError);
    Console::Jpeg GetScreenshot() const; // 480 pixels high

    void OnAwake() override { m_console->SetShow(false); }

private:
    Engine::Routine CoOpen();

    Ref<Console> m_console;
    Ref<Engine::SceneObject> m_panel;
    Ref<Engine::SdfText> m_buttonText;
    Ref<Engine::RenderTexture> m_screenshot;

    BOOST_DESCRIBE_CLASS(ConsoleUI, (Kesmar::Behaviour), (Toggle), (), (m_console, m_panel, m_buttonText))
};

} // namespace Dunmere
