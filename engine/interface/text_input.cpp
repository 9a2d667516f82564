/*
 * Keystrokes and pointer events are turned into places in the text, counted in code points, and
 * every change of caret or text ends in `moveCaret`, which calls `show` to bring label, caret and
 * marking up to date. `select` and `deselect` enclose the editing and switch the typing mode of
 * the input on and off. In between, `update` takes the keystrokes of the frame in order and hands
 * them to `press` or `replace`.
 */
#include "engine/interface/text_input.h"

#include "base/text.h"
#include "engine/device/clipboard.h"
#include "engine/input/event_system.h"
#include "engine/input/input.h"
#include "engine/loop/time.h"
#include "engine/text/text.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace Engine {

static constexpr double BlinkSeconds = 1.06; // of the caret, once on and off

void TextInput::wake() {
    TextStyle style = m_label->style(); // each character of the text must be one of the label, in one line
    style.wraps = style.hasTags = false;
    m_label->setStyle(style);
    show();
}

// Ending the editing here also switches the typing mode off again.
void TextInput::disable() { endEditing(); }

void TextInput::setText(std::string text) {
    if (text == m_text) return;
    setTextQuietly(std::move(text));
    textChanged.fire(m_text);
}

void TextInput::setTextQuietly(std::string text) {
    if (text == m_text) return;
    m_text = std::move(text);
    // Text set by code replaces what the player typed, so `edited` must not report it later. The
    // maximum length is not applied here.
    m_wasChanged = false;
    moveCaret(length(), false);
}

bool TextInput::isInteractable() const { return m_isInteractable && Engine::isInteractable(*object()); }

void TextInput::beginEditing() {
    if (const Ref<EventSystem> events = EventSystem::current()) events->select(object());
    // This starts the editing even where there is no event system. If the selection above has
    // already started it, `select` returns at once.
    select();
}

void TextInput::endEditing() {
    const Ref<EventSystem> events = EventSystem::current();
    if (events && events->selected() == object()) events->select(nullptr);
    deselect();
}

void TextInput::select() {
    if (m_isEditing || !isActive() || !isInteractable()) return;
    // This must be set before the text is marked, because `show` hides caret and marking while
    // nothing is edited.
    m_isEditing = true;
    Input::setTyping(true);
    press(Key::SelectAll, false);
    selected.fire();
}

void TextInput::deselect() {
    // The flag is cleared first, so a second call does nothing, whether it comes from `endEditing`
    // or from a listener.
    if (!std::exchange(m_isEditing, false)) return;
    const KeepAlive<TextInput> self(this); // a listener may destroy it
    Input::setTyping(false);
    // Besides removing the mark, this lets `show` put the label back to its unshifted place.
    moveCaret(0, false);
    if (std::exchange(m_wasChanged, false)) edited.fire(m_text);
    deselected.fire();
}

void TextInput::pointerDown(const PointerEvent& event) {
    // This is read before `select` starts the editing, so Shift extends a mark only if the text
    // was already being edited.
    const bool marks = m_isEditing && Input::isShiftDown();
    select(); // it may have been selected before it was interactable
    if (!m_isEditing) return;
    const auto touch = std::ranges::find(Input::touches(), event.pointer, &Touch::finger);
    if (touch != Input::touches().end() && touch->taps > 1) {
        press(Key::SelectAll, false);
    } else {
        moveCaret(placeAt(event.position), marks);
    }
}

void TextInput::drag(const PointerEvent& event) {
    // The mark stays where the press put it, and only the caret follows the finger.
    if (m_isEditing) moveCaret(placeAt(event.position), true);
}

void TextInput::update() {
    if (!m_isEditing) return;
    if (!isInteractable()) return endEditing();
    for (const Keystroke& stroke : Input::keystrokes()) {
        if (const Key* key = std::get_if<Key>(&stroke.typed)) {
            press(*key, stroke.withShift);
        } else {
            replace(marked(), std::get<std::string>(stroke.typed));
        }
        // Enter, the back key or a listener may have ended the editing; the remaining keystrokes
        // of the frame are then dropped.
        if (!m_isEditing) return;
    }
    // The caret shows in the first half of each period. `moveCaret` restarts the period, so the
    // caret is visible right after it moves.
    m_caret->object()->setActive(std::fmod(Time::unscaledNow() - m_blinkStart, BlinkSeconds) < BlinkSeconds / 2);
}

void TextInput::press(Key key, bool withShift) {
    const Range range = marked();
    const bool hasMark = range.begin != range.end;
    // Both neighbours stay within the text. Backspace at place 0 therefore gets an empty range,
    // and `replace` fires no event for it.
    const std::size_t before = m_caretPlace - (m_caretPlace > 0), after = std::min(m_caretPlace + 1, length());
    switch (key) {
    case Key::Left:
        // Without Shift, an arrow key only removes the mark and goes to its side: with 2 to 5
        // marked, left leads to 2 and right to 5.
        return moveCaret(hasMark && !withShift ? range.begin : before, withShift);
    case Key::Right:
        return moveCaret(hasMark && !withShift ? range.end : after, withShift);
    case Key::Home:
        return moveCaret(0, withShift);
    case Key::End:
        return moveCaret(length(), withShift);
    case Key::SelectAll:
        m_markPlace = 0;
        return moveCaret(length(), true);
    case Key::Backspace:
        return replace(hasMark ? range : Range{before, m_caretPlace}, "");
    case Key::Delete:
        return replace(hasMark ? range : Range{m_caretPlace, after}, "");
    case Key::Copy:
    case Key::Cut:
        if (!hasMark) return;
        Clipboard::setText(Base::utf8(Base::codePoints(m_text).substr(range.begin, range.end - range.begin)));
        if (key == Key::Cut) replace(range, "");
        return;
    case Key::Paste:
        return replace(range, Clipboard::text());
    case Key::Enter:
    case Key::Back:
        return endEditing();
    default: // letters come as text
        return;
    }
}

void TextInput::replace(Range range, std::string_view typed) {
    std::u32string text = Base::codePoints(m_text), added = Base::codePoints(typed);
    // Control characters are dropped, so pasted line breaks vanish and the text stays in one line.
    std::erase_if(added, [](char32_t code) { return code < ' ' || code == 127; });
    text.erase(range.begin, range.end - range.begin);
    // The room is counted after the marked part is gone. With a limit of 10, a full text and 3
    // characters marked, up to 3 can be added. A longer text set by code takes no more, but can
    // still be shortened.
    added = added.substr(0, std::size_t(std::max(0, m_maxLength - int(text.size()))));
    text.insert(range.begin, added);

    const std::string before = std::exchange(m_text, Base::utf8(text));
    // The new text must be in place before this, because `show` measures it.
    moveCaret(range.begin + added.size(), false);
    if (m_text == before) return;
    m_wasChanged = true;
    textChanged.fire(m_text);
}

TextInput::Range TextInput::marked() const {
    return {std::min(m_caretPlace, m_markPlace), std::max(m_caretPlace, m_markPlace)};
}

std::size_t TextInput::length() const { return Base::codePoints(m_text).size(); }

std::size_t TextInput::placeAt(Vector2 screenPoint) const {
    const auto point = m_label->rect()->fromScreen(screenPoint);
    if (!point) return m_caretPlace;
    // A character counts once the point is past its middle. With characters 10 wide from 0 on, a
    // point at 14 gives place 1, and one at 16 gives place 2.
    const auto isBefore = [&](const TextCharacter& one) { return (one.left + one.right) / 2 < point->x; };
    return std::size_t(std::ranges::count_if(m_label->characters(), isBefore));
}

// In the space of the label.
float TextInput::xOf(std::size_t place) const {
    const std::vector<TextCharacter>& characters = m_label->characters();
    if (place < characters.size()) return characters[place].left;
    if (!characters.empty()) return characters.back().right;
    const Rect area = m_label->rect()->rect();
    // An empty text has no character to measure, so the alignment decides: remainders 0, 1 and 2
    // give the left edge, the middle and the right edge.
    return area.min.x + area.size.x * float(int(m_label->style().alignment) % 3) / 2;
}

void TextInput::moveCaret(std::size_t place, bool marks) {
    m_caretPlace = place;
    if (!marks) m_markPlace = place;
    m_blinkStart = Time::unscaledNow();
    show();
}

void TextInput::show() {
    m_label->setText(m_text);
    if (m_placeholder) m_placeholder->setActive(m_text.empty());
    const Range range = marked();
    m_caret->object()->setActive(m_isEditing);
    m_marking->object()->setActive(m_isEditing && range.begin != range.end);
    if (!m_isEditing) return m_label->rect()->setAnchoredPosition({});

    // `xOf` reads the characters of the label, so they must first be built from the new text.
    m_label->rebuild();
    const float left = m_label->rect()->rect().min.x; // where the anchors of caret and marking lie
    m_caret->setAnchoredPosition({xOf(m_caretPlace) - left, 0});
    m_marking->setAnchoredPosition({xOf(range.begin) - left, 0});
    m_marking->setSize(Axis::Horizontal, xOf(range.end) - xOf(range.begin));
    scrollToCaret();
}

// The label moves as little as lets the caret show, and leaves no room unused that a hidden part could fill.
void TextInput::scrollToCaret() {
    const Rect area = m_label->rect()->rect();
    const float left = area.min.x, right = std::max(left, area.max().x - m_caret->size().x);
    float shift = m_label->rect()->anchoredPosition().x;
    // The first clamp keeps the text from leaving a gap at either side, the second brings the
    // caret into view and has the last word. For a label from 0 to 200, a caret 2 wide and a text
    // 300 long from 0 on, the shift lies between -102 and 0; a caret at 250 then moves it from 0
    // to -52.
    shift = std::clamp(shift, std::min(0.f, right - xOf(length())), std::max(0.f, left - xOf(0)));
    shift = std::clamp(shift, left - xOf(m_caretPlace), right - xOf(m_caretPlace));
    m_label->rect()->setAnchoredPosition({shift, 0});
}

} // namespace Engine
