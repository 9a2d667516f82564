/*
 * Builds one constant list with an `Engine::type` entry for each tag, popup, view and handler
 * class named in it. Nothing else runs here: the list is filled during initialization and holds no
 * logic of its own.
 */
#include "client/type_table.h"

#include "client/framework/views/back_button_handler.h"
#include "client/framework/views/content_tags.h"
#include "client/framework/views/graphic_material_copy.h"
#include "client/framework/views/graphic_tags.h"
#include "client/framework/views/message_popup.h"
#include "client/framework/views/popup.h"
#include "client/framework/views/popup_host.h"
#include "client/framework/views/spinner_popup.h"
#include "client/framework/views/text_tags.h"
#include "client/framework/views/ui_view.h"

// The entries are sorted by their qualified names, global classes mixed in with the namespaces, so
// a new class has one obvious place and a duplicate is easy to spot. In C++ a constant at
// namespace scope is visible only in its own file unless an earlier declaration makes it extern,
// so such a declaration must come before this line if other files are to link to the table.
const Engine::Types frameworkViewsTypes = {
    Engine::type<ArgumentTag>(),
    Engine::type<ContentTagViewer>(),
    Engine::type<Dunmere::BackButtonHandler>(),
    Engine::type<Dunmere::LocalizedLabelTag>(),
    Engine::type<Dunmere::SpinnerPopup>(),
    Engine::type<Dunmere::TimerTag>(),
    Engine::type<Kesmar::UI::AlphaTag>(),
    Engine::type<Kesmar::UI::AlphaToggleTag>(),
    Engine::type<Kesmar::UI::CanvasGroupAlphaTag>(),
    Engine::type<Kesmar::UI::ColorTag>(),
    Engine::type<Kesmar::UI::ColorToggleTag>(),
    Engine::type<Kesmar::UI::FillTag>(),
    Engine::type<Kesmar::UI::GraphicMaterialCopy>(),
    Engine::type<Kesmar::UI::InteractableTag>(),
    Engine::type<Kesmar::UI::LabelTag>(),
    Engine::type<Kesmar::UI::MaterialTag>(),
    Engine::type<Kesmar::UI::MaterialToggleTag>(),
    Engine::type<Kesmar::UI::Popup>(),
    Engine::type<Kesmar::UI::PopupHost>(),
    Engine::type<Kesmar::UI::PositionTag>(),
    Engine::type<Kesmar::UI::ProgressBarTag>(),
    Engine::type<Kesmar::UI::ScaleTag>(),
    Engine::type<Kesmar::UI::ShaderFloatTag>(),
    Engine::type<Kesmar::UI::SizeTag>(),
    Engine::type<Kesmar::UI::SpriteTag>(),
    Engine::type<Kesmar::UI::TextureTag>(),
    Engine::type<Kesmar::UI::UIView>(),
    Engine::type<Kesmar::UI::VisibilityTag>(),
    Engine::type<LocalizedArgumentTag>(),
    Engine::type<MessagePopup>(),
};
