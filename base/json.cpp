#include "base/json.h"

#include "base/text.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <limits>
#include <nlohmann/json.hpp>

namespace Base {

// Takes the events of the library's parser and lays the values down one behind the other.
class JsonBuilder {
public:
    JsonBuilder(JsonDocument& document, JsonDocument::NullsInLists nulls) : m_document(document), m_nulls(nulls) {}

    bool null() {
        const bool isInList = !m_open.empty() && m_document.m_nodes[m_open.back()].kind == Kind::List;
        return (isInList && m_nulls == JsonDocument::NullsInLists::Dropped) || add(Kind::Null);
    }
    bool boolean(bool value) {
        add(Kind::Flag);
        last().flag = value;
        return true;
    }
    bool number_integer(std::int64_t value) {
        add(Kind::Integer);
        last().number = value;
        return true;
    }
    bool number_unsigned(std::uint64_t value) {
        add(value <= std::uint64_t(std::numeric_limits<std::int64_t>::max()) ? Kind::Integer : Kind::BigInteger);
        last().number = std::int64_t(value);
        return true;
    }
    bool number_float(double, const std::string& spelling) { return addText(Kind::Real, spelling); }
    bool string(const std::string& value) { return addText(Kind::Text, value); }
    bool binary(std::vector<std::uint8_t>&) { return false; }

    bool start_object(std::size_t) { return open(Kind::Object); }
    bool start_array(std::size_t) { return open(Kind::List); }
    bool end_object() { return close(); }
    bool end_array() { return close(); }
    bool key(const std::string& name) {
        m_key = keep(name);
        return true;
    }

    bool parse_error(std::size_t, const std::string&, const nlohmann::json::exception& error) {
        const std::string_view what = error.what(); // begins with the library's own error number in brackets
        throw JsonError("Invalid JSON: " + std::string(what.substr(what.find("] ") + 2)));
    }

private:
    using Kind = JsonDocument::Kind;

    JsonDocument::Node& last() { return m_document.m_nodes.back(); }

    JsonDocument::Slice keep(const std::string& text) {
        const JsonDocument::Slice slice{std::uint32_t(m_document.m_texts.size()), std::uint32_t(text.size())};
        m_document.m_texts += text;
        return slice;
    }

    bool add(Kind kind) {
        if (!m_open.empty()) ++m_document.m_nodes[m_open.back()].text.size;
        m_document.m_nodes.push_back({.kind = kind, .key = m_key, .end = std::uint32_t(m_document.m_nodes.size() + 1)});
        m_key = {};
        return true;
    }

    bool addText(Kind kind, const std::string& text) {
        add(kind);
        last().text = keep(text);
        return true;
    }

    bool open(Kind kind) {
        if (m_open.size() >= JsonDocument::maxDepth) throw JsonError("JSON is nested too deeply");
        add(kind);
        m_open.push_back(std::uint32_t(m_document.m_nodes.size() - 1));
        return true;
    }

    bool close() {
        m_document.m_nodes[m_open.back()].end = std::uint32_t(m_document.m_nodes.size());
        m_open.pop_back();
        return true;
    }

    JsonDocument& m_document;
    const JsonDocument::NullsInLists m_nulls;
    JsonDocument::Slice m_key;
    std::vector<std::uint32_t> m_open;
};

std::string JsonError::withoutQuotation() const {
    std::string_view text = what();
    text = text.substr(0, std::min(text.find("; last read"), text.find_first_of("'\"")));
    return std::string(text.substr(0, text.find_last_not_of(' ') + 1));
}

JsonDocument::JsonDocument(std::string_view text, NullsInLists nulls) {
    if (text.size() > maxBytes) throw JsonError("JSON text is too large");
    m_nodes.reserve(text.size() / 8 + 1);
    m_texts.reserve(text.size() / 2);
    JsonBuilder builder(*this, nulls);
    nlohmann::json::sax_parse(text.begin(), text.end(), &builder);
}

JsonView JsonDocument::root() const { return {this, 0}; }

bool JsonView::flag() const {
    if (!isFlag()) fail("expected true or false");
    return node().flag;
}

std::int64_t JsonView::integer() const {
    if (node().kind == Kind::Integer) return node().number;
    if (node().kind == Kind::Real) { // such as 1e3
        const double value = real64();
        if (value == std::floor(value) && value >= -0x1p63 && value < 0x1p63) return std::int64_t(value);
    }
    fail(isNumber() ? "number out of range" : "expected a whole number");
}

std::uint64_t JsonView::unsignedInteger() const {
    if (node().kind == Kind::BigInteger) return std::uint64_t(node().number);
    const std::int64_t value = integer();
    if (value < 0) fail("number out of range");
    return std::uint64_t(value);
}

template<class Real> static std::optional<Real> spelledReal(std::string_view text) {
    Real value = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    if (error == std::errc::result_out_of_range) {
        // Too small is 0, too large is an error; from_chars gives both the same code.
        const double wide = std::strtod(std::string(text).c_str(), nullptr);
        return std::fabs(wide) < 1 ? std::optional<Real>(0) : std::nullopt;
    }
    return value;
}

float JsonView::real32() const {
    if (isInteger()) return node().kind == Kind::Integer ? float(node().number) : float(std::uint64_t(node().number));
    if (node().kind != Kind::Real) fail("expected a number");
    if (const auto value = spelledReal<float>(m_document->slice(node().text))) return *value;
    fail("number out of range");
}

double JsonView::real64() const {
    if (isInteger()) return node().kind == Kind::Integer ? double(node().number) : double(std::uint64_t(node().number));
    if (node().kind != Kind::Real) fail("expected a number");
    if (const auto value = spelledReal<double>(m_document->slice(node().text))) return *value;
    fail("number out of range");
}

std::string_view JsonView::text() const {
    if (!isText()) fail("expected a text");
    return m_document->slice(node().text);
}

JsonView JsonView::operator[](std::string_view name) const {
    JsonView found;
    if (!m_document || !isObject()) return found;
    for (const JsonView member : *this) {
        if (member.key() == name) found = member;
    }
    return found;
}

std::string JsonView::path() const {
    std::string path;
    for (std::uint32_t at = 0; at != m_index;) {
        const bool inList = m_document->m_nodes[at].kind == Kind::List;
        std::uint32_t child = at + 1;
        std::size_t position = 0;
        for (; m_document->m_nodes[child].end <= m_index; ++position) child = m_document->m_nodes[child].end;
        if (!path.empty()) path += '/';
        path += inList ? std::to_string(position) : std::string(m_document->slice(m_document->m_nodes[child].key));
        at = child;
    }
    return path;
}

void JsonView::fail(const std::string& reason) const {
    const std::string where = path();
    throw JsonError(where.empty() ? reason : where + ": " + reason);
}

void JsonWriter::begin(char bracket, bool oneLine) {
    next();
    m_out += bracket;
    m_levels.push_back({.oneLine = oneLine || (!m_levels.empty() && m_levels.back().oneLine)});
}

void JsonWriter::end(char bracket) {
    const Level level = m_levels.back();
    m_levels.pop_back();
    if (!level.empty && !level.oneLine) newLine();
    m_out += bracket;
}

void JsonWriter::key(std::string_view name) {
    next();
    quoted(name);
    m_out += ':';
    if (m_indented) m_out += ' ';
    m_afterKey = true;
}

void JsonWriter::next() {
    if (m_afterKey) {
        m_afterKey = false;
        return;
    }
    if (m_levels.empty()) return;
    Level& level = m_levels.back();
    if (!level.empty) m_out += level.oneLine && m_indented ? ", " : ",";
    if (!level.oneLine) newLine();
    level.empty = false;
}

void JsonWriter::newLine() {
    if (!m_indented) return;
    m_out += '\n';
    m_out.append(2 * m_levels.size(), ' ');
}

void JsonWriter::null() {
    next();
    m_out += "null";
}

void JsonWriter::flag(bool value) {
    next();
    m_out += value ? "true" : "false";
}

template<class Number> void JsonWriter::number(Number value) {
    next();
    char digits[32];
    m_out.append(digits, std::to_chars(digits, digits + sizeof digits, value).ptr);
}

void JsonWriter::integer(std::int64_t value) { number(value); }
void JsonWriter::unsignedInteger(std::uint64_t value) { number(value); }

void JsonWriter::real(float value) {
    if (!std::isfinite(value)) throw JsonError("JSON has no form for a number that is not finite");
    number(value);
}

void JsonWriter::real(double value) {
    if (!std::isfinite(value)) throw JsonError("JSON has no form for a number that is not finite");
    number(value);
}

void JsonWriter::quoted(std::string_view value) {
    static constexpr char hex[] = "0123456789abcdef";
    const auto isAscii = [](char byte) { return static_cast<unsigned char>(byte) < 0x80; };
    std::string repaired; // because a text that is no valid UTF-8 could not be read again
    if (!std::all_of(value.begin(), value.end(), isAscii)) value = repaired = utf8(codePoints(value));
    m_out += '"';
    std::size_t plain = 0; // begin of what can be copied as it is
    for (std::size_t at = 0; at < value.size(); ++at) {
        const auto byte = static_cast<unsigned char>(value[at]);
        if (byte >= 0x20 && byte != '"' && byte != '\\') continue;
        m_out += value.substr(plain, at - plain);
        plain = at + 1;
        switch (byte) {
        case '"':
            m_out += "\\\"";
            break;
        case '\\':
            m_out += "\\\\";
            break;
        case '\n':
            m_out += "\\n";
            break;
        case '\r':
            m_out += "\\r";
            break;
        case '\t':
            m_out += "\\t";
            break;
        default:
            m_out.append("\\u00").append(1, hex[byte >> 4]).append(1, hex[byte & 15]);
        }
    }
    m_out += value.substr(plain);
    m_out += '"';
}

void JsonWriter::text(std::string_view value) {
    next();
    quoted(value);
}

} // namespace Base
