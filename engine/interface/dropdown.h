#pragma once

#include "engine/interface/button.h"

#include <string>
#include <vector>

namespace Engine {

class ScrollView;
class SdfText;
class Toggle;
class UiRect;

// A button that shows one of several options, and opens a list of them all that scrolls. The list opens downwards, or
// upwards where the screen has no room. See `content/templates/ui/Dropdown.template.json` for its parts.
class Dropdown : public Button {
public:
    Event<int> changed; // by a choice in the list or by `setIndex`; never without a change

    const std::vector<std::string>& options() const { return m_options; }
    void setOptions(std::vector<std::string> options); // the index moves into the new list without an event

    int index() const { return m_index; } // 0 also without options
    void setIndex(int index);             // one outside the list means its nearest end
    void setIndexQuietly(int index);

    bool isOpen() const;
    void open();
    void close();

    // A subclass that overrides these calls them too.
    void wake() override;
    void disable() override;
    void submit() override;

private:
    void addItem(int index);
    void placeList(float height);

    std::vector<std::string> m_options;
    int m_index = 0;
    Ref<SdfText> m_caption;
    Ref<UiRect> m_list; // inactive while it is closed, with a canvas of its own so that no mask cuts it
    Ref<ScrollView> m_view;
    Ref<Toggle> m_item; // inactive, in the content of the view; copied for each option
    int m_maxVisibleItems = 8;

    std::vector<Ref<Toggle>> m_items;

    BOOST_DESCRIBE_CLASS(Dropdown, (Button), (changed, close), (),
                         (m_options, m_index, m_caption, m_list, m_view, m_item, m_maxVisibleItems))
};

} // namespace Engine
