#pragma once

#include "client/common.h"
#include "engine/objects/scene_object.h"

#include <functional>
#include <string>

namespace Engine {
class Button;
class SdfText;
class TextInput;
} // namespace Engine

namespace Dunmere::LevelEditor {

// Lists the levels of the project over the editor, and asks for the name of one.
class FilePanel : public Engine::Component {
public:
    using Chosen = std::function<void(const std::string& name)>;

    void AskToOpen(const std::string& current, Chosen chosen);
    void AskToSave(const std::string& current, Chosen chosen); // a click on a level only proposes its name

    void Confirm();
    void Cancel() { object()->setActive(false); }

private:
    void Show(const std::string& verb, const std::string& current, bool confirmsOnClick);

    // Set by the scene
    Ref<Engine::SdfText> m_title, m_confirmLabel;
    Ref<Engine::TextInput> m_name;
    Ref<Engine::Transform> m_list;
    Ref<Engine::Button> m_entry;

    Chosen m_chosen;

    BOOST_DESCRIBE_CLASS(FilePanel, (Engine::Component), (Confirm, Cancel), (),
                         (m_title, m_confirmLabel, m_name, m_list, m_entry))
};

} // namespace Dunmere::LevelEditor
