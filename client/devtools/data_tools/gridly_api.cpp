/*
 * Reads, writes and deletes the records of a view over HTTP, and translates them from and to JSON.
 * Each call builds its path, gives it to Send, and gets back a request whose status is the
 * expected one; anything else ends in an exception unless the caller's retry check asks for
 * another attempt. Answers with records pass through UnescapeUnicode before they are parsed.
 * GetFullView and PostRecords split large amounts into batches and report their progress between
 * them, which is also where they can be cancelled.
 */
#include "client/devtools/data_tools/gridly_api.h"

#include "base/disk.h"
#include "base/json_forms.h"
#include "base/text.h"
#include "client/framework/platform/www_utils.h"
#include "engine/log/log.h"
#include "engine/web/web_forms.h"

#include <algorithm>
#include <charconv>
#include <map>

using Engine::percentEncoded;
using Kesmar::UI::GridlyAPI;

// The JSON forms

void Base::CustomField<GridlyAPI::RawValue>::read(GridlyAPI::RawValue& value, JsonView json) {
    // The text is "null" by default, so it is emptied before the writer fills it.
    value.json.clear();
    JsonWriter writer(value.json);
    writeValue(json, writer);
}

void Base::CustomField<GridlyAPI::RawValue>::write(const GridlyAPI::RawValue& value, JsonWriter& json) {
    // The text is parsed again so that it goes in as JSON of its own kind; written as a text, the
    // number 5 would become "5" in quotes.
    writeValue(JsonDocument(value.json).root(), json);
}

// The position of a name is the number of its enum value, so both lists must keep the same order.
static constexpr std::string_view DependencyStatusNames[] = {"None", "unset", "upToDate", "outOfDate"};

// Null counts as "None". The index of the name found becomes the value: "upToDate" stands at 2 and
// gives UpToDate. A name that is not in the table fails the parsing.
void Base::CustomField<GridlyAPI::DependencyStatus>::read(GridlyAPI::DependencyStatus& value, JsonView json) {
    const auto name = std::ranges::find(DependencyStatusNames, json.isNull() ? "None" : json.text());
    if (name == std::end(DependencyStatusNames)) json.fail("is no dependency status");
    value = GridlyAPI::DependencyStatus(name - DependencyStatusNames);
}

void Base::CustomField<GridlyAPI::DependencyStatus>::write(const GridlyAPI::DependencyStatus& value, JsonWriter& json) {
    json.text(DependencyStatusNames[int(value)]);
}

namespace Kesmar::UI {

std::string GridlyAPI::FilteringQuery::ToString() const {
    // Base::toJson quotes and escapes the three parts, so a quote inside a value cannot end it
    // early. Column "a", operator "=" and value "b" give { "a": { "=": "b" } }.
    return "{ " + Base::toJson(columnId) + ": { " + Base::toJson(op) + ": " + Base::toJson(value) + " } }";
}

// Of the "\uXXXX" with which the text begins; 0 when it begins otherwise.
static char32_t EscapedUnit(std::string_view text) {
    if (text.size() < 6 || text[0] != '\\' || (text[1] != 'u' && text[1] != 'U')) return 0;
    unsigned unit = 0;
    // Parsing stops at the first character that is no hex digit, so the end is reached only when
    // all four are digits. An escaped zero gives 0 as well, and therefore stays as it is.
    return std::from_chars(text.data() + 2, text.data() + 6, unit, 16).ptr == text.data() + 6 ? unit : 0;
}

// Walks through the text and replaces the escapes that may stand as plain characters. The result
// is still JSON that has to be parsed, so control characters, quotes, backslashes and halves of
// surrogate pairs without their partner stay escaped. An escaped backslash is taken as a pair, so
// the "u0041" after it is not mistaken for an escape.
std::string GridlyAPI::UnescapeUnicode(std::string_view text) {
    const auto isHigh = [](char32_t unit) { return unit >= 0xD800 && unit < 0xDC00; };
    const auto isLow = [](char32_t unit) { return unit >= 0xDC00 && unit < 0xE000; };
    std::string plain;
    while (!text.empty()) {
        const char32_t unit = EscapedUnit(text);
        size_t length = text[0] == '\\' ? std::min<size_t>(2, text.size()) : 1; // what is escaped begins no escape
        // A character beyond 0xFFFF comes as two units, each giving ten bits: D83D and DE00 make
        // 0x10000 + 0xF400 + 0x200 = 0x1F600. Both escapes are used up together, hence the twelve
        // characters.
        if (isHigh(unit) && isLow(EscapedUnit(text.substr(6)))) {
            plain += Base::utf8(
                std::u32string(1, 0x10000 + ((unit - 0xD800) << 10) + (EscapedUnit(text.substr(6)) - 0xDC00)));
            length = 12;
        } else if (unit >= 0x20 && unit != '"' && unit != '\\' && !isHigh(unit) && !isLow(unit)) {
            plain += Base::utf8(std::u32string(1, unit));
            length = 6;
        } else {
            plain += text.substr(0, length);
        }
        text.remove_prefix(length);
    }
    return plain;
}

// Requests

std::string GridlyAPI::PostRecordsUrl(const std::string& viewId) {
    return "/views/" + percentEncoded(viewId) + "/records";
}

// Each part adds itself with a leading "&", and at the end the first one becomes "?". Columns a
// and b give "?columnIds=a,b"; the comma between them is not encoded, while the ids are. Without
// any part the plain path remains.
std::string GridlyAPI::GetViewUrl(const std::string& viewId, const Texts& columnIds, std::optional<Page> page,
                                  const std::optional<FilteringQuery>& filteringQuery) {
    std::string query;
    for (const std::string& id : columnIds) query += (query.empty() ? "&columnIds=" : ",") + percentEncoded(id);
    if (page) query += "&page=" + percentEncoded(Base::toJson(*page));
    if (filteringQuery) query += "&query=" + percentEncoded(filteringQuery->ToString());
    if (!query.empty()) query.front() = '?';
    return PostRecordsUrl(viewId) + query;
}

// Repeats the call until it succeeds or the retry check declines, and sets no limit of its own.
// Only the exact status named in the call counts as success. Without a retry check the first
// failure is thrown.
std::shared_ptr<Engine::WebRequest> GridlyAPI::Send(const Call& call, const CheckRetry& checkRetry) const {
    for (;;) {
        // A new request for each attempt, so nothing of a failed one is carried over.
        const auto request = std::make_shared<Engine::WebRequest>(call.method, m_baseUrl + call.path, call.body);
        request->setHeader("Authorization", "ApiKey " + m_apiKey);
        request->setHeader("Content-Type", call.contentType);
        WWWUtils::SendSync(*request);
        if (request->status() == call.success) return request;
        Engine::Log::error(request->answer());
        const std::string failure = std::string("GridlyAPI.") + call.operation + " failed: " + request->error();
        if (!checkRetry || !checkRetry(failure)) throw GridlyException(failure);
    }
}

// Parsed as an optional, so that an answer of null becomes an empty list. An answer that cannot be
// parsed is logged before the error goes on to the caller.
static GridlyAPI::Records RecordsOf(const Engine::WebRequest& request) {
    try {
        using MaybeRecords = std::optional<GridlyAPI::Records>;
        return Base::fromJson<MaybeRecords>(GridlyAPI::UnescapeUnicode(request.answer()))
            .value_or(GridlyAPI::Records());
    } catch (const Base::JsonError&) {
        Engine::Log::error(request.answer());
        throw;
    }
}

GridlyAPI::Records GridlyAPI::GetView(const std::string& viewId, const Texts& columnIds,
                                      std::optional<Page> page) const {
    return RecordsOf(*Send({"GetView", "GET", GetViewUrl(viewId, columnIds, page, {})}));
}

// Loads page after page, each beginning at the number of records received so far. The total is
// known only after the first answer, so -1 lets the loop start. With 2500 records the offsets are
// 0, 1000 and 2000.
std::optional<GridlyAPI::Records> GridlyAPI::GetFullView(const std::string& viewId, const Texts& columnIds,
                                                         const OnProgress& onProgress,
                                                         const std::optional<FilteringQuery>& filteringQuery) const {
    Records records;
    int total = -1;
    if (onProgress) onProgress(0);
    while (total < 0 || total > int(records.size())) {
        const Page page{int(records.size()), FULL_DOWNLOAD_BATCH_SIZE};
        const auto request = Send({"GetView", "GET", GetViewUrl(viewId, columnIds, page, filteringQuery)});
        Records received = RecordsOf(*request);
        // An empty page ends the loop even if the total promised more; otherwise the same offset
        // would be asked for forever.
        if (received.empty()) break;
        std::ranges::move(received, std::back_inserter(records));
        // Without a readable header the total is 0, so the first page is also the last, and its
        // progress is reported as 1.
        if (total < 0) total = Base::toNumber<int>(request->answerHeader("X-Total-Count")).value_or(0);
        if (onProgress && onProgress(total > 0 ? float(records.size()) / float(total) : 1)) return std::nullopt;
    }
    Engine::Log::info("Total strings downloaded: " + Base::toText(records.size()));
    return records;
}

// Sends 2500 records as 1000, 1000 and 500, reporting 0.4, 0.8 and 1. Cancelling stops before the
// next batch; those already sent stay with the service. The answer to the first report, 0, is
// ignored.
void GridlyAPI::PostRecords(const std::string& viewId, const Records& records, const OnProgress& onProgress,
                            const CheckRetry& checkRetry) const {
    if (onProgress) onProgress(0);
    for (size_t sent = 0; sent < records.size();) {
        const size_t count = std::min<size_t>(FULL_UPLOAD_BATCH_SIZE, records.size() - sent);
        // A copy, because PostRecordsBatch empties what it is given and the caller's records are
        // const.
        Records batch(records.data() + sent, records.data() + sent + count);
        PostRecordsBatch(viewId, batch, checkRetry);
        sent += count;
        if (onProgress && onProgress(float(sent) / float(records.size()))) return;
    }
}

void GridlyAPI::PostRecordsBatch(const std::string& viewId, Records& batch, const CheckRetry& checkRetry) const {
    Send({.operation = "PostRecordsBatch",
          .method = "POST",
          .path = PostRecordsUrl(viewId),
          .body = Base::toJson(batch),
          .success = 201},
         checkRetry);
    // Reached only after success; when Send throws, the batch still has its records.
    batch.clear();
}

void GridlyAPI::DeleteRecords(const std::string& viewId, const Texts& ids) const {
    const std::string body = Base::toJson(std::map<std::string, Texts>{{"ids", ids}});
    Send({.operation = "DeleteRecords",
          .method = "DELETE",
          .path = PostRecordsUrl(viewId),
          .body = body,
          .success = 204});
}

GridlyAPI::BinaryFileInfo GridlyAPI::PostBinaryFile(const std::string& viewId, const std::string& recordId,
                                                    const std::string& columnId, const std::string& fileName,
                                                    const std::string& filePath, const std::string& mimeType,
                                                    const CheckRetry& checkRetry) const {
    // Read once, before anything is sent, so each retry sends the same bytes.
    const auto bytes = Base::Disk::read(filePath);
    if (!bytes) throw std::runtime_error("Cannot read " + filePath);
    const auto form = Engine::MultipartBody::ofFile("file", fileName, mimeType, *bytes);
    const std::string path = "/views/" + percentEncoded(viewId) + "/files?recordId=" + percentEncoded(recordId) +
                             "&columnId=" + percentEncoded(columnId);
    // The content type comes from the form, since it must name the boundary that separates the
    // parts in these very bytes.
    const auto request = Send({"PostBinaryFile", "POST", path, form.bytes, form.contentType, 201}, checkRetry);
    return Base::fromJson<BinaryFileInfo>(request->answer());
}

} // namespace Kesmar::UI
