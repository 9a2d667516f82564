/*
 * Turns described records into comma-separated text and back by walking their tables of fields.
 * Titles, values and reading all go through the fields in the same order and enter nested records
 * depth first, so columns match members by position alone, and a header is skipped without being
 * compared. Reading cuts the text into lines, each line into fields, and then takes the fields one
 * by one from the front. Values other than plain texts pass through JSON on their way into a
 * member.
 */
#include "client/devtools/csv/csv.h"

#include "base/text.h"

#include <algorithm>
#include <iostream>
#include <optional>
#include <stdexcept>

using Base::Kind;

// The table of a member that is a record, or that holds one.
static const Base::Record* NestedRecord(const Base::Type& type) {
    // Only the first class of a holder counts, so the columns depend on the type and not on what
    // is held at the moment. A holder of a plain value gives null and takes one column.
    if (type.kind == Kind::Holder) return NestedRecord(*type.holder->classes[0]);
    return type.kind == Kind::Record ? &type.record() : nullptr;
}

// Writing

static std::string TextOf(const Base::Type& type, const void* value) {
    if (type.kind == Kind::Flag) return *static_cast<const bool*>(value) ? "True" : "False";
    if (type.kind == Kind::Text) return *static_cast<const std::string*>(value);
    if (type.kind == Kind::Holder) {
        // A negative index means that nothing is held, which becomes an empty column.
        const int held = type.holder->held(value);
        return held < 0 ? "" : TextOf(*type.holder->classes[held], type.holder->get(value));
    }
    std::string text;
    if (type.kind == Kind::List) {
        // The elements 1, 2 and 3 give "1,2,3" with the quotes: each one adds a comma, and the
        // last comma is taken off again. An empty list gives just the two quotes.
        type.list->each(value, [&](const void* element) { text += TextOf(*type.list->element, element) + ","; });
        if (!text.empty()) text.pop_back();
        return '"' + text + '"';
    }
    Base::JsonWriter json(text);
    Base::write(type, value, json);
    return text.starts_with('"') ? text.substr(1, text.size() - 2) : text; // names of enumerators, and dates
}

using ColumnVisitor = Base::FunctionRef<void(std::string_view name, const std::string& text)>;

// Must choose between a column and a nested record as WriteTitles does, through NestedRecord, or
// values would slip under the wrong titles.
static void VisitColumns(const void* object, const Base::Record& type, ColumnVisitor visit) {
    for (const Base::Field& field : type.fields()) {
        const void* value = static_cast<const char*>(object) + field.offset;
        const Base::Record* nested = NestedRecord(*field.type);
        if (!nested) {
            visit(field.name, TextOf(*field.type, value));
        } else if (field.type->kind == Kind::Record) {
            VisitColumns(value, *nested, visit);
        } else if (field.type->holder->held(value) == 0) {
            VisitColumns(field.type->holder->get(value), *nested, visit);
        } else {
            // The titles were made for the first class of the holder. An empty holder or one with
            // another class has no values for them, so the writing stops here.
            throw std::invalid_argument("CSV: there is no record in " + std::string(field.name));
        }
    }
}

static void WriteColumns(std::ostream& writer, std::string columns) {
    if (columns.empty()) throw std::invalid_argument("CSV: the record has no members");
    // Each column has brought a comma along, so "a,b," ends as "a,b" and a line break. The check
    // above is needed because back() must not be called on an empty string.
    columns.back() = '\n';
    writer << columns;
}

static std::string QuotedIfNeeded(const std::string& text) {
    if (text.find_first_of(",\"\r\n") == std::string::npos) return text;
    std::string quoted = "\"";
    // A quote inside is written twice: 5" becomes "5""" with the outer quotes.
    for (const char letter : text) quoted.append(letter == '"' ? 2 : 1, letter);
    return quoted + '"';
}

void CSV::WriteLine(std::ostream& writer, const std::vector<Kesmar::Value>& values) {
    for (std::size_t i = 0; i < values.size(); ++i) writer << (i > 0 ? "," : "") << QuotedIfNeeded(values[i].ToText());
    writer << '\n';
}

void CSV::WriteTitles(std::string& builder, const Base::Record& type) {
    for (const Base::Field& field : type.fields()) {
        if (const Base::Record* nested = NestedRecord(*field.type)) {
            WriteTitles(builder, *nested);
        } else {
            builder.append(field.name).append(",");
        }
    }
}

void CSV::WriteTitles(std::ostream& writer, const Base::Record& type) {
    std::string titles;
    WriteTitles(titles, type);
    WriteColumns(writer, std::move(titles));
}

void CSV::WriteObject(std::string& builder, const void* object, const Base::Record& type) {
    VisitColumns(object, type, [&](std::string_view, const std::string& text) { builder += text + ","; });
}

void CSV::WriteObject(std::ostream& writer, const void* object, const Base::Record& type) {
    std::string values;
    WriteObject(values, object, type);
    WriteColumns(writer, std::move(values));
}

void CSV::WriteKeyValuePairs(std::ostream& writer, const void* object, const Base::Record& type) {
    VisitColumns(object, type,
                 [&](std::string_view name, const std::string& text) { writer << name << ',' << text << '\n'; });
}

// Splitting

static constexpr char QuoteInField = '\a'; // stands for a doubled quote while a line is split

// None unless all of the text is fields.
static std::optional<CSV::Fields> ScanFields(std::string_view rest) {
    CSV::Fields fields;
    // Each round begins at the start of a field, and the loop's step removes the comma before the
    // next one. So "a," gives two fields, the second of them empty.
    for (;; rest.remove_prefix(1)) {
        const bool isQuoted = rest.starts_with('"');
        if (isQuoted) rest.remove_prefix(1);
        // Doubled quotes have been replaced by the mark already, so the next quote really ends a
        // quoted field. An unquoted field also stops at a quote, which is then refused below since
        // it is no comma.
        const std::size_t size = std::min(rest.find_first_of(isQuoted ? "\"" : ",\""), rest.size());
        if (isQuoted && size == rest.size()) return std::nullopt;
        std::ranges::replace(fields.emplace_back(rest.substr(0, size)), QuoteInField, '"');
        rest.remove_prefix(size + isQuoted);
        if (rest.empty() || rest == "\n") return fields;
        if (rest.front() != ',') return std::nullopt;
    }
}

CSV::Fields CSV::SplitLine(std::string_view line) {
    std::string marked;
    for (std::size_t i = 0; i < line.size(); ++i) {
        const bool isDoubled = line.substr(i).starts_with("\"\"");
        marked += isDoubled ? QuoteInField : line[i];
        i += isDoubled;
    }
    // Drops one character after another from the front until the rest splits cleanly. With x"y,2
    // the scan fails at x and at the quote, and then gives y and 2. Once no comma is left there
    // cannot be two fields, so a line with a single column gives none.
    for (std::string_view rest = marked; rest.find(',') != rest.npos; rest.remove_prefix(1)) {
        if (auto fields = ScanFields(rest); fields && fields->size() > 1) return std::move(*fields);
    }
    return {};
}

std::vector<CSV::Fields> CSV::SplitLines(std::string_view csv, bool hasHeader) {
    std::vector<Fields> lines;
    for (bool isHeader = hasHeader; !csv.empty(); isHeader = false) {
        // Lines are cut before quotes are looked at, so a quoted field cannot run over a line
        // break. A blank line still gives an entry without fields, from which Deserialize makes a
        // record with its initial values.
        const std::string_view line = csv.substr(0, csv.find_first_of("\r\n"));
        if (!isHeader) lines.push_back(SplitLine(line));
        csv.remove_prefix(line.size());
        if (!csv.empty()) csv.remove_prefix(csv.starts_with("\r\n") ? 2 : 1);
    }
    return lines;
}

// Reading

static std::string_view WithoutBlanks(std::string_view text) {
    const std::size_t first = text.find_first_not_of(" \t");
    return first == text.npos ? "" : text.substr(first, text.find_last_not_of(" \t") + 1 - first);
}

static std::optional<std::string> IntegerAsJson(std::string_view text) {
    const bool isNegative = text.starts_with('-');
    if (isNegative || text.starts_with('+')) text.remove_prefix(1);
    if (text.empty() || text.find_first_not_of("0123456789") != text.npos) return std::nullopt;
    // JSON allows neither a plus sign nor leading zeros: "+007" becomes "7". At least one digit is
    // kept, so "000" becomes "0".
    text.remove_prefix(std::min(text.find_first_not_of('0'), text.size() - 1));
    return (isNegative ? "-" : "") + std::string(text);
}

// The tables store values from JSON, and check their range. None for a text that is no value of the type.
static std::optional<std::string> FieldAsJson(const Base::Type& type, const std::string& text) {
    switch (type.kind) {
    case Kind::Flag: {
        const std::string word = Base::lower(WithoutBlanks(text));
        return word == "true" || word == "false" ? std::optional(word) : std::nullopt;
    }
    case Kind::Integer:
        return IntegerAsJson(WithoutBlanks(text));
    case Kind::Real: {
        const auto number = Base::toNumber<double>(WithoutBlanks(text));
        return number ? std::optional(Base::toText(*number)) : std::nullopt;
    }
    case Kind::Enumeration:
        return type.enumeration().value(text) ? std::optional('"' + text + '"') : std::nullopt;
    default:
        // Lists end up here, so a record with a list member stops the reading with an exception
        // instead of a message.
        throw std::invalid_argument("CSV: such a member cannot be read from the text " + text);
    }
}

static std::string NameOfFieldType(const Base::Type& type) {
    // The size is kept in bytes, so a signed integer of 4 bytes is named int32_t.
    if (type.kind == Kind::Integer) return (type.isSigned ? "int" : "uint") + std::to_string(8 * type.bytes) + "_t";
    if (type.kind == Kind::Real) return type.bytes == sizeof(float) ? "float" : "double";
    return type.kind == Kind::Flag ? "bool" : "enum";
}

static void ReadField(const Base::Type& type, void* value, const std::string& text) {
    if (type.kind == Kind::Text) {
        *static_cast<std::string*>(value) = text;
    } else if (const auto json = FieldAsJson(type, text)) {
        Base::read(type, value, Base::JsonDocument(*json).root());
    } else {
        std::cout << "CSV format error (" << NameOfFieldType(type) << "): " << text << std::endl;
    }
}

void CSV::DeserializeObject(const Base::Record& type, void* element, Fields& csvFields) {
    for (const Base::Field& field : type.fields()) {
        // Nested calls take from the same queue, so each goes on where the last one stopped. When
        // a line is too short, the remaining members stay untouched.
        if (csvFields.empty()) return;
        void* value = static_cast<char*>(element) + field.offset;
        const Base::Record* nested = NestedRecord(*field.type);
        if (!nested) {
            const std::string text = std::move(csvFields.front());
            csvFields.pop_front();
            ReadField(*field.type, value, text);
        } else if (field.type->kind == Kind::Holder) {
            // Makes an object of the first class, the same one that NestedRecord took the columns
            // from.
            DeserializeObject(*nested, field.type->holder->make(value, 0), csvFields);
        } else {
            // The defaults must come before the fields, so that a column that is missing or cannot
            // be read inside the nested record keeps its default.
            if (nested->defaults()) Base::copy(*field.type, value, nested->defaults());
            DeserializeObject(*nested, value, csvFields);
        }
    }
}

std::size_t CSV::KeyOffset(const Base::Record& type, std::string_view name, const Base::Type& keyType) {
    const Base::Field* field = type.find(name);
    // Compares the addresses of the type descriptions, so the member must have exactly the key's
    // type. Deserialize reads the bytes at this offset as a KeyType and relies on that.
    if (field && field->type == &keyType) return field->offset;
    throw std::invalid_argument("CSV: there is no member " + std::string(name) + " of the key's type");
}
