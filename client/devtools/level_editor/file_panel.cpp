/*
 * Shows the list of levels with a name field, and hands the confirmed name to the callback of the
 * latest request. Opening and saving share `Show` and differ in whether a click on an entry
 * confirms at once.
 */
#include "client/devtools/level_editor/file_panel.h"

#include "client/devtools/level_editor/editor_buttons.h"
#include "client/devtools/level_editor/level_files.h"
#include "engine/interface/text_input.h"

#include <algorithm>
#include <filesystem>

namespace Dunmere::LevelEditor {

// "saga/07" for "levels/saga/07.json".
static std::string ShortLevelName(const std::string& path) {
    return std::filesystem::path(path).lexically_relative(LevelFiles::Folder).replace_extension().string();
}

void FilePanel::AskToOpen(const std::string& current, Chosen chosen) {
    m_chosen = std::move(chosen);
    Show("Open", current, true);
}

void FilePanel::AskToSave(const std::string& current, Chosen chosen) {
    m_chosen = std::move(chosen);
    Show("Save", current, false);
    m_name->beginEditing();
}

void FilePanel::Show(const std::string& verb, const std::string& current, bool confirmsOnClick) {
    object()->setActive(true);
    m_title->setText(verb + " a level of content/" + LevelFiles::Folder);
    m_confirmLabel->setText(verb);
    m_name->setTextQuietly(current.empty() ? "" : ShortLevelName(current));
    RemoveChildren(m_list);
    for (const std::string& path : LevelFiles::List()) {
        const std::string name = ShortLevelName(path);
        // Slashes become dots in the object's name only; "saga/07" stays on the label and in the
        // click.
        std::string objectName = name;
        std::ranges::replace(objectName, '/', '.');
        const auto entry = AddButton(m_entry, m_list, objectName, name);
        ShowChosen(entry, path == current);
        entry->click.add([this, name, confirmsOnClick] {
            m_name->setTextQuietly(name);
            if (confirmsOnClick) Confirm();
        });
    }
}

void FilePanel::Confirm() {
    // With an empty name the panel stays open and the callback is not run.
    if (m_name->text().empty()) return;
    // Hides the panel first, so that a callback which opens it again is not undone.
    Cancel();
    m_chosen(m_name->text());
}

} // namespace Dunmere::LevelEditor
