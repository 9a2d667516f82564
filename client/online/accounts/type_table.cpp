/*
 * Gathers the account popups, the sign-in managers and crash reporting into one table of engine
 * types.
 */
#include "client/type_table.h"

#include "client/online/accounts/account_conflict_popup.h"
#include "client/online/accounts/account_disconnect_popup.h"
#include "client/online/accounts/account_login_popup.h"
#include "client/online/accounts/apple_sign_in_manager.h"
#include "client/online/accounts/consent_popup.h"
#include "client/online/accounts/crash_reporting.h"
#include "client/online/accounts/facebook_manager.h"
#include "client/online/accounts/google_sign_in_manager.h"

// A new entry needs its class's header above. A constant at namespace scope is private to its file
// unless declared `extern` first, so sharing the table depends on the declaration in the included
// header.
const Engine::Types accountsTypes = {
    Engine::type<Dunmere::AccountConflictConfirmPopup>(),
    Engine::type<Dunmere::AccountConflictPopup>(),
    Engine::type<Dunmere::AccountDisconnectPopup>(),
    Engine::type<Dunmere::AccountLoginInfoPopup>(),
    Engine::type<Dunmere::AccountLoginPopup>(),
    Engine::type<Dunmere::AppleSignInManager>(),
    Engine::type<Dunmere::ConsentPopup>(),
    Engine::type<Dunmere::CrashReporting>(),
    Engine::type<Dunmere::Facebook::FacebookManager>(),
    Engine::type<Highfold::GoogleSignInManager>(),
};
