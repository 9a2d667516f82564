#pragma once

#include "client/framework/views/content_tag.h"

#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace Kesmar::UI {

// A part of the interface that is filled from a table: each entry goes to the tags of its name among the view's
// children, and the view's own code reads values and runs actions by their names.
class UIView : public Behaviour {
public:
    using Tags = std::vector<Engine::Ref<ContentTag>>;

    // Values that a file gives to several tags at once.
    struct ContentState {
        struct Pair {
            std::string tag, value;
        };
        std::string m_name;
        std::vector<Pair> m_data;

        const std::string& Name() const { return m_name; }
        void Apply(UIView& view) const;
    };

    virtual void SetContent(std::optional<ContentTable> content); // none: the tags stay as they are
    virtual void AddContent(std::string_view name, Value value);  // does not update the tags

    void SetTagContent(std::string_view name, const Value& value);
    void ReloadTags(); // those that are active now; a view does it when it wakes
    Engine::Ref<ContentTag> FindTag(std::string_view name) const;
    const Tags* FindTags(std::string_view name) const; // null when there are none

    // The value as exactly a T; an empty one, or the default, when there is none.
    template<class T> T GetContent(std::string_view name) const { return GetContentValue<T>(name, T()); }
    template<class T> T GetContentValue(std::string_view name, T otherwise) const {
        const Value* value = m_content ? m_content->Find(name) : nullptr;
        return value ? value->As<T>() : otherwise;
    }
    void RunCallback(std::string_view name, const Value& first = {}, const Value& second = {});

    void OnAwake() override { ReloadTags(); }

private:
    std::vector<ContentState> m_states;
    std::unordered_map<std::string, Tags> m_tags;
    std::optional<ContentTable> m_content;

    BOOST_DESCRIBE_CLASS(UIView, (Behaviour), (), (), (m_states))
};
BOOST_DESCRIBE_STRUCT(UIView::ContentState::Pair, (), (tag, value))
BOOST_DESCRIBE_STRUCT(UIView::ContentState, (), (m_name, m_data))

} // namespace Kesmar::UI
