#pragma once

#include "client/common.h"
#include "client/framework/components/behaviour.h"
#include "client/services/helpdesk/help_desk_ui.h"
#include "engine/loop/per_run.h"

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <utility>
#include <variant>
#include <vector>

// What goes with a request for help.
struct HelpDeskReportContext {
    enum class ReportEntryPoint : int { None = 0, ReportPlayer = 1, ReportMessage = 2 };
    using Param = std::variant<std::string, std::int32_t>;

    ReportEntryPoint Context = ReportEntryPoint::None;
    std::string ReportedPlayerId;
    std::vector<std::pair<std::string, Param>> Params; // in the order in which they were added

    void AddParam(const std::string& key, std::optional<Param> value);
    std::string ParamsAsJson() const;
};

// Where the player asks for help. It makes the help desk's windows when they are first needed, and keeps them and
// itself for the rest of the run.
class KesmarHelpDesk : public Kesmar::Behaviour {
public:
    static Ref<KesmarHelpDesk> Instance() { return *s_instance; } // none before the title screen
    static bool IsHelpDeskAvailable();
    static void UpdateContext(HelpDeskReportContext& context);
    static void LogContext(); // in the place of a help desk that is not there

    void OnAwake() override;
    void OnUpdate() override;

    bool IsHelpDeskOpen() const;
    void ShowHelpCenter(bool isCoppaUser); // the game has no back key until it has closed
    void CloseHelpDeskMenu();
    // Answers false first, and true later when a request has a comment that the player has not seen.
    void CheckForNewMessages(std::function<void(bool hasNew)> callback);

private:
    Task Init(std::function<void()> callback);
    Task CoClose();
    void HelpDeskSetup(bool isCoppaUser, HelpDeskReportContext context);
    void UpdateCustomFields(HelpDeskReportContext context);

    static inline Engine::PerRun<Ref<KesmarHelpDesk>> s_instance;

    std::int64_t m_appEnvTokenFieldKey = 0, m_contextCustomFieldKey = 0; // of the hidden fields of a request
    Ref<HelpDeskUI> m_helpDeskBlueprint;
    Ref<HelpDeskUI> m_helpDeskInstance;
    bool m_closing = false;

    BOOST_DESCRIBE_CLASS(KesmarHelpDesk, (Kesmar::Behaviour), (CloseHelpDeskMenu), (),
                         (m_appEnvTokenFieldKey, m_contextCustomFieldKey, m_helpDeskBlueprint))
};
