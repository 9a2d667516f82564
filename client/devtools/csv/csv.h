#pragma once

#include "base/fields.h"
#include "client/framework/support/value.h"

#include <deque>
#include <iosfwd>
#include <map>
#include <string>
#include <string_view>
#include <vector>

// Writes described records as lines of comma-separated values, and reads them back. The members of a record inside a
// record are columns like the others. A list is one column in quotes, and cannot be read back.
class CSV {
public:
    using Fields = std::deque<std::string>;

    static void WriteLine(std::ostream& writer, const std::vector<Kesmar::Value>& values); // quoted where needed

    // A writer gets a line. A builder gets each column with a comma behind it. Nothing is quoted here, so a text with a
    // comma breaks the columns.
    static void WriteTitles(std::string& builder, const Base::Record& type);
    static void WriteTitles(std::ostream& writer, const Base::Record& type);
    static void WriteObject(std::string& builder, const void* object, const Base::Record& type);
    static void WriteObject(std::ostream& writer, const void* object, const Base::Record& type);
    template<class Target, class T> static void WriteObject(Target& target, const T& object) {
        WriteObject(target, &object, Base::recordOf<T>());
    }

    // A line for each column, with its name and its value.
    static void WriteKeyValuePairs(std::ostream& writer, const void* object, const Base::Record& type);
    template<class T> static void WriteKeyValuePairs(std::ostream& writer, const T& object) {
        WriteKeyValuePairs(writer, &object, Base::recordOf<T>());
    }

    // The longest end of the line that consists of two fields or more; none if there is no such end.
    static Fields SplitLine(std::string_view line);

    // Takes as many fields as the record has columns. One that cannot be read is told on the standard output and
    // leaves its member as it is; a number out of range throws.
    static void DeserializeObject(const Base::Record& type, void* element, Fields& csvFields);

    template<class T> static std::vector<T> Deserialize(std::string_view csv, bool hasHeader) {
        std::vector<T> records;
        for (Fields& fields : SplitLines(csv, hasHeader)) {
            DeserializeObject(Base::recordOf<T>(), &records.emplace_back(), fields);
        }
        return records;
    }

    // By one of their members; of records with the same key the last. The text has a header.
    template<class KeyType, class T>
    static std::map<KeyType, T> Deserialize(std::string_view csv, std::string_view keyFieldName) {
        const std::size_t offset = KeyOffset(Base::recordOf<T>(), keyFieldName, Base::typeOf<KeyType>);
        std::map<KeyType, T> records;
        for (const T& record : Deserialize<T>(csv, true)) {
            const auto* key = reinterpret_cast<const KeyType*>(reinterpret_cast<const char*>(&record) + offset);
            records.insert_or_assign(*key, record);
        }
        return records;
    }

private:
    static std::vector<Fields> SplitLines(std::string_view csv, bool hasHeader);
    static std::size_t KeyOffset(const Base::Record& type, std::string_view name, const Base::Type& keyType);
};
