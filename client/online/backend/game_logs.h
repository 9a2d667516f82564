/*
 * Declares the service that posts pieces of text or binary data as one log report. An Item encodes
 * its bytes when it is built, and Post sends a list of them and reports through one of its two
 * callbacks.
 */
#pragma once

#include "client/online/backend/async_service.h"
#include "core/wire/reports.h"

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace Velcor {

// Uploads log files for a developer to read.
class GameLogs : public SessionService {
public:
    enum class ErrorCode : std::int32_t { NetworkError = 0, OtherError = 1 };
    // Adds no fields, so Post can copy items into a PostLog as plain LogItems.
    struct Item : Core::Wire::LogItem {
        Item(std::string itemDescription, std::string name, std::string type, std::string_view bytes);
    };
    using SuccessCallback = std::function<void(std::int64_t id)>;
    using ErrorCallback = std::function<void(ErrorCode, const std::string& message)>;

    explicit GameLogs(const std::shared_ptr<Session>& session) : SessionService("Velcor.GameLogs", session) {}

    void Post(const std::string& description, const std::vector<Item>& items, SuccessCallback success,
              ErrorCallback error);
};
BOOST_DESCRIBE_ENUM(GameLogs::ErrorCode, NetworkError, OtherError)

} // namespace Velcor
