#pragma once

#include "client/data/account_type.h"
#include "client/data/billing.h"
#include "client/framework/components/singleton_behaviour.h"

#include <cstdint>
#include <string>

namespace Dunmere {

struct RollbackData;

// Owns the session with the backend and its services.
//
// TODO(first version): there is no session, and nothing initialises the billing.
class SessionManager : public Kesmar::SingletonBehaviour<SessionManager, Kesmar::SingletonScopeGame> {
public:
    using RollbackData = Dunmere::RollbackData;

    bool HasPlayer() const { return false; }
    std::string GetAccountID() const { return {}; }
    std::string GetCustomerID() const { return {}; }
    std::string GetRefreshToken() const { return {}; }
    bool IsLinkedWithFacebook() const { return false; }
    Dunmere::AccountType AccountType() const { return Dunmere::AccountType::None; }
    void SetProfileField(const std::string& /*name*/, std::int64_t /*value*/) {}

    Velcor::Billing& Billing() { return m_billing; }
    bool IsBillingInitialized() const { return m_billing.IsInitialized(); }

private:
    Velcor::Billing m_billing;

    BOOST_DESCRIBE_CLASS(SessionManager, (Kesmar::Behaviour), (), (), ())
};

} // namespace Dunmere
