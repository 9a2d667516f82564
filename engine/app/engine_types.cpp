/*
 * Gathers the engine's own types in one table, which the constructor of App passes to addTypes
 * ahead of the types from its options. These are the types that content files may name, so the
 * table decides which engine components and assets can be referred to there. It holds no logic of
 * its own: the entries come from the type template, and the long list of headers is there to
 * supply the classes it is used with.
 */
#include "engine/content/bundle.h"
#include "engine/content/type_table.h"
#include "engine/device/system_sheet.h"
#include "engine/drawing/assets/files.h"
#include "engine/drawing/assets/render_texture.h"
#include "engine/drawing/particles/particle_system.h"
#include "engine/drawing/scene/camera.h"
#include "engine/drawing/scene/guide_lines.h"
#include "engine/drawing/scene/mesh_renderer.h"
#include "engine/drawing/scene/sprite_renderer.h"
#include "engine/drawing/scene/trail_renderer.h"
#include "engine/input/box_collider.h"
#include "engine/input/event_system.h"
#include "engine/interface/button.h"
#include "engine/interface/dropdown.h"
#include "engine/interface/image.h"
#include "engine/interface/layout_groups.h"
#include "engine/interface/scroll_view.h"
#include "engine/interface/text_input.h"
#include "engine/interface/toggle.h"
#include "engine/motion/animator.h"
#include "engine/motion/clip_player.h"
#include "engine/motion/skeleton_animation.h"
#include "engine/motion/skeleton_graphic.h"
#include "engine/objects/transform.h"
#include "engine/sound/sound_events.h"
#include "engine/text/text.h"
#include "engine/text/text_renderer.h"
#include "engine/timeline/director.h"
#include "engine/timeline/tracks.h"

namespace Engine {

// A new engine type that files are to name needs an entry here and its header above; defining the
// class is not enough. A const at namespace scope is private to its source file unless declared
// extern before, so App can reach this one only through such a declaration in an included header.
// Code that runs before main should not count on the table being filled.
const Types engineTypes = {
    type<Transform>(),
    type<BundleManifest>(),
    type<Camera>(),
    type<GuideLines>(),
    type<Material>(),
    type<MeshRenderer>(),
    type<ParticleRenderer>(),
    type<ParticleSystem>(),
    type<Sprite>(),
    type<SpriteMask>(),
    type<SpriteRenderer>(),
    type<TrailRenderer>(),
    // Movement
    type<Animator>(),
    type<Clip>(),
    type<ClipPlayer>(),
    type<SkeletonAnimation>(),
    type<SkeletonAtlasAsset>(),
    type<SkeletonData>(),
    type<SkeletonGraphic>(),
    // Timelines
    type<ActivationTrack>(),
    type<AnimationClip>(),
    type<AnimationTrack>(),
    type<ControlClip>(),
    type<ControlTrack>(),
    type<Director>(),
    type<Marker>(),
    type<SignalAsset>(),
    type<SignalEmitter>(),
    type<SignalReceiver>(),
    type<SignalTrack>(),
    type<SoundClip>(),
    type<SoundTrack>(),
    type<Timeline>(),
    type<TimelineClip>(),
    type<Track>(),
    // Sound
    type<Sound>(),
    type<SoundEvents>(),
    type<SoundGroup>(),
    type<SoundListener>(),
    type<SoundMixer>(),
    type<SoundTable>(),
    // Touches
    type<BoxCollider>(),
    type<EventSystem>(),
    // Interface
    type<UiRect>(),
    type<Canvas>(),
    type<CanvasScaler>(),
    type<CanvasGroup>(),
    type<Raycaster>(),
    type<Mask>(),
    type<Image>(),
    type<RawImage>(),
    type<Text>(),
    type<SdfText>(),
    type<Button>(),
    type<Toggle>(),
    type<ToggleGroup>(),
    type<Dropdown>(),
    type<TextInput>(),
    type<ScrollView>(),
    type<ScrollBar>(),
    type<LayoutElement>(),
    type<Row>(),
    type<Column>(),
    type<Grid>(),
    type<SizeFitter>(),
    type<AspectFitter>(),
    type<Font>(),
    type<SpriteSheet>(),
    type<TextRenderer>(),
    type<SystemSheet>(),
};

} // namespace Engine
