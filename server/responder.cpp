/*
 * Turns requests into answers. Respond cuts the query off the path, erases the accounts that are
 * due, and runs Route in a transaction; Route looks for a handler by method and path, then for a
 * file, a page or a stored log. Handlers made by Add check access and parse the body before they
 * call one of the server's parts, while those for the game server's paths do so themselves.
 * Refusals travel as exceptions up to Respond, which makes answers of them. Nothing here locks, so
 * requests must come one at a time, as the listener sends them.
 */
#include "server/responder.h"

#include "base/fields.h"
#include "base/pack/crypto.h"
#include "base/text.h"
#include "server/accounts.h"
#include "server/consents.h"
#include "server/delivery.h"
#include "server/games.h"
#include "server/inbox.h"
#include "server/live_events.h"
#include "server/reports.h"
#include "server/shop.h"

#include <algorithm>
#include <map>
#include <type_traits>

namespace Server {

// The server's parts, and which of them answers at which path.
class Responder::Routes {
public:
    explicit Routes(Options given);

    Answer Respond(const Request& request);

    // From here on the order of the members matters: they are initialized from top to bottom, and
    // later ones use earlier ones. The database needs the options, the games need the shop, and
    // the inbox needs the games.
    const Options options;
    const ServedFolder data{options.dataFolder}, pages{options.dataFolder + "/pages"};
    Database database = Database::OpenOrReplace(options.stateFolder, options.log);
    Accounts accounts{database};
    Consents consents{database, data};
    Delivery delivery{options.deliveredFolder};
    LiveEvents events{database, data};
    Shop shop{database, data};
    Games games{{database, accounts, delivery, events, shop}, options.allowsCheats, options.log};
    Inbox inbox{database, games, delivery, data, pages};
    Reports reports{database};

private:
    // What Add demands before a handler runs. SignedByClient checks the signature of the body and
    // names no player; the last two find the player by the access token, through PlayerOf or
    // BearerOf.
    enum class Access { Anybody, SignedByClient, Player, AlsoErasedPlayer };

    // Who has sent a request, and to which address.
    struct Caller {
        // Empty for Anybody and SignedByClient, so handlers with such access must not use it.
        std::string player;
        // Refers into the request, so a Caller must not be kept beyond it.
        const std::string& origin;
    };

    template<class Asked, class Handler> void Add(Access access, Handler handler);
    void AddAccountRoutes();
    void AddServiceRoutes();
    void AddGameRoutes();
    Answer Route(const Request& request, const std::string& path);
    Answer Page(const std::string& name, const std::string& target) const;
    std::string Signature(const std::string& path, const std::string& body) const;

    std::map<std::string, std::function<Answer(const Request&)>> m_handlers; // by method and path
    std::uint64_t m_requestCount = 0;
};

template<class Record> static Answer AsJson(const Record& record) { return {.body = Base::toJson(record)}; }
static Answer AsText(std::string text) { return {200, "text/plain; charset=utf-8", std::move(text)}; }

// Turns a name that the folder cannot read into a 404, so callers need not test for it.
static Answer AsFile(const ServedFolder& folder, const std::string& name) {
    auto file = folder.Read(name);
    if (!file) throw Refused(404, "There is no such file");
    return {200, MediaTypeOf(name), std::move(file->bytes)};
}

// After("/a/", "/a/b") is "b". A text equal to the beginning gives an empty string, which is not
// the same as none.
static std::optional<std::string> After(const std::string& beginning, const std::string& text) {
    return text.starts_with(beginning) ? std::optional(text.substr(beginning.size())) : std::nullopt;
}

// Errors quote what clients have sent: a line of the log is one line, and has no word for a terminal.
static Options WithPlainLog(Options options) {
    options.log = [log = std::move(options.log)](const std::string& line) {
        // Works on code points, not bytes: the cut at 1000 cannot split a character, and the bytes
        // from 128 to 159 inside UTF-8 sequences are not taken for control codes. A line break
        // becomes "?".
        std::u32string text = Base::codePoints(line).substr(0, 1000);
        std::ranges::replace_if(
            text, [](char32_t code) { return code < ' ' || (code >= 127 && code < 160); }, U'?');
        log(Base::utf8(text));
    };
    return options;
}

// The handlers capture this and use the parts only when called; the parts are complete before the
// first handler is added.
Responder::Routes::Routes(Options given) : options(WithPlainLog(std::move(given))) {
    AddAccountRoutes();
    AddServiceRoutes();
    AddGameRoutes();
}

// Serves both directions: Add compares a request's signature with it, and the configuration is
// sent with one. As the path goes in before the body, the same body is signed differently at
// another path.
std::string Responder::Routes::Signature(const std::string& path, const std::string& body) const {
    return Base::Pack::hex(Base::Pack::hmacSha256(options.clientSecret, path + body));
}

// Access is checked first, then the body is parsed, then the client id compared, and only then
// does the handler run. Adding a second handler for the same path would replace the first.
template<class Asked, class Handler> void Responder::Routes::Add(Access access, Handler handler) {
    m_handlers[std::string("POST ") + Asked::Path] = [this, access, handler](const Request& request) {
        // The signature covers the body exactly as received, so it is checked before parsing; JSON
        // written anew could differ in its bytes.
        if (access == Access::SignedByClient &&
            !Base::Pack::equalInConstantTime(request.signature, Signature(Asked::Path, request.body))) {
            throw Refused(403, "The signature does not match");
        }
        const Caller caller{access == Access::Player             ? accounts.PlayerOf(request.accessToken)
                            : access == Access::AlsoErasedPlayer ? accounts.BearerOf(request.accessToken)
                                                                 : "",
                            request.origin};
        const Asked asked = Base::fromJson<Asked>(request.body);
        // Only request types that have a clientId are compared; for the others this block is not
        // compiled.
        if constexpr (requires { asked.clientId; }) {
            if (asked.clientId != options.clientId) throw Refused(403, "The client is unknown");
        }
        // A request whose Answer is Done has a handler that returns nothing of use, so a fixed
        // record is sent once it has run without throwing.
        if constexpr (std::is_same_v<typename Asked::Answer, Wire::Done>) {
            handler(caller, asked);
            return AsJson(Wire::Done());
        } else {
            return AsJson<typename Asked::Answer>(handler(caller, asked));
        }
    };
}

// Registering and logging in happen without an access token, hence the client's signature;
// restoring and refreshing carry a refresh token in the body. The other routes take the player
// from the access token and not from the body, so a request acts on its sender's account.
void Responder::Routes::AddAccountRoutes() {
    using enum Access;
    Add<Wire::Register>(SignedByClient, [this](auto&, auto&) { return accounts.Register(); });
    Add<Wire::LogIn>(SignedByClient, [this](auto&, auto& asked) { return accounts.LogIn(asked.credential); });
    Add<Wire::Restore>(Anybody, [this](auto&, auto& asked) { return accounts.Restore(asked.refreshToken); });
    Add<Wire::Refresh>(Anybody, [this](auto&, auto& asked) { return accounts.Refresh(asked.refreshToken); });
    Add<Wire::Link>(Player, [this](auto& by, auto& asked) { return accounts.Link(by.player, asked.credential); });
    Add<Wire::Unlink>(Player, [this](auto& by, auto& asked) { accounts.Unlink(by.player, asked.network); });
    Add<Wire::GetErasure>(AlsoErasedPlayer, [this](auto& by, auto&) { return accounts.ErasureOf(by.player); });
    Add<Wire::CancelErasure>(AlsoErasedPlayer, [this](auto& by, auto&) { accounts.CancelErasure(by.player); });
    Add<Wire::GetConsents>(Player,
                           [this](auto& by, auto& asked) { return consents.List(by.player, asked.locale, by.origin); });
    Add<Wire::AnswerConsent>(Player, [this](auto& by, auto& asked) { consents.Answer(by.player, asked); });
}

void Responder::Routes::AddServiceRoutes() {
    using enum Access;
    Add<Wire::GetConfiguration>(Player, [this](auto&, auto&) {
        // The signature is made over the encoded text, just as it is sent, so whoever checks it
        // must do so before decoding.
        const std::string text = Base::Pack::urlSafeBase64(delivery.ConfigurationText());
        return Wire::SignedConfiguration{text, Signature(Wire::GetConfiguration::Path, text)};
    });
    Add<Wire::DescribeAssets>(Player,
                              [this](auto& by, auto& asked) { return delivery.Describe(asked.names, by.origin); });
    Add<Wire::ListAssets>(Player, [this](auto&, auto&) {
        const auto names = delivery.Folder().Names();
        return Wire::AssetNames{std::vector<std::string>(names.begin(), names.end())};
    });

    Add<Wire::GetCatalogue>(Player, [this](auto&, auto&) { return shop.Catalogue(); });
    Add<Wire::GetWallet>(Player, [this](auto& by, auto&) { return shop.WalletOf(by.player); });
    Add<Wire::Purchase>(Player, [this](auto& by, auto& asked) { return shop.Purchase(by.player, asked); });
    Add<Wire::Consume>(Player, [this](auto& by, auto& asked) { return shop.Consume(by.player, asked.purchaseId); });

    Add<Wire::GetMail>(Player, [this](auto& by, auto& asked) { return inbox.Fetch(by.player, asked, by.origin); });
    Add<Wire::MarkRead>(Player, [this](auto& by, auto& asked) { inbox.MarkRead(by.player, asked); });
    Add<Wire::ClaimGifts>(Player, [this](auto& by, auto& asked) { inbox.Claim(by.player, asked); });
    Add<Wire::ReportView>(Player, [this](const Caller& by, const Wire::ReportView& mail) {
        // The id is built from the letter's id, so a repeated report has the same one, and
        // AddEvents inserts with OR IGNORE.
        reports.AddEvents(by.player, {{.id = "viewed " + mail.id,
                                       .name = "message_viewed",
                                       .time = NowInMilliseconds(),
                                       .parameters = {{"id", mail.id}, {"name", mail.name}, {"feed", mail.feed}}}});
    });

    Add<Wire::PostEvents>(Player, [this](auto& by, auto& asked) { reports.AddEvents(by.player, asked.events); });
    Add<Wire::PostLog>(Player, [this](auto& by, auto& asked) { return reports.AddLog(by.player, asked); });
}

void Responder::Routes::AddGameRoutes() {
    namespace Path = Wire::GameServerPath;
    // Returns a reference to the entry, creating it if need be. A std::map keeps references valid
    // while entries are added, which the double assignment below relies on.
    const auto at = [this](const std::string& method, const char* path) -> auto& {
        return m_handlers[method + " " + Path::Root + "/" + path];
    };
    const auto synchronize = [this](bool asksForWallet) {
        // The flag is captured by value, since the handler runs long after synchronize has
        // returned.
        return [this, asksForWallet](const Request& request) {
            const std::string player = accounts.PlayerOf(request.accessToken);
            const Base::JsonDocument body(request.body);
            // A body that is no object, such as a bare list, gives an empty view and so the same
            // 400 as missing operations. An empty list of operations is accepted.
            const Base::JsonView operations = body.root().isObject() ? body.root()["operations"] : Base::JsonView();
            if (!operations || !operations.isList()) throw Refused(400, "The operations are missing");
            if (asksForWallet) shop.AskForWallet(player);
            return AsJson(games.Synchronize(player, body.root()));
        };
    };
    at("POST", Path::Login) = at("POST", Path::Apply) = synchronize(false);
    at("POST", Path::Wallet) = synchronize(true);
    // The one route here that asks for no token.
    at("GET", Path::Ping) = [](const Request&) { return AsText("ok"); };
    at("GET", Path::Profile) = [this](const Request& request) {
        return AsJson(games.Profile(accounts.PlayerOf(request.accessToken)));
    };
    at("POST", Path::Profile) = [this](const Request& request) {
        const std::string player = accounts.PlayerOf(request.accessToken);
        // The parsed document is a temporary that lives until the whole expression is done, so its
        // root can be used throughout ChangeProfile.
        return AsJson(games.ChangeProfile(player, Base::JsonDocument(request.body).root()));
    };
}

// "terms?locale=de-DE" is the file "terms.de.html".
Answer Responder::Routes::Page(const std::string& name, const std::string& target) const {
    // A name with a dot is complete, such as that of a picture, and gets neither language nor
    // ending.
    if (name.find('.') != name.npos) return AsFile(pages, name);
    constexpr std::string_view Key = "?locale=";
    const std::size_t at = target.find(Key);
    // Two characters after the key are enough: "de-DE" gives "de". Without the key the language is
    // empty, no such page is found, and the fallback is used.
    const std::string language = at == target.npos ? "" : LanguageOf(target.substr(at + Key.size(), 2));
    const bool isTranslated = pages.Names().contains(name + "." + language + ".html");
    return AsFile(pages, name + "." + (isTranslated ? language : FallbackLanguage) + ".html");
}

// Handlers match the whole path and come first; the rest match by its beginning and answer only
// GET.
Answer Responder::Routes::Route(const Request& request, const std::string& path) {
    if (const auto handler = m_handlers.find(request.method + " " + path); handler != m_handlers.end()) {
        return handler->second(request);
    }
    if (request.method == "GET") {
        if (const auto name = After(Wire::FilesPath, path)) return AsFile(delivery.Folder(), *name);
        if (const auto name = After(Wire::PagesPath, path)) return Page(*name, request.target);
        if (const auto id = After("/dashboard/apps/" + options.clientId + "/tools/gamelogs/", path)) {
            // An id that is not a number is looked up as 0. Where no log is found, control falls
            // through to the 404 below.
            if (auto text = reports.LogText(Base::toNumber<std::int64_t>(*id).value_or(0))) return AsText(*text);
        }
    }
    throw Refused(404, "Nothing is at this address");
}

Answer Responder::Routes::Respond(const Request& request) {
    // Without a "?" find returns npos, and substr then keeps the whole target.
    const std::string path = request.target.substr(0, request.target.find('?'));
    const std::string requestId = std::to_string(++m_requestCount);
    const auto refuse = [&](const Refused& why) {
        // The game server's paths have their own form of error, with the request's number and
        // path; elsewhere the reason is sent along with the message.
        Answer answer = path.starts_with(Wire::GameServerPath::Root)
                            ? AsJson(Dunmere::Networking::ErrorResponse{why.status, why.what(), requestId, path})
                            : AsJson(Wire::Refusal{.reason = why.reason, .message = why.what()});
        answer.status = why.status;
        return answer;
    };
    try {
        Answer answer;
        database.Transaction([&] { accounts.EraseDue(); }); // by itself, so that a refusal does not undo it
        // Handlers throw to refuse, and the exception leaves the transaction before it can be
        // committed, so a handler that fails midway keeps none of its changes in the database.
        database.Transaction([&] { answer = Route(request, path); });
        return answer;
    } catch (const Refused& why) {
        return refuse(why);
    } catch (const Base::JsonError&) { // its text may quote a token
        return refuse({400, "The request is malformed"});
    } catch (const std::exception& error) {
        // The details go only to the log. The number is the one that a client of the game server's
        // paths receives, which helps to match the two.
        options.log("Request " + requestId + " has failed: " + error.what());
        return refuse({500, "The server has failed"});
    }
}

Responder::Responder(Options options) : m_routes(std::make_unique<Routes>(std::move(options))) {}
// Defined here, where Routes is a complete type, because unique_ptr must be able to delete it.
Responder::~Responder() = default;

Answer Responder::Respond(const Request& request) { return m_routes->Respond(request); }

// This and the methods below bypass Respond, and with it the transaction and the erasure of due
// accounts.
bool Responder::ScheduleErasure(const std::string& customer) { return m_routes->accounts.ScheduleErasure(customer); }

std::optional<Core::GameShared::IMetaGameSyncedSaveData> Responder::StateOf(const std::string& player) {
    const auto game = m_routes->games.Find(player);
    // Gives a copy of the state, or none when no game is found for the player.
    return game ? std::optional(game->state) : std::nullopt;
}

std::vector<Wire::AnalyticsEvent> Responder::AnalyticsEvents() { return m_routes->reports.Events(); }

} // namespace Server
