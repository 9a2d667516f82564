/*
 * Writes content values into the components beside the tags. SetContent of each class turns the
 * value into the form it needs, such as a flag, a number or a vector, and applies it at once.
 */
#include "client/framework/views/content_tags.h"

#include "engine/interface/button.h"
#include "engine/interface/canvas.h"
#include "engine/text/text.h"

#include <algorithm>

namespace Kesmar::UI {

static Engine::Ref<Engine::UiRect> RectOf(const ContentTag& tag) { return tag.get<Engine::UiRect>(); }

// A plain text goes first if the object has both kinds; without one, the SDF text must be there.
void ContentTag::SetText(std::string text) {
    if (const auto plain = get<Engine::Text>()) {
        plain->setText(std::move(text));
    } else {
        get<Engine::SdfText>()->setText(std::move(text));
    }
}

// No value shows as "null", without the prefix.
void LabelTag::SetContent(const Value& value) { SetText(value.IsNone() ? "null" : m_prefix + value.ToText()); }

// The comparison flips the flag if inverted: true then switches the object off.
void VisibilityTag::SetContent(const Value& value) { object()->setActive(value.ToFlag() != m_isInverted); }

void InteractableTag::SetContent(const Value& value) {
    const bool isInteractable = value.ToFlag() != m_isInverted;
    // Either component may be missing, and both are set if both are there.
    if (const auto button = get<Engine::Button>()) button->setInteractable(isInteractable);
    if (const auto group = get<Engine::CanvasGroup>()) group->isInteractable = isInteractable;
}

Engine::Vector2 PositionTag::CurrentPosition() const { return RectOf(*this)->anchoredPosition(); }
void PositionTag::SetContent(const Value& value) { RectOf(*this)->setAnchoredPosition(value.As<Engine::Vector2>()); }

Engine::Vector2 SizeTag::CurrentSize() const { return RectOf(*this)->sizeDelta(); }
void SizeTag::SetContent(const Value& value) { RectOf(*this)->setSizeDelta(value.As<Engine::Vector2>()); }

void ScaleTag::SetContent(const Value& value) { transform()->setLocalScale(value.As<Engine::Vector3>()); }

// Must run before the first SetContent, because a size still at 0 makes every share 0.
void ProgressBarTag::OnAwake() { m_size = Engine::along(m_direction, RectOf(*this)->size()); }
void ProgressBarTag::SetContent(const Value& value) {
    // Takes the share of the first size, not of the current one, so repeated calls do not shrink
    // it further. With 200 at first, 0.25 gives 50, and 1.5 is held at 200.
    RectOf(*this)->setSize(m_direction, m_size * std::clamp(value.ToNumber(), 0.f, 1.f));
}

} // namespace Kesmar::UI
