/*
 * Copies a journal item and gives the copy textures of its own.
 */
#include "client/story/content/journal_item_data.h"

#include "engine/content/asset_copies.h"

namespace Highfold {

static Ref<Engine::Sprite> CopyOfPicture(Ref<Engine::Sprite> sprite) {
    if (!sprite) return nullptr;
    return Engine::makeAsset<Engine::Sprite>(sprite->name(), Engine::copyTexture(*sprite->texture()), sprite->rect(),
                                             sprite->pivot(), sprite->pixelsPerUnit());
}

Ref<JournalItemData> JournalItemData::Clone() const {
    const auto copy = Engine::copyAsset(*this);
    // The loop runs over pointers to the copy's members, so each assignment replaces the member
    // itself. A sprite that serves as two of the pictures is copied twice.
    for (auto* picture : {&copy->m_icon, &copy->m_journalImage, &copy->m_previewImage})
        *picture = CopyOfPicture(*picture);
    return copy;
}

} // namespace Highfold
