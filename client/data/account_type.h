#pragma once

#include "base/describe.h"

namespace Dunmere {

// With what the player has signed in.
enum class AccountType : int { None = 0, Facebook = 1, Apple = 2, Google = 3 };
BOOST_DESCRIBE_ENUM(AccountType, None, Facebook, Apple, Google)

// How a sign-in to a network has ended.
enum class NetworkProviderManagerResult : int { None = 0, Success = 1, Error = 2, Canceled = 3 };
BOOST_DESCRIBE_ENUM(NetworkProviderManagerResult, None, Success, Error, Canceled)

// Why a session restarts.
enum class AccountAction : int { None = 0, ConnectNetwork = 1, Disconnect = 2 };
BOOST_DESCRIBE_ENUM(AccountAction, None, ConnectNetwork, Disconnect)

} // namespace Dunmere
