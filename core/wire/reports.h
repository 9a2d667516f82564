/*
 * Describes two kinds of upload: analytics events, which go out in batches and are answered with a
 * bare Done, and logs, whose answer is the id of the stored log.
 */
#pragma once

#include "core/wire/backend.h"

#include <cstdint>
#include <string>
#include <vector>

namespace Core::Wire {

struct AnalyticsEvent {
    std::string id; // random; an event that is posted twice is kept once
    std::string name;
    std::int64_t time = 0; // in milliseconds since 1970
    std::uint64_t session = 0;
    Texts parameters;
};
BOOST_DESCRIBE_STRUCT(AnalyticsEvent, (), (id, name, time, session, parameters))

struct PostEvents {
    static constexpr const char* Path = "/backend/analytics";
    using Answer = Done;
    // As events are told apart by their ids, a batch whose answer got lost can be posted again
    // whole.
    std::vector<AnalyticsEvent> events;
};
BOOST_DESCRIBE_STRUCT(PostEvents, (), (events))

struct LogItem {
    std::string description;
    std::string fileName;
    std::string contentType;
    // Lets any bytes stand in JSON text, at the price of a third more length: 300 bytes become 400
    // characters.
    std::string content; // in Base64
};
BOOST_DESCRIBE_STRUCT(LogItem, (), (description, fileName, contentType, content))

struct StoredLog {
    std::int64_t id = 0; // from 1
};
BOOST_DESCRIBE_STRUCT(StoredLog, (), (id))

struct PostLog {
    static constexpr const char* Path = "/backend/gamelogs";
    using Answer = StoredLog;
    std::string description;
    std::vector<LogItem> logItems;
};
BOOST_DESCRIBE_STRUCT(PostLog, (), (description, logItems))

} // namespace Core::Wire
