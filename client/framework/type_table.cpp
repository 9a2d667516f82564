#include "client/framework/type_table.h"

#include "client/framework/audio/audio_mixer_wrapper.h"
#include "client/framework/audio/audio_utils.h"
#include "client/framework/audio/middleware_audio_wrapper.h"
#include "client/framework/audio/middleware_event_automator.h"
#include "client/framework/audio/music_handler.h"
#include "client/framework/components/blueprint_placeholder.h"
#include "client/framework/components/blueprint_tile_map.h"
#include "client/framework/components/editor_only.h"
#include "client/framework/components/landing_loop.h"
#include "client/framework/components/scene_object_pool.h"
#include "client/framework/components/singleton_spawner.h"
#include "client/framework/components/update_manager.h"
#include "client/framework/graphics/blur_raw_image.h"
#include "client/framework/graphics/camera_view.h"
#include "client/framework/graphics/engine_skeleton_atlas_asset.h"
#include "client/framework/graphics/masked_particle_system.h"
#include "client/framework/graphics/screenshot.h"
#include "client/framework/graphics/shared_material_cache.h"
#include "client/framework/graphics/skeleton_graphic_ui.h"
#include "client/framework/graphics/skeleton_sequence.h"
#include "client/framework/graphics/sorting.h"
#include "client/framework/graphics/texture_cache.h"
#include "client/framework/input/input_manager.h"
#include "client/framework/input/pan_and_zoom.h"
#include "client/framework/localization/localized_element.h"
#include "client/framework/localization/localized_text.h"
#include "client/framework/localization/localizer.h"
#include "client/framework/localization/system_font.h"
#include "client/framework/platform/json_processor.h"
#include "client/framework/tasks/coroutine_runner.h"
#include "client/framework/tasks/game_time_manager.h"
#include "client/framework/views/back_button_handler.h"
#include "client/framework/views/content_tags.h"
#include "client/framework/views/graphic_material_copy.h"
#include "client/framework/views/graphic_tags.h"
#include "client/framework/views/message_popup.h"
#include "client/framework/views/popup_host.h"
#include "client/framework/views/spinner_popup.h"
#include "client/framework/views/text_tags.h"
#include "client/framework/widgets/animated_reward.h"
#include "client/framework/widgets/basic_button.h"
#include "client/framework/widgets/dropdown_workaround.h"
#include "client/framework/widgets/fps_counter.h"
#include "client/framework/widgets/image_animation.h"
#include "client/framework/widgets/ingame_bar.h"
#include "client/framework/widgets/layout_panels.h"
#include "client/framework/widgets/safe_area_adjust.h"
#include "client/framework/widgets/scroll_view_arrows.h"
#include "client/framework/widgets/scroll_view_culling.h"
#include "client/framework/widgets/sdf_header_in_out_fx.h"
#include "client/framework/widgets/snapping_scroll_rect.h"
#include "client/framework/widgets/ui_bar.h"
#include "client/framework/widgets/wheel_control.h"

using Engine::type;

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
