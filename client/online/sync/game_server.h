#pragma once

#include "base/date.h"
#include "client/common.h"
#include "client/framework/components/singleton_behaviour.h"
#include "client/online/sync/server_request.h"
#include "core/meta/state/player_profile.h"

#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace Core::GameShared {
struct MetaGameOperation;
}

namespace Dunmere {

namespace Network::Data {
struct LoginResponse;
}

// The game server, as the client sees it: its requests, whether the player is logged in to it, and its clock.
// In Offline every request ends with Error.
class GameServer : public Kesmar::SingletonBehaviour<GameServer, Kesmar::SingletonScopeGame> {
public:
    using Operations = std::vector<std::shared_ptr<Core::GameShared::MetaGameOperation>>;
    // There is an answer exactly when the status is Success.
    using Answer = std::shared_ptr<const Network::Data::LoginResponse>;
    using AnswerCallback = std::function<void(ServerRequestStatus, Answer)>;
    using ProfileCallback =
        std::function<void(ServerRequestStatus, std::shared_ptr<const Core::GameShared::PlayerProfile>)>;

    static bool IsLoggedIn() { return IsInstantiated() && Instance()->m_isLoggedIn; }

    // The offset leads from the device's clock to the server's. Times are converted only after a login of this run.
    static bool ServerTimeReceived() { return IsInstantiated() && Instance()->m_serverTimeReceived; }
    static Base::TimeSpan ServerTimeOffset();
    static Base::Date ServerToLocalTime(Base::Date time);
    static Base::Date LocalToServerTime(Base::Date time);
    static Base::Date Now();

    // Tells later on whether the save that is loaded now is still loaded, and the session is not another account's.
    // Only so long may its operations be sent, or an answer be merged into it.
    static std::function<bool()> WatchLoadedSave();

    void OnAwake() override { LoadServerTimeOffset(); }
    void ResetSystem();

    // The operations are the queue of the loaded save. A quiet request shows no popup.
    Running Login(AnswerCallback callback, const Operations& operations, bool isQuiet);
    Running ApplyOperations(AnswerCallback callback, const Operations& operations, bool isQuiet);
    Running Wallet(AnswerCallback callback, const Operations& operations, bool isQuiet);

    // Of the session's account, whatever save is loaded.
    Running Profile(ProfileCallback callback, std::string jsonObject, bool isQuiet);
    Running GetProfile(ProfileCallback callback, bool isQuiet);

    static void PrintRequests();

private:
    Running SendOperations(const char* path, AnswerCallback callback, const Operations& operations, bool isQuiet);
    Running SendProfile(Kesmar::Networking::ServerRequestMethod method, ProfileCallback callback, std::string body,
                        bool isQuiet);
    void LoggedIn(const Network::Data::LoginResponse& answer);
    void LoadServerTimeOffset();

    bool m_isLoggedIn = false;
    bool m_serverTimeReceived = false;
    Base::TimeSpan m_serverTimeOffset;

    BOOST_DESCRIBE_CLASS(GameServer, (Kesmar::Behaviour), (), (), ())
};

} // namespace Dunmere
