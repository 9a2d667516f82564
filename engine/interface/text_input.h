#pragma once

#include "engine/input/pointer.h"
#include "engine/objects/event.h"
#include "engine/objects/scene_object.h"

#include <string>
#include <string_view>

namespace Engine {

class SdfText;
class UiRect;
enum class Key;

// One line of text that the player edits. A press selects it and places the caret; a drag or Shift marks a part, a
// double tap all. Enter, the back key and a press elsewhere end the editing. While it lasts no hotkey acts.
// See `content/templates/ui/TextInput.template.json` for its parts.
class TextInput : public Component, public PressHandler, public DragHandler, public SelectHandler {
public:
    Event<std::string> textChanged; // at each change, by the player or by `setText`
    Event<std::string> edited;      // when the editing ends, if the player has changed the text; never by code
    Event<> selected, deselected;

    const std::string& text() const { return m_text; }
    void setText(std::string text);
    void setTextQuietly(std::string text);

    // Its own switch, and all canvas groups above.
    bool isInteractable() const;
    void setInteractable(bool interactable) { m_isInteractable = interactable; }

    void beginEditing(); // with all of the text marked
    void endEditing();

    // A subclass that overrides a hook or an event calls this one.
    void wake() override;
    void disable() override;
    void update() override;
    void select() override;
    void deselect() override;
    void pointerDown(const PointerEvent& event) override;
    void pointerUp(const PointerEvent&) override {}
    void drag(const PointerEvent& event) override;

private:
    // Places in the text count its characters, not its bytes.
    struct Range {
        std::size_t begin, end;
    };
    Range marked() const;
    std::size_t length() const;
    std::size_t placeAt(Vector2 screenPoint) const;
    float xOf(std::size_t place) const;

    void press(Key key, bool withShift);
    void moveCaret(std::size_t place, bool marks);
    void replace(Range range, std::string_view typed);
    void show();
    void scrollToCaret();

    std::string m_text;
    int m_maxLength = 1000; // of what the player types
    bool m_isInteractable = true;
    Ref<SdfText> m_label;           // fills a parent with a mask, and moves there when the text is longer
    Ref<UiRect> m_caret, m_marking; // children of the label
    Ref<SceneObject> m_placeholder; // active while there is no text

    bool m_isEditing = false, m_wasChanged = false;
    std::size_t m_caretPlace = 0, m_markPlace = 0; // what lies between them is marked
    double m_blinkStart = 0;

    BOOST_DESCRIBE_CLASS(TextInput, (Component), (textChanged, edited, selected, deselected), (),
                         (m_text, m_maxLength, m_isInteractable, m_label, m_caret, m_marking, m_placeholder))
};

} // namespace Engine
