/*
 * Runs the help desk from its first use to its closing. Init makes the windows once, waits until
 * the engine's help desk is initialised, sends the hidden fields and then calls back; showing the
 * help center and looking for new messages both go through it. The game's back key is off from
 * ShowHelpCenter until CoClose has hidden the windows, and in that time OnUpdate handles the key
 * here.
 */
#include "client/services/helpdesk/kesmar_help_desk.h"

#include "base/json.h"
#include "client/data/offline_meta_game_state.h"
#include "client/data/player.h"
#include "client/framework/input/input_manager.h"
#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/online/session/session_manager.h"
#include "engine/device/device.h"
#include "engine/device/help_desk.h"
#include "engine/device/preferences.h"
#include "engine/input/input.h"

#include <algorithm>

using Engine::HelpDesk;
using Kesmar::Managers::InputManager;

static constexpr float UnreachableSeconds = 5, HelpDeskClosingSeconds = 0.25f;

// The context

void HelpDeskReportContext::AddParam(const std::string& key, std::optional<Param> value) {
    // A missing key or value adds nothing. A key that is already there keeps its place and takes
    // the new value.
    if (key.empty() || !value) return;
    const auto found = std::ranges::find(Params, key, &std::pair<std::string, Param>::first);
    if (found != Params.end()) {
        found->second = std::move(*value);
    } else {
        Params.emplace_back(key, std::move(*value));
    }
}

std::string HelpDeskReportContext::ParamsAsJson() const {
    std::string text;
    Base::JsonWriter json(text, true);
    json.beginObject();
    for (const auto& [key, value] : Params) {
        json.key(key);
        const auto* number = std::get_if<std::int32_t>(&value);
        number ? json.integer(*number) : json.text(std::get<std::string>(value));
    }
    json.endObject();
    return text;
}

void KesmarHelpDesk::UpdateContext(HelpDeskReportContext& context) {
    context.AddParam("LastVelcorID", Engine::Preferences::text("LastUserId", "NONE"));
    if (const auto player = Dunmere::Player::Instance()) {
        // A player without a saved state reports -1; without a player the entry is left out
        // altogether.
        const bool hasState = player->HasData() && player->Data().metaGameState;
        context.AddParam("LastLoadedLevel", hasState ? player->State().SagaProgress : -1);
    }
    context.AddParam("DeviceModel", Engine::device().model);
    context.AddParam("DeviceOS", Engine::device().operatingSystem);
    context.AddParam("BuildVersion", BuildInfo::Get()->buildVersion);
    context.AddParam("BuildRevision", BuildInfo::Get()->buildRevision);
}

void KesmarHelpDesk::LogContext() {
    HelpDeskReportContext context;
    UpdateContext(context);
    Engine::Log::info("[HelpDesk Context]:\n" + context.ParamsAsJson());
}

void KesmarHelpDesk::HelpDeskSetup(bool isCoppaUser, HelpDeskReportContext context) {
    Engine::Log::info(isCoppaUser ? "HelpDesk: ShowHelpCenter (Coppa)" : "HelpDesk: ShowHelpCenter ");
    UpdateCustomFields(std::move(context));
}

void KesmarHelpDesk::UpdateCustomFields(HelpDeskReportContext context) {
    const std::string environment = Dunmere::SessionManager::Instance()->GetEncodedAppEnvironment();
    // Coming after the caller's own entries, these values replace any with the same key.
    UpdateContext(context);
    HelpDesk::setHiddenFields({{m_appEnvTokenFieldKey, environment.empty() ? "NULL" : environment},
                               {m_contextCustomFieldKey, context.ParamsAsJson()}});
}

// The help desk

void KesmarHelpDesk::OnAwake() {
    // A second help desk removes itself, and the first one stays the instance.
    if (Instance()) return Engine::destroy(object());
    *s_instance = this;
    Engine::Log::info("HelpDesk: Initializing");
    Engine::keep(object());
    RegisterUpdate();
}

bool KesmarHelpDesk::IsHelpDeskAvailable() {
    if (!Instance()) return false;
    const auto player = Dunmere::Player::Instance();
    return player && player->MasterConfig() && player->MasterConfig()->clientConfig.helpDeskEnabled;
}

// The windows are not hidden again at the end: the player may have opened them meanwhile, and the back key would stay
// switched off.
Task KesmarHelpDesk::Init(std::function<void()> callback) {
    // The windows exist from the first call on, even while that call still waits. Another call in
    // that time skips the setup and calls back at once, so a callback must not count on an
    // initialised help desk.
    if (!m_helpDeskInstance) {
        m_helpDeskInstance = Engine::instantiate(m_helpDeskBlueprint);
        Engine::keep(m_helpDeskInstance->object());
        // Hidden before the first wait, so that nothing shows until it is asked for.
        m_helpDeskInstance->Hide();
        m_closing = false;
        for (;;) {
            if (Dunmere::SessionManager::Instance()->InternetReachability() == Engine::Reachability::None) {
                // Without a connection the status is looked at only every five seconds, otherwise
                // at each step of the routine.
                co_yield Co::Wait(UnreachableSeconds);
            }
            if (HelpDesk::status() == HelpDesk::Status::Initialised) break;
            co_yield nullptr;
        }
        // The hidden fields are set only once the help desk is initialised.
        HelpDeskSetup(true, {});
        m_helpDeskInstance->object()->setName("HelpDesk");
    }
    callback();
}

void KesmarHelpDesk::CheckForNewMessages(std::function<void(bool)> callback) {
    const auto answered = [callback](const std::optional<std::vector<HelpDesk::Request>>& requests) {
        // A failed fetch answers false once more. When the fetch works but finds nothing new, no
        // second answer comes.
        if (!requests) return callback(false);
        const auto hasNewComment = [](const HelpDesk::Request& request) {
            // With 2 comments seen, a third is new. A request with no seen count on record is
            // compared with its own number, so it is never new.
            return HelpDesk::seenComments(request.id).value_or(request.comments) < request.comments;
        };
        if (std::ranges::any_of(*requests, hasNewComment)) callback(true);
    };
    const auto ask = [answered, callback] {
        HelpDesk::fetchRequests(answered);
        callback(false);
    };
    Kesmar::RunCoroutine(object(), Init(ask));
}

bool KesmarHelpDesk::IsHelpDeskOpen() const {
    return m_helpDeskInstance && (m_helpDeskInstance->ShowsButtonLayer() || m_helpDeskInstance->ShowsMainWindow());
}

void KesmarHelpDesk::ShowHelpCenter(bool) {
    // Switched off before Init, which may wait long, so the key does not reach the game meanwhile.
    InputManager::Instance()->DisableBackButton = true;
    Kesmar::RunCoroutine(object(), Init([this] { m_helpDeskInstance->ShowButtonLayer(); }));
}

void KesmarHelpDesk::OnUpdate() {
    // While the help desk is closing, a further press must not start CoClose again.
    if (m_closing || !m_helpDeskInstance || !Engine::Input::wentDown(Engine::Key::Back)) return;
    // One press closes one layer: the main window first, then the button layer and with it the
    // help desk.
    if (m_helpDeskInstance->ShowsMainWindow()) {
        m_helpDeskInstance->HideMainWindow();
    } else if (m_helpDeskInstance->ShowsButtonLayer()) {
        CloseHelpDeskMenu();
    }
}

void KesmarHelpDesk::CloseHelpDeskMenu() {
    if (m_helpDeskInstance) Kesmar::RunCoroutine(object(), CoClose());
}

// It takes a moment, so that the key which has closed the help desk does not reach the popup below too.
Task KesmarHelpDesk::CoClose() {
    m_closing = true;
    co_yield Co::Wait(HelpDeskClosingSeconds);
    // IsHelpDeskOpen stays true through the wait. The windows go before the game gets its back key
    // again.
    m_helpDeskInstance->Hide();
    InputManager::Instance()->DisableBackButton = false;
    m_closing = false;
}
