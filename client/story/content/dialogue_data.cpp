/*
 * Brings text keys to their short form, grows a dialogue's lines on demand, hashes a dialogue
 * through its JSON, and prefers delivered lines to bundled ones.
 */
#include "client/story/content/dialogue_data.h"

#include "base/fields.h"
#include "client/framework/support/string_utils.h"

namespace Highfold {

void DialogueData::DialogueLine::SetTextLocKey(std::string_view key) {
    const std::string prefix = DIALOGUES_LOC_GROUP + std::string("/");
    text = key.starts_with(prefix) ? key.substr(prefix.size()) : key;
}

DialogueData::DialogueLine& DialogueData::Dialogue::GetOrCreateLine(int index) {
    // Index 4 on an empty list makes five default lines. Growing may move the lines, so references
    // from earlier calls no longer hold.
    if (index >= std::ssize(lines)) lines.resize(std::size_t(index) + 1);
    return lines.at(std::size_t(index));
}

std::string DialogueData::Dialogue::GetHash() const { return Kesmar::StringUtils::MD5(Base::toJson(*this)); }

const DialogueData::Dialogue& DialogueData::Dialugue() const {
    // A delivered dialogue without lines counts as not delivered.
    return m_remoteDialogue && !m_remoteDialogue->lines.empty() ? *m_remoteDialogue : m_dialugue;
}

} // namespace Highfold
