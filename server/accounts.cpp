#include "server/accounts.h"

#include "base/json.h"
#include "base/pack/crypto.h"
#include "base/text.h"

#include <cstring>

namespace Server {

static std::string RandomHex(std::size_t bytes) { return Base::Pack::hex(Base::Pack::randomBytes(bytes)); }
static std::string DigestOf(std::string_view token) { return Base::Pack::hex(Base::Pack::sha256(token)); }

static std::string TokenIn(const Wire::Credential& credential) {
    if (credential.network == "facebook") return credential.text;
    const char* const member = credential.network == "google"            ? "accessToken"
                               : credential.network == "signinwithapple" ? "identityToken"
                                                                         : nullptr;
    if (!member) throw Refused(400, "Unknown network");
    try {
        const Base::JsonDocument document(credential.text);
        const Base::JsonView token = document.root().isObject() ? document.root()[member] : Base::JsonView();
        return token ? std::string(token.text()) : "";
    } catch (const Base::JsonError&) {
        return "";
    }
}

// The networks are stand-ins whose user id is the digest of the token: who knows only the id cannot sign in.
static std::string UserOf(const Wire::Credential& credential) {
    const std::string token = TokenIn(credential);
    if (token.empty()) throw Refused(400, "The credential holds no token");
    return DigestOf(token);
}

// Sessions

Wire::SessionGrant Accounts::Register() {
    const std::string player = RandomHex(16);
    m_database.Run("INSERT INTO players (id, customer) VALUES (?, ?)", {player, Base::upper(RandomHex(5))});
    return StartSession(player, NewRefreshToken(player));
}

Wire::SessionGrant Accounts::LogIn(const Wire::Credential& credential) {
    const auto player = m_database.Text("SELECT player FROM networks WHERE network = ? AND user = ?",
                                        {credential.network, UserOf(credential)});
    if (!player) throw Refused(404, "No player has linked this account", Refused::Reason::PlayerNotFound);
    return StartSession(*player, NewRefreshToken(*player));
}

Wire::SessionGrant Accounts::Restore(const std::string& refreshToken) {
    return StartSession(OwnerOf(refreshToken), refreshToken);
}

Wire::AccessGrant Accounts::Refresh(const std::string& refreshToken) { return GrantAccess(OwnerOf(refreshToken)); }

bool Accounts::Exists(const std::string& player) {
    return m_database.Number("SELECT 1 FROM players WHERE id = ?", {player}).has_value();
}

std::string Accounts::OwnerOf(const std::string& refreshToken) {
    const auto player = m_database.Text("SELECT player FROM refresh_tokens WHERE hash = ?", {DigestOf(refreshToken)});
    if (!player) throw Refused(404, "No player has this token", Refused::Reason::PlayerNotFound);
    if (!Exists(*player)) throw Refused(410, "The player has been erased", Refused::Reason::PlayerDeleted);
    return *player;
}

std::string Accounts::NewRefreshToken(const std::string& player) {
    std::string token = RandomHex(32);
    m_database.Run("INSERT INTO refresh_tokens VALUES (?, ?)", {DigestOf(token), player});
    return token;
}

Wire::AccessGrant Accounts::GrantAccess(const std::string& player) {
    const Wire::AccessGrant grant{RandomHex(32), std::int32_t(AccessLifetime.whole(Base::Second))};
    m_database.Run("DELETE FROM access_tokens WHERE expires < ?", {NowInSeconds()});
    m_database.Run("INSERT INTO access_tokens VALUES (?, ?, ?)",
                   {DigestOf(grant.accessToken), player, NowInSeconds() + grant.lifetime});
    return grant;
}

Wire::SessionGrant Accounts::StartSession(const std::string& player, std::string refreshToken) {
    std::uint64_t sessionId = 0;
    std::memcpy(&sessionId, Base::Pack::randomBytes(sizeof sessionId).data(), sizeof sessionId);
    return {GrantAccess(player), NetworksOf(player), player, CustomerOf(player), sessionId, std::move(refreshToken)};
}

std::string Accounts::BearerOf(const std::string& accessToken) {
    const auto player = m_database.Text("SELECT player FROM access_tokens WHERE hash = ? AND expires >= ?",
                                        {DigestOf(accessToken), NowInSeconds()});
    if (!player) throw Refused(401, "The access token is unknown or has expired");
    return *player;
}

std::string Accounts::PlayerOf(const std::string& accessToken) {
    std::string player = BearerOf(accessToken);
    if (!Exists(player)) throw Refused(401, "The player has been erased");
    return player;
}

std::string Accounts::CustomerOf(const std::string& player) {
    return m_database.Text("SELECT customer FROM players WHERE id = ?", {player}).value();
}

// Networks

Wire::LinkedNetworks Accounts::NetworksOf(const std::string& player) {
    Wire::LinkedNetworks linked;
    m_database.Each("SELECT network, user FROM networks WHERE player = ?", {player},
                    [&](const Database::Row& row) { linked.networks[row.Text(0)] = row.Text(1); });
    return linked;
}

Wire::LinkedNetworks Accounts::Link(const std::string& player, const Wire::Credential& credential) {
    const std::string user = UserOf(credential);
    const auto owner =
        m_database.Text("SELECT player FROM networks WHERE network = ? AND user = ?", {credential.network, user});
    if (owner && *owner != player) throw Refused(409, "The account belongs to another player");
    if (!owner &&
        !m_database.Run("INSERT OR IGNORE INTO networks VALUES (?, ?, ?)", {player, credential.network, user})) {
        throw Refused(460, "The player has linked another account of this network");
    }
    return NetworksOf(player);
}

void Accounts::Unlink(const std::string& player, const std::string& network) {
    if (!m_database.Run("DELETE FROM networks WHERE player = ? AND network = ?", {player, network})) {
        throw Refused(404, "The network is not linked", Refused::Reason::NotLinked);
    }
}

// Erasure

bool Accounts::ScheduleErasure(const std::string& customer) {
    return m_database.Run("UPDATE players SET erase_at = coalesce(erase_at, ?) WHERE customer = ?",
                          {NowInSeconds() + ErasureDelay.whole(Base::Second), Base::upper(customer)}) > 0;
}

Wire::ErasureState Accounts::ErasureOf(const std::string& player) {
    const auto time = m_database.Number("SELECT coalesce(erase_at, 0) FROM players WHERE id = ?", {player});
    return {.isErased = !time, .scheduledFor = time.value_or(0)};
}

void Accounts::CancelErasure(const std::string& player) {
    if (!m_database.Run("UPDATE players SET erase_at = NULL WHERE id = ?", {player})) {
        throw Refused(409, Wire::CancelErasure::TooLate);
    }
}

void Accounts::EraseDue() { m_database.Run("DELETE FROM players WHERE erase_at <= ?", {NowInSeconds()}); }

} // namespace Server
