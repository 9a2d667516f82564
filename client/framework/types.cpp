/*
 * Lists framework classes in one flat table, with one entry made by Engine::type for each. The
 * entries name the classes themselves, not strings, so the headers above must declare them, and a
 * class that is renamed or removed stops the build here until its entry follows. An entry that was
 * forgotten gives no such error. Nothing here runs beyond the building of the table.
 */
#include "client/framework/types.h"

#include "client/framework/animated_reward.h"
#include "client/framework/audio_mixer_wrapper.h"
#include "client/framework/audio_utils.h"
#include "client/framework/back_button_handler.h"
#include "client/framework/basic_button.h"
#include "client/framework/blueprint_placeholder.h"
#include "client/framework/blueprint_tile_map.h"
#include "client/framework/blur_raw_image.h"
#include "client/framework/camera_view.h"
#include "client/framework/content_tags.h"
#include "client/framework/coroutine_runner.h"
#include "client/framework/dropdown_workaround.h"
#include "client/framework/editor_only.h"
#include "client/framework/engine_skeleton_atlas_asset.h"
#include "client/framework/fps_counter.h"
#include "client/framework/game_time_manager.h"
#include "client/framework/graphic_material_copy.h"
#include "client/framework/graphic_tags.h"
#include "client/framework/image_animation.h"
#include "client/framework/ingame_bar.h"
#include "client/framework/input_manager.h"
#include "client/framework/json_processor.h"
#include "client/framework/landing_loop.h"
#include "client/framework/layout_panels.h"
#include "client/framework/localized_element.h"
#include "client/framework/localized_text.h"
#include "client/framework/localizer.h"
#include "client/framework/masked_particle_system.h"
#include "client/framework/message_popup.h"
#include "client/framework/middleware_audio_wrapper.h"
#include "client/framework/middleware_event_automator.h"
#include "client/framework/music_handler.h"
#include "client/framework/pan_and_zoom.h"
#include "client/framework/popup_host.h"
#include "client/framework/safe_area_adjust.h"
#include "client/framework/scene_object_pool.h"
#include "client/framework/screenshot.h"
#include "client/framework/scroll_view_arrows.h"
#include "client/framework/scroll_view_culling.h"
#include "client/framework/sdf_header_in_out_fx.h"
#include "client/framework/shared_material_cache.h"
#include "client/framework/singleton_spawner.h"
#include "client/framework/skeleton_graphic_ui.h"
#include "client/framework/skeleton_sequence.h"
#include "client/framework/snapping_scroll_rect.h"
#include "client/framework/sorting.h"
#include "client/framework/spinner_popup.h"
#include "client/framework/system_font.h"
#include "client/framework/text_tags.h"
#include "client/framework/texture_cache.h"
#include "client/framework/ui_bar.h"
#include "client/framework/update_manager.h"
#include "client/framework/wheel_control.h"

using Engine::type;

// Sorted by the full name with its namespaces, capitals before small letters, so FPSCounter comes
// before FallbackFontText and the classes of Kesmar::UI stand together after the rest of Kesmar. A
// new entry goes to its place in that order, which keeps duplicates easy to see. A const at
// namespace scope is visible to other source files only if an extern declaration comes before it,
// so that declaration has to be included here too. The order in which globals of different source
// files are built is not fixed in general, so their initialisers must not count on this table
// being filled. Abstract bases such as ContentTag have no entry, while the tags that implement its
// SetContent do.
const Engine::Types frameworkTypes = {
    type<AnimatedReward>(),
    type<ArgumentTag>(),
    type<AudioMixerWrapper>(),
    type<AudioScriptHandler>(),
    type<AudioToggle>(),
    type<AudioUtils>(),
    type<ContentTagViewer>(),
    type<DropdownWorkaround>(),
    type<Dunmere::BackButtonHandler>(),
    type<Dunmere::BasicButton>(),
    type<Dunmere::BasicButtonMultiTouchManager>(),
    type<Dunmere::LocalizedLabelTag>(),
    type<Dunmere::MaskedParticleSystem>(),
    type<Dunmere::Skeleton::EngineSkeletonAtlasAsset>(),
    type<Dunmere::SpinnerPopup>(),
    type<Dunmere::TimerTag>(),
    type<GameTimeManager>(),
    type<Highfold::ZRotator>(),
    type<IngameBar>(),
    type<Kesmar::AnimateOnStart>(),
    type<Kesmar::BlueprintTileMapTile>(),
    type<Kesmar::BlurRawImage>(),
    type<Kesmar::Camera::AspectRatioHandler>(),
    type<Kesmar::Camera::FollowCamera>(),
    type<Kesmar::Camera::PanAndZoom>(),
    type<Kesmar::CoroutineRunner>(),
    type<Kesmar::CullTarget>(),
    type<Kesmar::EditorOnly>(),
    type<Kesmar::FPSCounter>(),
    type<Kesmar::FallbackFontText>(),
    type<Kesmar::ImageAnimation>(),
    type<Kesmar::IsometricBlueprintTileMap>(),
    type<Kesmar::JsonProcessor>(),
    type<Kesmar::Managers::InputManager>(),
    type<Kesmar::Managers::SingletonSpawner>(),
    type<Kesmar::Managers::TimeManager>(),
    type<Kesmar::Managers::UpdateManager>(),
    type<Kesmar::PooledSceneObject>(),
    type<Kesmar::SceneObjectPool>(),
    type<Kesmar::ScrollViewCulling>(),
    type<Kesmar::SharedMaterialCache>(),
    type<Kesmar::SkeletonGraphicUI>(),
    type<Kesmar::SkeletonSequence>(),
    type<Kesmar::SortingOrderOffset>(),
    type<Kesmar::SystemFont>(),
    type<Kesmar::TextureCache>(),
    type<Kesmar::TransformChildChangeDetector>(),
    type<Kesmar::UI::AlphaTag>(),
    type<Kesmar::UI::AlphaToggleTag>(),
    type<Kesmar::UI::BlueprintPlaceholder>(),
    type<Kesmar::UI::CanvasGroupAlphaTag>(),
    type<Kesmar::UI::ColorTag>(),
    type<Kesmar::UI::ColorToggleTag>(),
    type<Kesmar::UI::EmptyGraphic>(),
    type<Kesmar::UI::FPSCounterLabel>(),
    type<Kesmar::UI::FillTag>(),
    type<Kesmar::UI::GraphicMaterialCopy>(),
    type<Kesmar::UI::InteractableTag>(),
    type<Kesmar::UI::LabelTag>(),
    type<Kesmar::UI::LayoutFlowPanel>(),
    type<Kesmar::UI::LocalizationBundle>(),
    type<Kesmar::UI::LocalizationScreenshots>(),
    type<Kesmar::UI::LocalizedSdfText>(),
    type<Kesmar::UI::LocalizedText>(),
    type<Kesmar::UI::Localizer>(),
    type<Kesmar::UI::MaterialTag>(),
    type<Kesmar::UI::MaterialToggleTag>(),
    type<Kesmar::UI::MaxSizeLayoutElement>(),
    type<Kesmar::UI::Popup>(),
    type<Kesmar::UI::PopupHost>(),
    type<Kesmar::UI::PositionTag>(),
    type<Kesmar::UI::ProgressBarTag>(),
    type<Kesmar::UI::SafeAreaAdjust>(),
    type<Kesmar::UI::ScaleTag>(),
    type<Kesmar::UI::ScrollViewArrows>(),
    type<Kesmar::UI::ShaderFloatTag>(),
    type<Kesmar::UI::SizeTag>(),
    type<Kesmar::UI::SnappingScrollRect>(),
    type<Kesmar::UI::SnappingScrollRectIgnore>(),
    type<Kesmar::UI::Sorting>(),
    type<Kesmar::UI::SpriteTag>(),
    type<Kesmar::UI::TextureTag>(),
    type<Kesmar::UI::UIBlueprintPlaceholder>(),
    type<Kesmar::UI::UIView>(),
    type<Kesmar::UI::VerticalScrollList>(),
    type<Kesmar::UI::VisibilityTag>(),
    type<LandingLoop>(),
    type<LocalizedArgumentTag>(),
    type<MessagePopup>(),
    type<MiddlewareAudioWrapper>(),
    type<MiddlewareEventAutomator>(),
    type<MusicContext>(),
    type<Screenshot>(),
    type<SdfHeaderInOutFx>(),
    type<UIBar>(),
    type<WheelControl>(),
    type<WheelRotation>(),
};
