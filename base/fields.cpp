/*
 * Reads, writes, copies, compares and walks values through run-time type tables, seeing the values
 * themselves only as untyped pointers. The five entry points switch on the kind of a Type and call
 * themselves for what lies inside: records by the byte offsets of their fields, lists, maps and
 * holders through their access functions. A pointer must be to an object of exactly the type its
 * table describes, since nothing here can check it. The setters of Record run while its table is
 * being made; after that the tables are only read. A read that fails midway leaves its target
 * partly filled.
 */
#include "base/fields.h"

#include "base/text.h"

#include <algorithm>
#include <cmath>
#include <cstring>

namespace Base {

// Keeps the entries three times: as declared, sorted by name and sorted by value, so that both
// lookups can use binary search. The two copies are made from m_entries, which therefore has to
// stay the first member declared in the class. The names are views, so the texts behind them must
// outlive this object.
Enumeration::Enumeration(const Entry* entries, std::size_t count)
    : m_entries(entries, entries + count), m_byName(m_entries), m_byValue(m_entries) {
    std::sort(m_byName.begin(), m_byName.end(), [](const Entry& a, const Entry& b) { return a.name < b.name; });
    // Of two names for one value the first declared one is written.
    std::stable_sort(m_byValue.begin(), m_byValue.end(),
                     [](const Entry& a, const Entry& b) { return a.value < b.value; });
}

// lower_bound stops at the first entry that is not below the value. With A = 1 and B = 1 declared
// in this order it lands on A. For a value beyond the last entry, or in a gap between two, the
// result is an empty view.
std::string_view Enumeration::name(std::int64_t value) const {
    const auto found = std::lower_bound(m_byValue.begin(), m_byValue.end(), value,
                                        [](const Entry& entry, std::int64_t wanted) { return entry.value < wanted; });
    return found != m_byValue.end() && found->value == value ? found->name : std::string_view();
}

// The name must match exactly, including upper and lower case. Two names for one value both lead
// to that value.
std::optional<std::int64_t> Enumeration::value(std::string_view name) const {
    const auto found =
        std::lower_bound(m_byName.begin(), m_byName.end(), name,
                         [](const Entry& entry, std::string_view wanted) { return entry.name < wanted; });
    if (found == m_byName.end() || found->name != name) return std::nullopt;
    return found->value;
}

// Looks at the first names only, not at the second ones. Fields of base classes come first in the
// table, so a base member wins over a member of the same name in the derived class.
const Field* Record::find(std::string_view name) const {
    for (const Field& field : m_fields) {
        if (field.name == name) return &field;
    }
    return nullptr;
}

// Casting const away is allowed because the field lies in this record's own vector and this method
// is not const. A misspelled name in a `describe` function throws here while the table is being
// made, instead of being ignored.
Field& Record::field(std::string_view name) {
    if (const Field* found = find(name)) return const_cast<Field&>(*found);
    throw std::invalid_argument("No described member " + std::string(name));
}

// Offsets in the base's table count from the start of the base object, so each copy is moved by
// where that base lies: a member at 8 in a base at 16 ends up at 24. Settings made on the base's
// fields come along, but its check does not.
void Record::addBase(const Record& base, std::size_t offset) {
    for (Field field : base.m_fields) {
        field.offset += offset;
        m_fields.push_back(field);
    }
}

// The record's type has to be default constructible, because isLeftOut compares the member with
// the one in defaults().
void Record::leftOutAtDefault(std::initializer_list<std::string_view> names) {
    for (const std::string_view name : names) field(name).leftOutAtDefault = true;
}

// Marks the fields of base classes too. On a member that is neither a text nor a list the mark has
// no effect, since isEmpty is false for it.
void Record::emptyAsNull() {
    for (Field& field : m_fields) field.emptyAsNull = true;
}

void Record::emptyAsNull(std::initializer_list<std::string_view> names) {
    for (const std::string_view name : names) field(name).emptyAsNull = true;
}

// A member that is not listed keeps its first name in the second spelling, because add() sets both
// names alike.
void Record::secondNames(std::initializer_list<std::pair<std::string_view, std::string_view>> names) {
    for (const auto& [name, second] : names) field(name).secondName = second;
}

void CustomField<Date>::read(Date& value, JsonView json) {
    // The result is empty for text that is not a date. Taking the value out below relies on fail
    // leaving by an exception.
    const auto date = readIso(json.text());
    if (!date) json.fail("expected a date");
    value = *date;
}

void CustomField<Date>::write(const Date& value, JsonWriter& json) { json.text(isoSeconds(value)); }

void CustomField<TimeSpan>::read(TimeSpan& value, JsonView json) { value = TimeSpan(json.integer()); }
void CustomField<TimeSpan>::write(const TimeSpan& value, JsonWriter& json) { json.integer(value.ticks()); }

// Offsets are in bytes, hence the step through char.
static void* at(void* record, const Field& field) { return static_cast<char*>(record) + field.offset; }
static const void* at(const void* record, const Field& field) {
    return static_cast<const char*>(record) + field.offset;
}

// Numbers and enumerations of any width.

static std::int64_t integerAt(const Type& type, const void* value) {
    // The argument only selects the type to load. Copying the bytes avoids reading the memory
    // through a pointer of another type, and the conversion then extends the sign or fills with
    // zeros: the single byte FF gives -1 when signed and 255 when unsigned.
    const auto load = [value]<class Number>(Number number) {
        std::memcpy(&number, value, sizeof number);
        return std::int64_t(number);
    };
    switch (type.bytes) {
    case 1:
        return type.isSigned ? load(std::int8_t()) : load(std::uint8_t());
    case 2:
        return type.isSigned ? load(std::int16_t()) : load(std::uint16_t());
    case 4:
        return type.isSigned ? load(std::int32_t()) : load(std::uint32_t());
    // An unsigned 64-bit number above the signed maximum comes out negative with its bits
    // unchanged. The writer of integers casts it back, so the largest one passes through here as
    // -1 and is still written correctly.
    default:
        return load(std::int64_t());
    }
}

// The lower bytes of a 64-bit number are the narrower number, because both machines that we build for begin with them.
static_assert(std::endian::native == std::endian::little);

// Stores a number in the width of its type and refuses one that would be cut off. For one signed
// byte top is 1 << 7 = 128, so -128 to 127 pass; for one unsigned byte it is 1 << 8 = 256, so 0 to
// 255 pass. Eight bytes skip the test, as a shift by 64 would be undefined.
static void setInteger(const Type& type, void* value, std::int64_t number, JsonView json) {
    const int bits = 8 * type.bytes;
    if (bits < 64) {
        const std::int64_t top = std::int64_t(1) << (type.isSigned ? bits - 1 : bits);
        if (number >= top || number < (type.isSigned ? -top : 0)) json.fail("number out of range");
    }
    std::memcpy(value, &number, type.bytes);
}

static void readInteger(const Type& type, void* value, JsonView json) {
    // Only the unsigned 64-bit type can hold numbers that do not fit the signed reader. Narrower
    // unsigned types go through the signed one, and setInteger then rejects negative numbers.
    const bool wide = type.bytes == 8 && !type.isSigned;
    setInteger(type, value, wide ? std::int64_t(json.unsignedInteger()) : json.integer(), json);
}

// Accepts a plain number, a described name, or a number spelled as text such as "7", with names
// tried before digits. A number needs no name of its own, which lets values that were written as
// bare numbers be read back.
static void readEnumeration(const Type& type, void* value, JsonView json) {
    if (!json.isText()) return readInteger(type, value, json);
    auto number = type.enumeration().value(json.text());
    if (!number) number = toNumber<std::int64_t>(json.text());
    if (!number) json.fail("unknown name \"" + std::string(json.text()) + "\"");
    setInteger(type, value, *number, json);
}

// JSON keys are always text, so integer keys have to be recovered from their spelling. This is the
// counterpart of keyText.
static void readKey(const Type& type, void* key, JsonView member) {
    const std::string_view name = member.key();
    if (type.kind == Kind::Text) {
        *static_cast<std::string*>(key) = name;
        return;
    }
    std::optional<std::int64_t> number;
    if (type.kind == Kind::Enumeration) number = type.enumeration().value(name);
    if (!number) {
        // A key made only of digits and minus signs is parsed as a small JSON document, so that
        // numbers in keys follow the same syntax as elsewhere. All other keys are replaced by
        // "null", which is no integer and so ends in the failure below: "12" gives 12, while "1.5"
        // is an unknown key.
        const JsonDocument spelled(name.find_first_not_of("-0123456789") == name.npos && !name.empty() ? name : "null");
        if (!spelled.root().isInteger()) member.fail("unknown key");
        number = spelled.root().integer();
    }
    setInteger(type, key, *number, member);
}

// Fills only the members that the JSON names. Absent ones keep their value, unknown names are
// skipped, and a repeated name is read again over the earlier value. The record's check runs
// before anything is stored.
static void readRecord(const Record& record, void* value, JsonView json, Spelling spelling) {
    if (!json.isObject()) json.fail("expected an object");
    record.check(json);
    const auto& fields = record.fields();
    std::size_t next = 0; // members mostly come in the order in which they are declared
    for (const JsonView member : json) {
        // The search goes on from the field after the last match and wraps around at most once.
        // With fields a, b, c and JSON in the order c, a, it tries a, b, c for the first and then
        // finds a at once. An unknown name tries every field and ends where it began, so the
        // expected order is not lost.
        for (std::size_t tried = 0; tried < fields.size(); ++tried, ++next) {
            if (next >= fields.size()) next = 0;
            if (fields[next].spelled(spelling) != member.key()) continue;
            read(*fields[next].type, at(value, fields[next]), member, spelling);
            // Runs only for members present in the JSON, after their whole content has been read.
            if (fields[next].afterRead) fields[next].afterRead(at(value, fields[next]));
            ++next;
            break;
        }
    }
}

void read(const Type& type, void* value, JsonView json, Spelling spelling) {
    // This first switch handles the kinds that give null a meaning of their own: holders, lists,
    // maps and texts become empty, and a custom type sees the null itself. They must be dealt with
    // before the general null test further down.
    switch (type.kind) {
    case Kind::Custom:
        return type.custom->read(value, json);
    case Kind::Holder: {
        if (json.isNull()) return type.holder->clear(value);
        // The class is chosen from the JSON before make replaces the held object, so content that
        // fits no class throws while the old object is still in place.
        const int index = type.holder->index(json);
        return read(*type.holder->classes[index], type.holder->make(value, index), json, spelling);
    }
    case Kind::List:
        // Emptied first, so that reading replaces the old elements instead of appending to them.
        type.list->clear(value);
        if (json.isNull()) return;
        if (!json.isList()) json.fail("expected a list");
        for (const JsonView element : json) {
            type.list->add(value, [&](void* added) { read(*type.list->element, added, element, spelling); });
        }
        return;
    case Kind::Map:
        type.map->clear(value);
        if (json.isNull()) return;
        if (!json.isObject()) json.fail("expected an object");
        for (const JsonView member : json) {
            // For a key that occurs twice the later value wins, because add assigns to an entry
            // that is already there.
            type.map->add(
                value, [&](void* key) { readKey(*type.map->key, key, member); },
                [&](void* added) { read(*type.map->value, added, member, spelling); });
        }
        return;
    case Kind::Text:
        if (json.isNull()) {
            static_cast<std::string*>(value)->clear();
        } else {
            *static_cast<std::string*>(value) = json.text();
        }
        return;
    default:
        break;
    }

    if (json.isNull()) return; // what cannot be nothing keeps its value, as if the member were missing
    switch (type.kind) {
    case Kind::Flag:
        *static_cast<bool*>(value) = json.flag();
        return;
    case Kind::Integer:
        return readInteger(type, value, json);
    case Kind::Enumeration:
        return readEnumeration(type, value, json);
    case Kind::Real:
        if (type.bytes == sizeof(float)) {
            *static_cast<float*>(value) = json.real32();
        } else {
            *static_cast<double*>(value) = json.real64();
        }
        return;
    default:
        return readRecord(type.record(), value, json, spelling);
    }
}

// Only texts and lists can be empty in this sense; sets count as lists. Maps and holders are never
// empty here, whatever they contain.
static bool isEmpty(const Type& type, const void* value) {
    switch (type.kind) {
    case Kind::Text:
        return static_cast<const std::string*>(value)->empty();
    case Kind::List: {
        bool empty = true;
        type.list->each(value, [&](const void*) { empty = false; });
        return empty;
    }
    default:
        return false;
    }
}

// Either reason is enough. A member with default 5 that holds 5 is not written, and reading into a
// newly made record gives 5 again because absent members are not touched.
static bool isLeftOut(const Record& record, const Field& field, const void* value) {
    if (field.leftOut && field.leftOut(value)) return true;
    return field.leftOutAtDefault && !difference(*field.type, value, at(record.defaults(), field));
}

static void writeList(const Type& type, const void* value, JsonWriter& json, Spelling spelling,
                      bool (*leftOut)(const void* item)) {
    // True for flags, numbers, texts and enumerations. The comparison depends on the order in
    // which Kind is declared, so a new kind has to be put on the proper side of Enumeration.
    json.beginList(type.list->element->kind <= Kind::Enumeration);
    type.list->each(value, [&](const void* element) {
        // An item that is left out leaves no gap, so the items after it move up in the written
        // list.
        if (!leftOut || !leftOut(element)) write(*type.list->element, element, json, spelling);
    });
    json.endList();
}

static void writeRecord(const Record& record, const void* value, JsonWriter& json, Spelling spelling) {
    json.beginObject();
    for (const Field& field : record.fields()) {
        const void* member = at(value, field);
        if (isLeftOut(record, field, member)) continue;
        json.key(field.spelled(spelling));
        // Tested on the list as it is stored, before items are left out. A list without elements
        // becomes null, but one whose items are all left out is written as an empty list. Reading
        // gives an empty text or list for null, so nothing is lost.
        if (field.emptyAsNull && isEmpty(*field.type, member)) {
            json.null();
        } else if (field.itemLeftOut) {
            writeList(*field.type, member, json, spelling, field.itemLeftOut);
        } else {
            write(*field.type, member, json, spelling);
        }
    }
    json.endObject();
}

static std::string keyText(const Type& type, const void* key) {
    if (type.kind == Kind::Text) return *static_cast<const std::string*>(key);
    const std::int64_t number = integerAt(type, key);
    // A value without a name is spelled as its number, which readKey accepts again.
    const std::string_view name = type.kind == Kind::Enumeration ? type.enumeration().name(number) : "";
    return name.empty() ? std::to_string(number) : std::string(name);
}

void write(const Type& type, const void* value, JsonWriter& json, Spelling spelling) {
    switch (type.kind) {
    case Kind::Flag:
        return json.flag(*static_cast<const bool*>(value));
    case Kind::Integer: {
        const std::int64_t number = integerAt(type, value);
        return type.isSigned ? json.integer(number) : json.unsignedInteger(std::uint64_t(number));
    }
    case Kind::Real:
        return type.bytes == sizeof(float) ? json.real(*static_cast<const float*>(value))
                                           : json.real(*static_cast<const double*>(value));
    case Kind::Text:
        return json.text(*static_cast<const std::string*>(value));
    case Kind::Enumeration: {
        const std::int64_t number = integerAt(type, value);
        const std::string_view name = type.enumeration().name(number);
        // Unnamed values survive a round trip as numbers, which readEnumeration accepts.
        return name.empty() ? json.integer(number) : json.text(name);
    }
    case Kind::Record:
        return writeRecord(type.record(), value, json, spelling);
    case Kind::List:
        return writeList(type, value, json, spelling, nullptr);
    case Kind::Map:
        json.beginObject();
        type.map->each(value, [&](const void* key, const void* mapped) {
            json.key(keyText(*type.map->key, key));
            write(*type.map->value, mapped, json, spelling);
        });
        return json.endObject();
    case Kind::Holder: {
        const int index = type.holder->held(value);
        if (index < 0) return json.null();
        // Nothing is added to say which class was written, so `Choice::index` has to recognise it
        // from the content alone.
        return write(*type.holder->classes[index], type.holder->get(value), json, spelling);
    }
    case Kind::Custom:
        return type.custom->write(value, json);
    }
}

// Copies member by member into an existing object. What is not described in a record keeps its old
// value in the target. Both pointers must be to different objects: lists and maps clear the target
// first, which would also empty the source.
void copy(const Type& type, void* to, const void* from) {
    switch (type.kind) {
    case Kind::Flag:
        *static_cast<bool*>(to) = *static_cast<const bool*>(from);
        return;
    case Kind::Integer:
    case Kind::Real:
    case Kind::Enumeration:
        std::memcpy(to, from, type.bytes);
        return;
    case Kind::Text:
        *static_cast<std::string*>(to) = *static_cast<const std::string*>(from);
        return;
    case Kind::Record:
        for (const Field& field : type.record().fields()) copy(*field.type, at(to, field), at(from, field));
        return;
    case Kind::List:
        type.list->clear(to);
        type.list->each(from, [&](const void* element) {
            type.list->add(to, [&](void* added) { copy(*type.list->element, added, element); });
        });
        return;
    case Kind::Map:
        type.map->clear(to);
        type.map->each(from, [&](const void* key, const void* value) {
            type.map->add(
                to, [&](void* name) { copy(*type.map->key, name, key); },
                [&](void* added) { copy(*type.map->value, added, value); });
        });
        return;
    case Kind::Holder: {
        const int index = type.holder->held(from);
        if (index < 0) return type.holder->clear(to);
        // make puts a new object into the target, so the two holders never share what they hold,
        // even when they are shared pointers.
        return copy(*type.holder->classes[index], type.holder->make(to, index), type.holder->get(from));
    }
    case Kind::Custom:
        return type.custom->copy(to, from);
    }
}

// The path below a name: "tiles" and "3" make "tiles/3".
static std::optional<std::string> below(std::string name, const std::optional<std::string>& path) {
    // No path means that the values are equal, and this has to pass through unchanged. An empty
    // path means that the named value itself differs, so the name stands without a slash: "tiles"
    // and "" make "tiles".
    if (!path) return std::nullopt;
    return path->empty() ? name : name + '/' + *path;
}

static std::optional<std::string> differentLists(const Type& type, const void* one, const void* other) {
    // The access functions can only walk one list from start to end, so both are collected as
    // pointers first and then compared side by side.
    std::vector<const void*> ones, others;
    type.list->each(one, [&](const void* element) { ones.push_back(element); });
    type.list->each(other, [&](const void* element) { others.push_back(element); });
    const std::size_t common = std::min(ones.size(), others.size());
    for (std::size_t i = 0; i < common; ++i) {
        if (auto path = below(std::to_string(i), difference(*type.list->element, ones[i], others[i]))) return path;
    }
    // When one list is the beginning of the other, the path is the index of the first surplus
    // element: [1, 2] against [1, 2, 5] gives "2".
    return ones.size() == others.size() ? std::nullopt : std::optional(std::to_string(common));
}

static std::optional<std::string> differentMaps(const Type& type, const void* one, const void* other) {
    using Entries = std::vector<std::pair<std::string, const void*>>;
    // Collects the entries in the map's own order, with keys in the spelling used in JSON. Entries
    // are then paired by position, so equal maps must also iterate in the same order to count as
    // equal.
    const auto entries = [&](const void* map) {
        Entries found;
        type.map->each(
            map, [&](const void* key, const void* value) { found.emplace_back(keyText(*type.map->key, key), value); });
        return found;
    };
    const Entries ones = entries(one), others = entries(other);
    const std::size_t common = std::min(ones.size(), others.size());
    for (std::size_t i = 0; i < common; ++i) {
        if (ones[i].first != others[i].first) return ones[i].first;
        if (auto path = below(ones[i].first, difference(*type.map->value, ones[i].second, others[i].second))) {
            return path;
        }
    }
    if (ones.size() == others.size()) return std::nullopt;
    // All shared positions agree, so the first surplus key of the longer map is the difference:
    // {a} against {a, b} gives "b".
    return (ones.size() > common ? ones : others)[common].first;
}

// Returns no path for equal values and an empty one when this very value differs. Each caller puts
// its own name in front on the way out, so the full path grows from the innermost difference
// outwards. It stops at the first one found.
std::optional<std::string> difference(const Type& type, const void* one, const void* other) {
    const auto unless = [](bool equal) { return equal ? std::nullopt : std::optional<std::string>(""); };
    switch (type.kind) {
    case Kind::Flag:
        return unless(*static_cast<const bool*>(one) == *static_cast<const bool*>(other));
    case Kind::Integer:
    case Kind::Enumeration:
        return unless(std::memcmp(one, other, type.bytes) == 0);
    case Kind::Real: {
        // Comparing bytes would tell 0 from -0, and == alone would make a NaN differ from its own
        // copy. Here both pairs count as equal.
        const auto equal = [&]<class Real>(Real) {
            const Real a = *static_cast<const Real*>(one), b = *static_cast<const Real*>(other);
            return a == b || (std::isnan(a) && std::isnan(b));
        };
        return unless(type.bytes == sizeof(float) ? equal(float()) : equal(double()));
    }
    case Kind::Text:
        return unless(*static_cast<const std::string*>(one) == *static_cast<const std::string*>(other));
    case Kind::Record:
        for (const Field& field : type.record().fields()) {
            // Paths use the first names, whichever spelling the JSON has.
            if (auto path = below(std::string(field.name), difference(*field.type, at(one, field), at(other, field)))) {
                return path;
            }
        }
        return std::nullopt;
    case Kind::List:
        return differentLists(type, one, other);
    case Kind::Map:
        return differentMaps(type, one, other);
    case Kind::Holder: {
        const int index = type.holder->held(one);
        // One holder is empty, or the two hold different classes whose members cannot be compared,
        // so the holder itself is the difference.
        if (index != type.holder->held(other)) return "";
        if (index < 0) return std::nullopt;
        return difference(*type.holder->classes[index], type.holder->get(one), type.holder->get(other));
    }
    case Kind::Custom:
        return unless(type.custom->equal(one, other));
    }
    return std::nullopt;
}

// The visitor sees a value before its inside is looked up, so it may change a list or a holder and
// the walk continues with the new content.
void walk(const Type& type, void* value, FunctionRef<void(const Type&, void*)> visit) {
    visit(type, value);
    switch (type.kind) {
    case Kind::Record:
        for (const Field& field : type.record().fields()) walk(*field.type, at(value, field), visit);
        return;
    case Kind::List:
        // The access functions hand out const elements only, while the visitor may change them. In
        // a set it must not change what the set is ordered by.
        return type.list->each(
            value, [&](const void* element) { walk(*type.list->element, const_cast<void*>(element), visit); });
    case Kind::Map:
        // Keys are not visited, only the values they lead to.
        return type.map->each(
            value, [&](const void*, const void* mapped) { walk(*type.map->value, const_cast<void*>(mapped), visit); });
    case Kind::Holder: {
        const int index = type.holder->held(value);
        if (index >= 0) walk(*type.holder->classes[index], type.holder->get(value), visit);
        return;
    }
    default:
        return;
    }
}

} // namespace Base
