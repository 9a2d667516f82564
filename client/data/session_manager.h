#pragma once

#include "client/data/account_type.h"
#include "client/framework/components/singleton_behaviour.h"

#include <cstdint>
#include <memory>
#include <string>

namespace Velcor {
class Billing;
class Session;
} // namespace Velcor

namespace Dunmere {

struct RollbackData;

// Owns the session with the backend and its services.
//
// TODO(first version): there is no session, and billing only when it is given one that is initialised.
class SessionManager : public Kesmar::SingletonBehaviour<SessionManager, Kesmar::SingletonScopeGame> {
public:
    using RollbackData = Dunmere::RollbackData;

    Velcor::Session* Session() const { return nullptr; }
    bool HasPlayer() const { return false; }
    std::string GetAccountID() const { return {}; }
    std::string GetCustomerID() const { return {}; }
    std::string GetRefreshToken() const { return {}; }
    bool IsLinkedWithFacebook() const { return false; }
    Dunmere::AccountType AccountType() const { return Dunmere::AccountType::None; }
    void SetProfileField(const std::string& /*name*/, std::int64_t /*value*/) {}

    const std::shared_ptr<Velcor::Billing>& Billing() const { return m_billing; }
    void SetBilling(std::shared_ptr<Velcor::Billing> billing) { m_billing = std::move(billing); }
    bool IsBillingInitialized() const { return m_billing != nullptr; }

private:
    std::shared_ptr<Velcor::Billing> m_billing;

    BOOST_DESCRIBE_CLASS(SessionManager, (Kesmar::Behaviour), (), (), ())
};

} // namespace Dunmere
