/*
 * Turns requests and cancellations, which arrive as signals, into notifications on the device. A
 * request is looked up in the configuration, filled with text and parked in PendingNotifications
 * under its internal id. When the game loses the focus or shuts down, the parked ones go to
 * Platform in order of delivery; when it comes back, what the device displays is dismissed.
 * Initialize must run first, as it makes Platform and connects the signals. The configuration and
 * the player's setting must both be on before anything is parked or handed over.
 */
#include "client/services/notifications/local_notification_manager.h"

#include "client/data/configuration/game_data.h"
#include "client/data/offline_meta_game_state.h"
#include "client/data/player.h"
#include "client/framework/localization/localizer.h"
#include "client/framework/signals/notification_events.h"
#include "client/framework/views/message_popup.h"
#include "client/framework/views/popup_host.h"
#include "client/services/analytics/analytics.h"
#include "client/services/notifications/android_notifications_platform.h"
#include "client/services/notifications/local_notification_popups.h"
#include "client/services/notifications/notifications_config.h"
#include "engine/loop/time.h"

#include <algorithm>
#include <stdexcept>

namespace GameNotifications {

namespace Log = Engine::Log;
using Dunmere::Player;
using Dunmere::GameEvents::Notifications::NotificationCancel;
using Dunmere::GameEvents::Notifications::NotificationRequest;
using Kesmar::UI::Localizer;

static constexpr const char* ProductName = "Emberwick City";

void LocalNotificationManager::Initialize(Dunmere::SystemDependencyManager& gate) {
    const GameNotificationChannel channel{DEFAULT_NOTIFICATION_CHANNEL_ID, DEFAULT_NOTIFICATION_CHANNEL_NAME,
                                          DEFAULT_NOTIFICATION_CHANNEL_DESC};
    // This connects the signals before the configuration is set; until then a request is logged as
    // an error and dropped. The gate is told last, when both are in place.
    Initialize(std::vector{channel});
    m_notificationsConfig = Dunmere::Data::GameData::Get()->notificationsConfig;
    gate.InitializeFinished();
}

void LocalNotificationManager::Initialize(const std::vector<GameNotificationChannel>& channels) {
    if (Initialized) throw std::logic_error("LocalNotificationManager already initialized.");
    Initialized = true;
    auto platform = std::make_unique<AndroidNotificationsPlatform>();
    // IGameNotificationsPlatform has no RegisterChannel, so the channels are registered while the
    // concrete type is still at hand. OnForegrounding uses Platform and must follow the move.
    for (const GameNotificationChannel& channel : channels) platform->RegisterChannel(channel);
    Platform = std::move(platform);
    OnForegrounding();
    Signals::Register<NotificationRequest, &LocalNotificationManager::OnNotificationRequested>(this);
    Signals::Register<NotificationCancel, &LocalNotificationManager::OnNotificationCancelled>(this);
    Log::info("LocalNotificationManager Initialized");
}

// Clearing Initialized turns later focus changes and scheduling into no-ops, and lets Initialize
// run again without throwing.
void LocalNotificationManager::disable() {
    Signals::Unregister<NotificationRequest, &LocalNotificationManager::OnNotificationRequested>(this);
    Signals::Unregister<NotificationCancel, &LocalNotificationManager::OnNotificationCancelled>(this);
    Initialized = false;
}

// The two switches, and the device's

static const ClientConfiguration::LocalNotificationConfig* ConfiguredNotifications() {
    // Null stands alike for no player, no master config and no notification section. The result
    // points into the master config, so use it at once.
    const auto player = Player::Instance();
    if (!player || !player->MasterConfig()) return nullptr;
    const auto& config = player->MasterConfig()->clientConfig.localNotificationConfig;
    return config ? &*config : nullptr;
}

bool LocalNotificationManager::IsEnabledInVelcor() {
    const auto* config = ConfiguredNotifications();
    return config && config->notificationsEnabled;
}

bool LocalNotificationManager::IsEnabledInSettings() {
    const auto player = Player::Instance();
    return player && player->HasData() && player->LocalData().localNotificationsEnabled;
}

// Needs an existing player. With trigger levels 12 and 20, level 12 gives 12 and level 13 gives
// NO_LEVEL.
int LocalNotificationManager::GetPermissionPopUpLevel(int levelFlowSagaLevelNumber) {
    if (Player::Instance()->LocalData().localNotificationsDontAskAgainEnabled || IsEnabled()) return NO_LEVEL;
    const auto* config = ConfiguredNotifications();
    return config && config->triggerLevels.Contains(levelFlowSagaLevelNumber) ? levelFlowSagaLevelNumber : NO_LEVEL;
}

// The callback comes last on each path. If the setting is on but the device denies, the
// confirmation popup is shown, and its closing stores what the platform then allows. Otherwise the
// platform is asked, and a refusal switches the setting off and delays the callback until the
// message popup is closed.
void LocalNotificationManager::EnsureDeviceState(std::function<void()> callback) {
    const auto setEnabled = [](bool isEnabled) {
        Player::Instance()->LocalData().localNotificationsEnabled = isEnabled;
    };
    if (!callback) callback = [] {};
    if (IsEnabledInSettings() && UserHasDeniedNotifications()) {
        LocalNotifications::LocalNotificationConfirmationPopup::Show()->onClose.push_back([setEnabled, callback] {
            setEnabled(Instance()->PlatformAuthorized());
            callback();
        });
        return;
    }
    Platform->AskForAuthorization([setEnabled, callback](bool isGranted) {
        setEnabled(isGranted);
        if (isGranted) return callback();
        MessagePopup::Show(MessagePopup::MessageType::CannotEnableLocalNotification)->onClose.push_back(callback);
    });
}

// Coming and going

void LocalNotificationManager::OnForegrounding() {
    Platform->OnForeground();
    Platform->DismissAllDisplayedNotifications();
}

void LocalNotificationManager::appFocused(bool focused) {
    if (!Initialized) return;
    if (focused) return OnForegrounding();
    Platform->OnBackground();
    // The device may still have some from before the player switched them off.
    if (!IsEnabledInSettings()) Platform->CancelAllScheduledNotifications();
    ScheduleAllPendingNotifications();
}

// What was handed over when the focus was lost has already left the map, so it is not scheduled
// twice.
void LocalNotificationManager::OnShutdown() {
    if (!Initialized) return;
    Platform->OnBackground();
    if (!IsEnabled()) Platform->CancelAllScheduledNotifications();
    ScheduleAllPendingNotifications();
}

// At 12:00:00, with a minimum of one minute, a notification due at 12:00:59 is dropped and one due
// at 12:01:00 goes to the device. With either switch off, the entries stay in the map.
void LocalNotificationManager::ScheduleAllPendingNotifications() {
    if (PendingNotifications.empty() || !IsEnabled()) return;
    Log::info("ScheduleAllPendingNotifications");
    const Base::Date earliest = Engine::Time::local() + MinimumNotificationTime;
    // Borrowed from the map, which must not change until the loop below is done.
    std::vector<IGameNotification*> coming;
    for (const auto& [id, pending] : PendingNotifications) {
        const auto& time = pending.Notification->DeliveryTime;
        if (time && *time >= earliest) coming.push_back(pending.Notification.get());
    }
    // The map is ordered by internal id, but badges must rise with the delivery time: those due at
    // 18:00, 13:00 and 15:00 get 3, 1 and 2.
    std::ranges::stable_sort(coming, {}, [](const IGameNotification* one) { return *one->DeliveryTime; });
    std::int32_t badgeNumber = 0;
    for (IGameNotification* notification : coming) {
        notification->BadgeNumber = ++badgeNumber;
        Platform->ScheduleNotification(*notification);
    }
    // Also removes those that were due too soon, and keeps the next loss of focus from scheduling
    // the same ones again.
    PendingNotifications.clear();
    Log::info("ScheduleAllPendingNotifications completed");
}

void LocalNotificationManager::CreateStartAnalytics() const {
    if (!Initialized || !m_notificationsConfig || !Platform->StartedFromNotification()) return;
    // The entry is found by the message text alone, so a text that matches no entry is not
    // reported.
    const auto* entry =
        m_notificationsConfig->GetNotificationDataFromMessage(Platform->GetStartedNotificationMessage());
    if (entry)
        Dunmere::Analytics::UiAction("open", entry->Id, entry->Message.Value, "game_opened_via_notification", "");
}

// Requests

void LocalNotificationManager::OnNotificationRequested(const NotificationRequestEvent& notificationRequest) {
    Log::info("Notification requested " + notificationRequest.NotificationId);
    if (!m_notificationsConfig) return Log::error("Missing NotificationsConfig, cannot schedule notification");
    if (!m_notificationsConfig->Data()) {
        return Log::error("Missing NotificationsConfig.Data, cannot schedule notification");
    }
    if (const auto pending = CreateNotification(notificationRequest)) ScheduleNotification(*pending, false);
}

std::optional<PendingNotification>
LocalNotificationManager::CreateNotification(const NotificationRequestEvent& request) const {
    const auto* entry = m_notificationsConfig->GetNotificationData(request.NotificationId);
    if (!entry) Log::warning("Tried to schedule non existing notification with id " + request.NotificationId);
    if (!entry || !entry->Enabled) return std::nullopt;
    if (!Initialized) throw std::logic_error("Must call Initialize() first.");

    const auto notification = Platform->CreateNotification(ProductName);
    // Overrides are used as they stand, while the configured texts are keys that go through the
    // Localizer.
    notification->InternalId = request.InternalIdOverride != 0 ? request.InternalIdOverride : entry->InternalId;
    notification->Title =
        request.TitleOverride.empty() ? Localizer::Localize(entry->Title.Value) : request.TitleOverride;
    notification->Body =
        request.MessageOverride.empty() ? Localizer::Localize(entry->Message.Value) : request.MessageOverride;
    notification->SmallIcon = "notification_icon_small";
    notification->LargeIcon = "notification_icon_large";
    notification->DeliveryTime = request.DeliveryTime;
    return PendingNotification(entry->Id, notification);
}

void LocalNotificationManager::ScheduleNotification(const PendingNotification& notification, bool forceSchedule) {
    if (!Initialized) return;
    if (!IsEnabled()) return Log::info("Unable to schedule notification, isEnabled = false");
    if (forceSchedule) return Platform->ScheduleNotification(*notification.Notification);
    // A later request with the same internal id replaces the earlier one: asked for at 12:30 and
    // then at 13:00, it waits for 13:00 only. CreateNotification has set the id, without which
    // value() would throw.
    PendingNotifications.insert_or_assign(notification.Notification->InternalId.value(), notification);
}

void LocalNotificationManager::OnNotificationCancelled(const NotificationCancelEvent& notificationCancel) {
    Log::info("LocalNotificationManager OnNotificationCancelled " + notificationCancel.NotificationId);
    CancelNotification(notificationCancel.NotificationId, notificationCancel.InternalNotificationId);
}

void LocalNotificationManager::CancelNotification(const std::string& notificationId,
                                                  std::int32_t internalNotificationId) {
    if (!Initialized) return Log::error("Unable to cancel notifications, Manager not initialized");
    const auto* entry = m_notificationsConfig ? m_notificationsConfig->GetNotificationData(notificationId) : nullptr;
    if (internalNotificationId != 0 || entry) {
        // An explicit number wins, even for an unknown notificationId. What was requested with an
        // InternalIdOverride needs that same number here, as 0 leads to the configured id.
        const std::int32_t id = internalNotificationId != 0 ? internalNotificationId : entry->InternalId;
        // It may have gone to the device at an earlier loss of focus or still be waiting here, so
        // both places are cleared.
        Platform->CancelNotification(id);
        PendingNotifications.erase(id);
    }
    Log::info("Cancelled Notification: " + notificationId + " (" + std::to_string(internalNotificationId) + ")");
}

void LocalNotificationManager::UpdateEnergyNotification() {
    constexpr const char* id = "EnergyFull";
    bool isFull = false;
    const Base::Date fullTime = Player::GetEnergyFullTime(isFull);
    if (isFull || Player::IsEnergyInfinite()) return Signals::Fire<NotificationCancel>(NotificationCancelEvent{id});
    // Only the remaining span is carried from the clock of State().Now() to the local one. Full at
    // 10:30 with Now() at 10:00 leaves 30 minutes, which at 12:00 local time gives 12:30.
    const Base::TimeSpan missing = fullTime - Player::Instance()->State().Now();
    Signals::Fire<NotificationRequest>(
        NotificationRequestEvent{.NotificationId = id, .DeliveryTime = Engine::Time::local() + missing});
}

void LocalNotificationManager::ScheduleTestNotification() {
    Log::info(std::string("ScheduleTestNotification IsEnabledInVelcor ") + (IsEnabledInVelcor() ? "True" : "False") +
              ", IsEnabledInSettings" + (IsEnabledInSettings() ? "True" : "False"));
    // Just above MinimumNotificationTime: requested at 12:00:00, it is due at 12:01:01 and is kept
    // if the focus is lost by 12:00:01, but dropped if that happens at 12:00:02.
    Signals::Fire<NotificationRequest>(NotificationRequestEvent{
        .NotificationId = "TestNotification", .DeliveryTime = Engine::Time::local() + 61 * Base::Second});
}

} // namespace GameNotifications
