/*
 * Builds editing rows for described values, choosing the widget by the kind of the type, and
 * writes edits straight into the values' memory. The owner calls BeginFilling and then the Add
 * functions; a list or record adds rows for what it holds only while its fold is open. Callbacks
 * carry the number of the filling they were made in, and Clear raises that number, so old rows go
 * dead before anything they point to moves. A plain edit keeps the rows and refreshes the
 * summaries, while adding, removing or folding asks for a new filling.
 */
#include "client/devtools/level_editor/record_form.h"

#include "base/text.h"
#include "client/devtools/level_editor/editor_buttons.h"
#include "client/devtools/level_editor/names.h"
#include "engine/interface/dropdown.h"
#include "engine/interface/text_input.h"
#include "engine/interface/toggle.h"
#include "engine/interface/ui_rect.h"
#include "engine/text/text.h"

#include <algorithm>

namespace Dunmere::LevelEditor {

using Base::Kind;

// For each level of nesting: a row at depth 2 starts 18 from the left.
static constexpr float FormIndent = 9;

// Values are read and written as JSON, which knows every kind and its range.

static std::string JsonOf(const Base::Type& type, const void* value) {
    std::string text;
    Base::JsonWriter json(text);
    Base::write(type, value, json);
    return text;
}

// A JsonError passes through to the caller; SetText relies on that to turn down what was typed.
static void SetFromJson(const Base::Type& type, void* value, std::string_view text) {
    Base::read(type, value, Base::JsonDocument(text).root());
}

// An enumeration's JSON is its name in quotes. Without them it can be compared with the names of
// the entries.
static std::string NameOf(const Base::Type& enumeration, const void* value) {
    std::string name = JsonOf(enumeration, value);
    std::erase(name, '"');
    return name;
}

// These are the addresses of the elements themselves, so they hold only until the list changes.
static std::vector<void*> ElementsOf(const Base::Type& list, void* value) {
    std::vector<void*> elements;
    list.list->each(value, [&](const void* element) { elements.push_back(const_cast<void*>(element)); });
    return elements;
}

// Saves the other elements as JSON, empties the list and adds them again: removing index 1 of
// three keeps the texts of 0 and 2. Since this rebuilds the elements, pointers into the list are
// void afterwards, even for those that stay. The index must be below the length.
static void RemoveElement(const Base::Type& list, void* value, std::size_t index) {
    const Base::Type& type = *list.list->element;
    std::vector<std::string> kept;
    for (const void* element : ElementsOf(list, value)) kept.push_back(JsonOf(type, element));
    kept.erase(kept.begin() + std::ptrdiff_t(index));
    list.list->clear(value);
    for (const std::string& text : kept)
        list.list->add(value, [&](void* element) { SetFromJson(type, element, text); });
}

// A list says its length. A record says the first name and the first numbers that it holds.
static std::string SummaryOf(const Base::Type& type, void* value) {
    if (type.kind == Kind::List) return std::to_string(ElementsOf(type, value).size());
    std::string summary;
    Base::walk(type, value, [&](const Base::Type& inner, void* part) {
        // The first name found wins. An empty text leaves the place to the next one.
        if (inner.kind == Kind::Enumeration && summary.empty()) summary = InWords(NameOf(inner, part));
        if (inner.kind == Kind::Text && summary.empty()) summary = *static_cast<std::string*>(part);
    });
    // Only fields of the record itself count here, and only the first two that qualify: a name
    // "Rocket" with the integers 3, 2 and 5 gives "Rocket, 3, 2".
    int numbers = 0;
    for (const Base::Field& field : type.record().fields()) {
        const bool isTelling = field.type->kind == Kind::Integer && !field.leftOutAtDefault && field.name != "group";
        if (!isTelling || ++numbers > 2) continue;
        summary += (summary.empty() ? "" : ", ") + JsonOf(*field.type, static_cast<char*>(value) + field.offset);
    }
    return summary;
}

RecordForm::Item RecordForm::Item::Named(std::string_view name, const Base::Type& type, void* value) {
    const bool isPosition = name == "tileGroup" || name == "group" || name == "spawners"; // as the board shows them
    return {
        .type = &type, .value = value, .path = std::string(name), .label = InWords(name), .shownOffset = isPosition};
}

// The nameless root of AddFields adds neither a path nor a level, so its fields start at depth 0.
// Below that both grow: "objectives" has depth 0, "objectives.0" depth 1 and "objectives.0.target"
// depth 2. The remove action is not passed on, as it belongs to the outer value.
RecordForm::Item RecordForm::Item::Inner(std::string_view name, const Base::Type& innerType, void* innerValue) const {
    Item inner = Named(name, innerType, innerValue);
    if (path.empty()) return inner;
    inner.path = path + "." + inner.path;
    inner.depth = depth + 1;
    return inner;
}

// Filling

void RecordForm::Clear() {
    // This silences the callbacks of all rows made so far. The rows themselves stay on screen
    // until BeginFilling removes them.
    ++m_filling;
    m_summaries.clear();
    m_needsFilling = true;
}

// The open paths are not reset, so a new filling shows the same folds open as before.
void RecordForm::BeginFilling(Ref<Engine::Object> owner) {
    Clear();
    m_owner = owner;
    RemoveChildren(m_content);
    m_height = 0;
    m_needsFilling = false;
}

// Wraps a callback so that it runs only while the form and the owner exist and no Clear has come
// since. One made in filling 4 does nothing once the count is 5. Every callback that touches a
// value has to be wrapped, because its pointer may be stale by then.
template<class Function> auto RecordForm::WhileCurrent(Function function) {
    return [self = Ref<RecordForm>(this), filling = m_filling, function](auto... arguments) {
        if (self && self->m_owner && self->m_filling == filling) function(arguments...);
    };
}

// The rows stay: the press that ends an editing may be on one of their buttons.
void RecordForm::ValueChanged() {
    // All of them, because a value deep inside can appear in the summary of each fold around it.
    for (const Summary& summary : m_summaries) summary.text->setText(SummaryOf(*summary.type, summary.value));
    changed.fire();
}

Ref<Engine::UiRect> RecordForm::AddRow(Ref<Engine::SceneObject> blueprint, const Item& item) {
    const auto row = Engine::instantiate(blueprint, m_content)->get<Engine::UiRect>();
    row->setName(item.path);
    const float height = row->sizeDelta().y;
    // Rows stack downwards, where y is negative: with 40 already filled, a row 20 high reaches
    // from -60 to -40. The content then grows by the same amount.
    row->setOffsets({FormIndent * float(item.depth), -m_height - height}, {0, -m_height});
    m_height += height;
    m_content->setSize(Engine::Axis::Vertical, m_height);
    row->child("Label")->get<Engine::SdfText>()->setText(item.label);
    BindButton(row, "Remove", item.remove);
    return row;
}

template<class T> Ref<T> RecordForm::AddWidget(Ref<T> blueprint, const Item& item) {
    const Ref<T> widget = Engine::instantiate(blueprint, AddRow(m_row, item));
    widget->setName("Value");
    return widget;
}

void RecordForm::BindButton(Ref<Engine::UiRect> row, const char* name, std::function<void()> reshape) {
    // Without an action the button stays as the blueprint has it.
    if (!reshape) return;
    const Ref<Engine::Button> button = row->child(name)->get<Engine::Button>();
    button->object()->setActive(true);
    button->click.add(WhileCurrent([this, reshape] {
        // Clear comes first, because the action may move or destroy what the rows and summaries
        // point to. Listeners of changed then find the new values and a form that already needs
        // filling.
        Clear();
        reshape();
        changed.fire();
    }));
}

void RecordForm::AddHeading(const std::string& text) { AddRow(m_heading, {.path = "Heading", .label = text}); }

void RecordForm::AddNote(const std::string& text) { AddRow(m_note, {.path = "Note", .label = text}); }

void RecordForm::AddFlag(const std::string& name, const std::string& label, bool isOn, std::function<void(bool)> set) {
    AddSwitch({.path = name, .label = label}, isOn, std::move(set));
}

void RecordForm::AddSwitch(const Item& item, bool isOn, std::function<void(bool)> set) {
    const auto toggle = AddWidget(m_toggle, item);
    const auto label = toggle->transform()->parent()->child("Label")->get<Engine::UiRect>();
    label->setOffsetMax({toggle->get<Engine::UiRect>()->offsetMin().x, 0}); // it leaves more room than the others
    // The state is set before the listener is added, so filling the form does not count as an
    // edit.
    toggle->setOnQuietly(isOn);
    toggle->changed.add(WhileCurrent([this, set](bool isOnNow) {
        set(isOnNow);
        ValueChanged();
    }));
}

// Values

void RecordForm::AddValue(const Item& item) {
    switch (item.type->kind) {
    case Kind::Flag: {
        bool* const flag = static_cast<bool*>(item.value);
        return AddSwitch(item, *flag, [flag](bool isOn) { *flag = isOn; });
    }
    case Kind::Enumeration:
        return AddChoice(item);
    case Kind::List:
        return AddList(item);
    case Kind::Holder:
        return AddOptional(item);
    case Kind::Record:
        return AddRecord(item);
    default:
        return AddTyped(item);
    }
}

void RecordForm::AddRecord(const Item& item) {
    const auto& fields = item.type->record().fields();
    // The row keeps the path, label and remove button of the record, while type and address are
    // those of its field. A record "target" that holds only a count is one row called "Target".
    if (fields.size() == 1) { // a fold around one row would only cost a click
        Item only = item;
        only.type = fields[0].type;
        only.value = static_cast<char*>(item.value) + fields[0].offset;
        AddValue(only);
    } else if (AddFold(item)) {
        AddFieldsOf(item);
    }
}

void RecordForm::AddFieldsOf(const Item& record) {
    for (const Base::Field& field : record.type->record().fields()) {
        AddValue(record.Inner(field.name, *field.type, static_cast<char*>(record.value) + field.offset));
    }
}

// With an offset of 1, a stored 0 is shown as 1. The sum is made in 64 bits, so that the largest
// int does not overflow. What is no int is shown as its JSON.
std::string RecordForm::Item::Text() const {
    if (type->kind == Kind::Text) return *static_cast<const std::string*>(value);
    const std::string json = JsonOf(*type, value);
    const auto number = Base::toNumber<int>(json);
    return number ? Base::toText(std::int64_t(*number) + shownOffset) : json;
}

bool RecordForm::Item::SetText(const std::string& text) const {
    if (type->kind == Kind::Text) {
        *static_cast<std::string*>(value) = text;
        return true;
    }
    try {
        // The way back from Text: a typed 1 is stored as 0 when the offset is 1. Other input goes
        // to the JSON reader as typed, which decides whether it fits the type.
        const auto number = Base::toNumber<int>(text);
        SetFromJson(*type, value, number ? Base::toText(std::int64_t(*number) - shownOffset) : text);
        return true;
    } catch (const Base::JsonError&) {
        return false;
    }
}

void RecordForm::AddTyped(const Item& item) {
    const auto input = AddWidget(m_input, item);
    input->setTextQuietly(item.Text());
    input->edited.add(WhileCurrent([this, input, item](const std::string& text) {
        const bool isTaken = item.SetText(text);
        // Shown again from the value, so refused input gives way to what is stored. Only accepted
        // input is reported as a change.
        input->setTextQuietly(item.Text());
        if (isTaken) ValueChanged();
    }));
}

void RecordForm::AddChoice(const Item& item) {
    constexpr std::size_t SeenAtAGlance = 12;
    // A copy, because sorting must not touch the order in the enumeration's description.
    std::vector<Base::Enumeration::Entry> entries = item.type->enumeration().entries();
    if (entries.size() > SeenAtAGlance) { // "None" stays first
        std::ranges::sort(entries.begin() + 1, entries.end(), {}, &Base::Enumeration::Entry::name);
    }
    std::vector<std::string> names;
    for (const auto& entry : entries) names.push_back(InWords(entry.name));
    const auto chosen = std::ranges::find(entries, NameOf(*item.type, item.value), &Base::Enumeration::Entry::name);

    const auto dropdown = AddWidget(m_dropdown, item);
    dropdown->setOptions(std::move(names));
    dropdown->setIndexQuietly(int(chosen - entries.begin()));
    dropdown->changed.add(WhileCurrent([this, item, entries](int index) {
        // The index counts in the sorted copy, which is why the callback keeps that copy with it.
        SetFromJson(*item.type, item.value, Base::toText(entries[std::size_t(index)].value));
        ValueChanged();
    }));
}

void RecordForm::AddList(const Item& item) {
    const std::vector<void*> elements = ElementsOf(*item.type, item.value);
    // The old length is the index of the new element: with three in the list, the path
    // "objectives.3" is opened together with "objectives", so the new element is in view after the
    // next filling.
    const auto add = [this, item, count = elements.size()] {
        item.type->list->add(item.value, [](void*) {});
        m_openPaths.insert({item.path, item.path + "." + std::to_string(count)});
    };
    if (!AddFold(item, add)) return;
    for (std::size_t i = 0; i < elements.size(); ++i) {
        Item element = item.Inner(std::to_string(i), *item.type->list->element, elements[i]);
        element.label = std::to_string(i + 1);
        // An element is named by its index, from which Named gets no offset, so it takes that of
        // its list. Labels count from 1, paths from 0.
        element.shownOffset = item.shownOffset;
        element.remove = [item, i] { RemoveElement(*item.type, item.value, i); };
        AddValue(element);
    }
}

void RecordForm::AddOptional(const Item& item) {
    const Base::HolderAccess& holder = *item.type->holder;
    // A negative number means that nothing is held. Otherwise it picks the class, and the content
    // takes over the row, path and label of the optional, with a remove button that empties it.
    if (const int held = holder.held(item.value); held >= 0) {
        Item inside = item;
        inside.type = holder.classes[held];
        inside.value = holder.get(item.value);
        inside.remove = [&holder, item] { holder.clear(item.value); };
        return AddValue(inside);
    }
    const auto row = AddRow(m_fold, item);
    row->child("Arrow")->object()->setActive(false);
    row->child("Summary")->get<Engine::SdfText>()->setText("none");
    BindButton(row, "Add", [this, &holder, item] {
        // Add makes the first of the holder's classes and opens its fold.
        holder.make(item.value, 0);
        m_openPaths.insert(item.path);
    });
}

// Adds the heading row of a list or record. The caller adds the inner rows only if this returns
// true, so what is folded costs no rows.
bool RecordForm::AddFold(const Item& item, std::function<void()> add) {
    const bool isOpen = m_openPaths.contains(item.path);
    const auto row = AddRow(m_fold, item);
    row->child("Arrow")->setLocalAngles({0, 0, isOpen ? 0.f : 90.f});
    m_summaries.push_back({row->child("Summary")->get<Engine::SdfText>(), item.type, item.value});
    m_summaries.back().text->setText(SummaryOf(*item.type, item.value));
    BindButton(row, "Add", std::move(add));
    row->get<Engine::Button>()->click.add(WhileCurrent([this, path = item.path] {
        // Folding changes no value, so changed is not fired. The owner learns of it through
        // NeedsFilling.
        if (!m_openPaths.erase(path)) m_openPaths.insert(path);
        Clear();
    }));
    return isOpen;
}

} // namespace Dunmere::LevelEditor
