#pragma once

#include "client/data/billing.h"
#include "client/framework/components/singleton_behaviour.h"

namespace Dunmere {

// Owns the session with the backend and its services.
//
// TODO(first version): there is no session, and nothing initialises the billing.
class SessionManager : public Kesmar::SingletonBehaviour<SessionManager, Kesmar::SingletonScopeGame> {
public:
    Velcor::Billing& Billing() { return m_billing; }
    bool IsBillingInitialized() const { return m_billing.IsInitialized(); }

private:
    Velcor::Billing m_billing;

    BOOST_DESCRIBE_CLASS(SessionManager, (Kesmar::Behaviour), (), (), ())
};

} // namespace Dunmere
