/*
 * Describes one journal item by its kind, its pictures and the keys of its texts. The base class
 * takes this class as its template argument and brings in the id by which items are told apart.
 */
#pragma once

#include "client/common.h"
#include "client/framework/components/data_assets.h"
#include "client/framework/support/field_markers.h"
#include "engine/drawing/assets/sprite.h"

#include <string>

namespace Highfold {

// Something that the story reveals and the journal keeps.
class JournalItemData : public ScriptableObjectWithId<JournalItemData> {
public:
    enum class ItemType : int { Lead = 0, Character = 1, Location = 2 };
    static constexpr const char* ITEMS_LOC_GROUP = "INVENTORY/ITEMS";

    ItemType Type() const { return m_type; }
    Ref<Engine::Sprite> Icon() const { return m_icon; }
    Ref<Engine::Sprite> JournalImage() const { return m_journalImage; }
    // Null only when both pictures are missing.
    Ref<Engine::Sprite> PreviewImage() const { return m_previewImage ? m_previewImage : m_icon; }
    // m_name holds just the part after the group: "lantern" gives "INVENTORY/ITEMS/lantern". An
    // empty name still gives the group and a slash.
    std::string NameLocKey() const { return ITEMS_LOC_GROUP + ("/" + m_name); }
    std::string DescriptionLocKey() const { return ITEMS_LOC_GROUP + ("/" + m_description); }

    Ref<JournalItemData> Clone() const; // with pictures of its own

private:
    Ref<Engine::Sprite> m_icon;
    std::string m_name, m_description;
    ItemType m_type = ItemType::Lead;
    Ref<Engine::Sprite> m_journalImage, m_previewImage;

    // Code that goes by this description does not see a field that is missing from the list.
    BOOST_DESCRIBE_CLASS(JournalItemData, (ScriptableObjectWithId<JournalItemData>), (), (),
                         (m_icon, m_name, m_description, m_type, m_journalImage, m_previewImage))
};
BOOST_DESCRIBE_ENUM(JournalItemData::ItemType, Lead, Character, Location)

} // namespace Highfold

template<> inline std::vector<Kesmar::FieldMarker> Kesmar::fieldMarkers<Highfold::JournalItemData>() {
    // The strings must match the member names exactly, with their prefix; the compiler does not
    // check this.
    return {{"m_name", Highfold::ItemNameKeyAttribute()}, {"m_description", Highfold::ItemDescriptionKeyAttribute()}};
}
