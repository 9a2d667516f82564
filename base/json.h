#pragma once

#include <cstdint>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

namespace Base {

// What is wrong with a JSON text or its content, and at which path.
class JsonError : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;

    std::string withoutQuotation() const; // the reason alone, for texts that hold secrets
};

class JsonView;

// A JSON text, parsed whole and kept as one flat array, because a configuration has hundreds of thousands of values.
class JsonDocument {
public:
    static constexpr std::size_t maxBytes = 64u << 20;
    static constexpr int maxDepth = 256;

    enum class NullsInLists : std::uint8_t { Kept, Dropped };

    // Throws JsonError. A byte-order mark is skipped.
    explicit JsonDocument(std::string_view text, NullsInLists nulls = NullsInLists::Kept);

    JsonView root() const;

private:
    friend class JsonView;
    friend class JsonBuilder;

    enum class Kind : std::uint8_t { Null, Flag, Integer, BigInteger, Real, Text, List, Object };

    struct Slice {
        std::uint32_t at = 0;
        std::uint32_t size = 0;
    };

    struct Node {
        Kind kind;
        bool flag = false;
        Slice key;
        std::uint32_t end = 0;   // index behind the last value inside this one
        std::int64_t number = 0; // integers
        Slice text;              // texts, and reals as they were spelled; of lists and objects the size
    };

    std::string_view slice(Slice slice) const { return std::string_view(m_texts).substr(slice.at, slice.size); }

    std::vector<Node> m_nodes;
    std::string m_texts;
};

// One value of a document, valid as long as the document. A view of a missing member is empty and tests as false.
class JsonView {
public:
    JsonView() = default;
    explicit operator bool() const { return m_document != nullptr; }

    bool isNull() const { return node().kind == Kind::Null; }
    bool isFlag() const { return node().kind == Kind::Flag; }
    bool isNumber() const { return isInteger() || node().kind == Kind::Real; }
    bool isInteger() const { return node().kind == Kind::Integer || node().kind == Kind::BigInteger; }
    bool isText() const { return node().kind == Kind::Text; }
    bool isList() const { return node().kind == Kind::List; }
    bool isObject() const { return node().kind == Kind::Object; }

    // Each of these throws JsonError, with the path, when the value is of another kind or out of range.
    bool flag() const;
    std::int64_t integer() const;
    std::uint64_t unsignedInteger() const;
    float real32() const;
    double real64() const;
    std::string_view text() const;

    // Elements of a list or members of an object.
    std::size_t size() const { return node().text.size; }
    std::string_view key() const { return m_document->slice(node().key); }
    JsonView operator[](std::string_view name) const; // the last member of that name, or an empty view

    class Iterator {
    public:
        JsonView operator*() const { return JsonView(m_document, m_index); }
        Iterator& operator++() {
            m_index = m_document->m_nodes[m_index].end;
            return *this;
        }
        bool operator==(const Iterator& other) const { return m_index == other.m_index; }

    private:
        friend class JsonView;
        Iterator(const JsonDocument* document, std::uint32_t index) : m_document(document), m_index(index) {}
        const JsonDocument* m_document;
        std::uint32_t m_index;
    };
    Iterator begin() const { return {m_document, isList() || isObject() ? m_index + 1 : node().end}; }
    Iterator end() const { return {m_document, node().end}; }

    // "subGrids/0/tiles/5"; the root's is empty.
    std::string path() const;
    [[noreturn]] void fail(const std::string& reason) const;

private:
    friend class JsonDocument;
    using Kind = JsonDocument::Kind;
    JsonView(const JsonDocument* document, std::uint32_t index) : m_document(document), m_index(index) {}
    const JsonDocument::Node& node() const { return m_document->m_nodes[m_index]; }

    const JsonDocument* m_document = nullptr;
    std::uint32_t m_index = 0;
};

// Appends JSON to a text. Floats are as short as they can be and read back equal. Records are written member by
// member through their field tables; the library could only write a whole tree that was built for it first.
class JsonWriter {
public:
    explicit JsonWriter(std::string& out, bool indented = false) : m_out(out), m_indented(indented) {}

    void beginObject() { begin('{', false); }
    void endObject() { end('}'); }
    // With `oneLine` the list stays on its line in indented texts too.
    void beginList(bool oneLine = false) { begin('[', oneLine); }
    void endList() { end(']'); }
    void key(std::string_view name);

    void null();
    void flag(bool value);
    void integer(std::int64_t value);
    void unsignedInteger(std::uint64_t value);
    void real(float value);
    void real(double value);
    void text(std::string_view value);

private:
    struct Level {
        bool empty = true;
        bool oneLine = false;
    };

    void begin(char bracket, bool oneLine);
    void end(char bracket);
    void next();
    void newLine();
    void quoted(std::string_view value);
    template<class Number> void number(Number value);

    std::string& m_out;
    const bool m_indented;
    bool m_afterKey = false;
    std::vector<Level> m_levels;
};

} // namespace Base
