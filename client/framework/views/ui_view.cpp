#include "client/framework/views/ui_view.h"

namespace Kesmar::UI {

void UIView::ContentState::Apply(UIView& view) const {
    for (const Pair& pair : m_data) view.SetTagContent(pair.tag, pair.value);
}

void UIView::SetContent(std::optional<ContentTable> content) {
    m_content = content;
    if (!content) return;
    for (const auto& [name, value] : content->Entries()) SetTagContent(name, value);
}

void UIView::AddContent(std::string_view name, Value value) {
    if (!m_content) m_content.emplace();
    (*m_content)[name] = std::move(value);
}

void UIView::SetTagContent(std::string_view name, const Value& value) {
    const Tags* found = FindTags(name);
    if (!found) return;
    const Tags tags = *found; // what a tag shows may make the view look for its tags again
    for (const auto& tag : tags) {
        // A view that was closed in this frame still has its tasks, but its tags no longer find what they drive.
        if (!tag || !tag->get<ContentTag>()) continue;
        tag->SetContent(value);
        if (!tag) continue;
        for (const auto& listener : tag->getAll<TagContentListener>()) listener->OnTagContentChanged();
    }
}

void UIView::ReloadTags() {
    m_tags.clear();
    for (const auto& tag : getAllInChildren<ContentTag>()) {
        if (!tag->Tag().empty()) m_tags[tag->Tag()].push_back(tag);
    }
}

Engine::Ref<ContentTag> UIView::FindTag(std::string_view name) const {
    const Tags* tags = FindTags(name);
    return tags ? tags->front() : nullptr;
}

const UIView::Tags* UIView::FindTags(std::string_view name) const {
    const auto found = m_tags.find(std::string(name));
    return found == m_tags.end() ? nullptr : &found->second;
}

void UIView::RunCallback(std::string_view name, const Value& first, const Value& second) {
    if (const Value* callback = m_content ? m_content->Find(name) : nullptr) callback->Run(first, second);
}

} // namespace Kesmar::UI
