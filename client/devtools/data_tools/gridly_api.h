/*
 * Describes the records that travel as JSON and the calls that carry them. The value of a cell
 * stays JSON text until GetValue asks for a type, so one list can hold cells of different kinds.
 * The calls that reach the service end in Send, which knows the address and the key; these are
 * constant, so no call depends on an earlier one.
 */
#pragma once

#include "base/fields.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {
// Declared only, as a shared_ptr in a signature does not need the whole type; who includes this
// header is spared the web headers.
class WebRequest;
}

namespace Kesmar::UI {

// The client of a service that keeps tables of translations: a view has a record for each key, with a cell for each
// locale. Every call waits for the service. A refusal is a `GridlyException`, an answer that is no JSON a `JsonError`.
class GridlyAPI {
public:
    // The numbers are indexes into the table of names in the source file, so a new value needs its
    // name at the same place there.
    enum class DependencyStatus : int { None = 0, Unset = 1, UpToDate = 2, OutOfDate = 3 };

    struct RawValue { // any JSON
        std::string json = "null";
        // Compares the texts and not their meaning: 1 and 1.0 are different, and so are two
        // objects that differ in blanks.
        bool operator==(const RawValue&) const = default;
    };

    struct Cell {
        std::string columnId;
        RawValue value;
        // Optional, so that no list at all can be told from an empty one.
        std::optional<std::vector<std::string>> referencedIds;
        DependencyStatus dependencyStatus = DependencyStatus::None;

        Cell() = default;
        // Turns the content into JSON at once: the text Hi is kept with its quotes, as "Hi". The
        // referenced ids stay unset.
        template<class T> Cell(std::string column, const T& content, DependencyStatus status = DependencyStatus::None)
            : columnId(std::move(column)), value{Base::toJson(content)}, dependencyStatus(status) {}

        // None for null; a value of another kind is a `JsonError`.
        template<class T> std::optional<T> GetValue() const { return Base::fromJson<std::optional<T>>(value.json); }
        template<class T> std::optional<std::vector<T>> GetArray() const { return GetValue<std::vector<T>>(); }
    };
    struct Record {
        std::string id, path;
        std::vector<Cell> cells;
    };
    // The offset counts records, not pages: after a first page of 1000 the next one is {1000,
    // 1000}.
    struct Page {
        std::int32_t offset = 0, limit = 0;
    };
    struct FilteringQuery {
        std::string columnId, op, value;
        std::string ToString() const;
    };
    struct BinaryFileInfo {
        std::string id, originalName, contentType;
        std::int64_t size = 0;
    };
    struct GridlyException : std::runtime_error {
        using std::runtime_error::runtime_error;
    };

    using Records = std::vector<Record>;
    using Texts = std::vector<std::string>;
    using OnProgress = std::function<bool(float share)>;                // true: cancel
    using CheckRetry = std::function<bool(const std::string& failure)>; // true: send it again

    static constexpr int FULL_DOWNLOAD_BATCH_SIZE = 1000;
    static constexpr int FULL_UPLOAD_BATCH_SIZE = 1000;

    // Both are settings of the tool; the address ends with "/v1".
    GridlyAPI(std::string baseUrl, std::string apiKey) : m_baseUrl(std::move(baseUrl)), m_apiKey(std::move(apiKey)) {}

    Records GetView(const std::string& viewId, const Texts& columnIds, std::optional<Page> page) const;
    // Sends without a retry check, so one refused page throws and the pages before it are lost
    // with it.
    std::optional<Records>
    GetFullView(const std::string& viewId, const Texts& columnIds, const OnProgress& onProgress = {},
                const std::optional<FilteringQuery>& filteringQuery = {}) const; // none: cancelled
    // A cancelled upload returns just as a finished one does; only the caller's own OnProgress
    // knows the difference.
    void PostRecords(const std::string& viewId, const Records& records, const OnProgress& onProgress = {},
                     const CheckRetry& checkRetry = {}) const;
    void PostRecordsBatch(const std::string& viewId, Records& batch,
                          const CheckRetry& checkRetry = {}) const; // empties it
    void DeleteRecords(const std::string& viewId, const Texts& ids) const;
    // The file is read from `filePath`, while `fileName` is the name under which it is sent.
    BinaryFileInfo PostBinaryFile(const std::string& viewId, const std::string& recordId, const std::string& columnId,
                                  const std::string& fileName, const std::string& filePath, const std::string& mimeType,
                                  const CheckRetry& checkRetry = {}) const;

    static std::string GetViewUrl(const std::string& viewId, const Texts& columnIds, std::optional<Page> page,
                                  const std::optional<FilteringQuery>& filteringQuery);
    static std::string UnescapeUnicode(std::string_view text); // in JSON, wherever that leaves its meaning alone

private:
    // The defaults suit a GET: no body, and 200 for success. Some callers fill the fields by
    // position, so their order must not change.
    struct Call {
        const char* operation;
        const char* method;
        std::string path, body{}, contentType = "application/json";
        int success = 200;
    };
    std::shared_ptr<Engine::WebRequest> Send(const Call& call, const CheckRetry& checkRetry = {}) const;
    static std::string PostRecordsUrl(const std::string& viewId);

    const std::string m_baseUrl, m_apiKey;
};
// A new field must be added to its list here as well, since the description contains only what is
// named. RawValue and DependencyStatus are missing because they have forms of their own below.
BOOST_DESCRIBE_STRUCT(GridlyAPI::Cell, (), (columnId, value, referencedIds, dependencyStatus))
BOOST_DESCRIBE_STRUCT(GridlyAPI::Record, (), (id, path, cells))
BOOST_DESCRIBE_STRUCT(GridlyAPI::Page, (), (offset, limit))
BOOST_DESCRIBE_STRUCT(GridlyAPI::BinaryFileInfo, (), (id, originalName, contentType, size))

} // namespace Kesmar::UI

// Declared in the header, because a specialization must be known before the first use that would
// instantiate the general template.
template<> struct Base::CustomField<Kesmar::UI::GridlyAPI::RawValue> {
    static void read(Kesmar::UI::GridlyAPI::RawValue& value, JsonView json);
    static void write(const Kesmar::UI::GridlyAPI::RawValue& value, JsonWriter& json);
};

template<> struct Base::CustomField<Kesmar::UI::GridlyAPI::DependencyStatus> {
    static void read(Kesmar::UI::GridlyAPI::DependencyStatus& value, JsonView json);
    static void write(const Kesmar::UI::GridlyAPI::DependencyStatus& value, JsonWriter& json);
};
