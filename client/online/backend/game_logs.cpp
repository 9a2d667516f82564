/*
 * Sends a report of described items to the backend and hands back the id under which it was
 * stored, or an error split into network and other.
 */
#include "client/online/backend/game_logs.h"

#include "base/pack/crypto.h"

namespace Velcor {

GameLogs::Item::Item(std::string itemDescription, std::string name, std::string type, std::string_view bytes)
    : LogItem{std::move(itemDescription), std::move(name), std::move(type), Base::Pack::base64(bytes)} {}

void GameLogs::Post(const std::string& description, const std::vector<Item>& items, SuccessCallback success,
                    ErrorCallback error) {
    using enum ErrorCode;
    Require(success, error);
    Call(
        Core::Wire::PostLog{description, {items.begin(), items.end()}},
        [success, error](const Core::Wire::StoredLog& log) {
            // An id of 0 or less counts as an answer without one.
            log.id > 0 ? success(log.id) : error(OtherError, RequestFailure::Unreadable("no id").message);
        },
        [error](const RequestFailure& why) { error(why.IsNetwork() ? NetworkError : OtherError, why.message); });
}

} // namespace Velcor
