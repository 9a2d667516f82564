#pragma once

#include "base/fields.h"
#include "client/common.h"
#include "engine/objects/event.h"
#include "engine/objects/scene_object.h"

#include <functional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {
class Button;
class Dropdown;
class SdfText;
class TextInput;
class Toggle;
class UiRect;
} // namespace Engine

namespace Dunmere::LevelEditor {

// Edits described values where they lie, a row for each: numbers, texts, flags, names, and lists and records that fold.
// The rows point into the values, so whoever changes those in another way calls `Clear` first. A row's object is named
// by its path: "objectives.0.target".
class RecordForm : public Engine::Component {
public:
    Engine::Event<> changed;

    void Clear();
    bool NeedsFilling() const { return m_needsFilling; } // after `Clear`, and when its own rows have become others
    void BeginFilling(Ref<Engine::Object> owner);        // of the values: the rows do nothing once it is gone

    void AddHeading(const std::string& text);
    void AddNote(const std::string& text);
    void AddFlag(const std::string& name, const std::string& label, bool isOn, std::function<void(bool)> set);
    template<class T> void Add(const std::string& name, T& value) {
        AddValue(Item::Named(name, Base::typeOf<T>, &value));
    }
    template<class T> void AddFields(T& record) { AddFieldsOf(Item::Named("", Base::typeOf<T>, &record)); }

private:
    // A value with a row of its own.
    struct Item {
        const Base::Type* type;
        void* value;
        std::string path, label;
        int depth = 0;
        int shownOffset = 0;          // 1 for a position that designers count from 1
        std::function<void()> remove; // of an element of a list, or of what an optional holds

        static Item Named(std::string_view name, const Base::Type& type, void* value);
        Item Inner(std::string_view name, const Base::Type& innerType, void* innerValue) const;
        std::string Text() const;
        bool SetText(const std::string& text) const; // false for one that is no such value
    };

    struct Summary {
        Ref<Engine::SdfText> text;
        const Base::Type* type;
        void* value;
    };

    void AddValue(const Item& item);
    void AddRecord(const Item& item);
    void AddFieldsOf(const Item& record);
    void AddSwitch(const Item& item, bool isOn, std::function<void(bool)> set);
    void AddTyped(const Item& item);
    void AddChoice(const Item& item);
    void AddList(const Item& item);
    void AddOptional(const Item& item);
    bool AddFold(const Item& item, std::function<void()> add = {}); // whether it is open

    Ref<Engine::UiRect> AddRow(Ref<Engine::SceneObject> blueprint, const Item& item);
    template<class T> Ref<T> AddWidget(Ref<T> blueprint, const Item& item);
    void BindButton(Ref<Engine::UiRect> row, const char* name, std::function<void()> reshape);
    template<class Function> auto WhileCurrent(Function function);
    void ValueChanged();

    // Set by the scene
    Ref<Engine::UiRect> m_content;
    Ref<Engine::SceneObject> m_heading, m_note, m_row, m_fold;
    Ref<Engine::TextInput> m_input;
    Ref<Engine::Dropdown> m_dropdown;
    Ref<Engine::Toggle> m_toggle;
    std::set<std::string> m_openPaths;

    Ref<Engine::Object> m_owner;
    std::vector<Summary> m_summaries;
    float m_height = 0;
    int m_filling = 0; // rows of an earlier one do nothing any more
    bool m_needsFilling = true;

    BOOST_DESCRIBE_CLASS(RecordForm, (Engine::Component), (), (),
                         (m_content, m_heading, m_note, m_row, m_fold, m_input, m_dropdown, m_toggle, m_openPaths))
};

} // namespace Dunmere::LevelEditor
