/*
 * Draws the picture of a camera to the screen with effects on top. The layer points the camera at
 * a texture before rendering and hands the finished image to the stack, which records copies and
 * effects into one command buffer and then executes it. The stack's update ages the effects,
 * disposes of those that are over and switches the layer on or off. Effects are filtered and
 * sorted anew for each image, so one that is left out still ages and may show later.
 */
#include "client/board_view/effects/post_processing_stack.h"

#include "engine/device/screen.h"
#include "engine/loop/time.h"
#include "engine/loop/wait.h"

#include <algorithm>
#include <stdexcept>

using Engine::CommandList;
using Engine::Screen;

// The layer

void PostProcessingLayer::wake() {
    m_camera = get<Engine::Camera>();
    using Self = PostProcessingLayer;
    // Stays for the life of the component, unlike the beforeRender listener, which comes and goes
    // with enable and disable.
    m_camera->imageReady.add(Engine::Event<Ref<Engine::RenderTexture>>::Listener::of<&Self::ImageReady>(this));
}

void PostProcessingLayer::BeforeRender() {
    if (m_camera->target) return; // somebody else takes a picture
    // The texture is kept from frame to frame and made anew only when the screen has changed its
    // size.
    if (!m_cameraTargetTexture || m_cameraTargetTexture->size() != Screen::size()) {
        if (m_cameraTargetTexture) Engine::destroy(m_cameraTargetTexture);
        m_cameraTargetTexture = Engine::makeAsset<Engine::RenderTexture>("camera", Screen::width(), Screen::height());
    }
    m_camera->target = m_cameraTargetTexture;
}

void PostProcessingLayer::ImageReady(Ref<Engine::RenderTexture> image) {
    // The camera may have drawn into a target that somebody else set; that image is not for the
    // stack.
    if (image != m_cameraTargetTexture) return;
    if (m_postProcessingStack) m_postProcessingStack->RenderImage(image, nullptr);
    // Frees the camera again. If the target stayed, BeforeRender would take it for somebody else's
    // and return early.
    m_camera->target = nullptr;
}

// It listens only while it is on: an event with listeners takes memory in every frame.
void PostProcessingLayer::enable() {
    m_camera->beforeRender.add(Engine::Event<>::Listener::of<&PostProcessingLayer::BeforeRender>(this));
}

void PostProcessingLayer::disable() {
    if (!m_camera) return;
    m_camera->beforeRender.remove(Engine::Event<>::Listener::of<&PostProcessingLayer::BeforeRender>(this));
    m_camera->target = nullptr;
}

void PostProcessingLayer::destroyed() {
    if (m_cameraTargetTexture) Engine::destroy(m_cameraTargetTexture);
}

// The stack

template<class T> static Ref<T> Find(const std::vector<Ref<T>>& blueprints, const std::string& type) {
    const auto found = std::find_if(blueprints.begin(), blueprints.end(),
                                    [&type](const Ref<T>& one) { return one->EffectName() == type; });
    if (found == blueprints.end()) throw std::invalid_argument("Missing post-processing effect: " + type);
    return *found;
}

// Sizes count half heights, so a wide screen needs more than 1 to be covered: 1920 x 1080 gives
// about 1.78. A tall screen keeps 1, which already covers its height.
static float FullScreenSize() { return std::max(1.f, float(Screen::width()) / float(Screen::height())); }

void PostProcessingStack::wake() {
    // Two copies, because both can be recorded with different sources before the buffer is
    // executed. With one shared material, the second texture would replace the first.
    m_initialCopyEffect = Engine::instantiate(m_copyEffectBlueprint, transform());
    m_initialCopyEffect->object()->setName("Initial Copy Effect");
    m_finalCopyEffect = Engine::instantiate(m_copyEffectBlueprint, transform());
    m_finalCopyEffect->object()->setName("Final Copy Effect");
    for (const auto& shader : m_prewarmShaderOnStart) shader->warmUp();
}

Ref<PostProcessingEffect> PostProcessingStack::CreateEffect(const std::string& type, Vector2 position,
                                                            float sizeMultiplier) {
    const Ref<PostProcessingEffect> effect = Engine::instantiate(Find(m_effectBlueprints, type), transform());
    const Ref<PostProcessingEffectCopy> copy = Engine::instantiate(m_copyEffectBlueprint, transform());
    // Gives both the same life. The copy also gets the same place and size below, and adds its own
    // small margin in CurrentSize.
    copy->SetLifeTime(effect->LifeTime());
    const float size = effect->MaxSize() * sizeMultiplier;
    for (const Ref<PostProcessingEffect>& one : {effect, Ref<PostProcessingEffect>(copy)}) {
        one->SetPosition(position);
        one->SetMaxSize(size);
    }
    m_effects.push_back({effect, copy});
    return effect;
}

void PostProcessingStack::AddEffect(const std::string& type, Vector2 position, float sizeMultiplier) {
    CreateEffect(type, position, sizeMultiplier);
}

void PostProcessingStack::AddEffect(const std::string& type, Vector2 position, Ref<Engine::Mesh> customMesh,
                                    float sizeMultiplier) {
    // The mesh is taken only if the template's type is `Existing`; otherwise SetMesh ignores it.
    CreateEffect(type, position, sizeMultiplier)->SetMesh(customMesh);
}

void PostProcessingStack::AddEffectAt(const std::string& type, Vector3 place) {
    const Ref<Engine::Camera> camera = Engine::Camera::main();
    const Ref<PostProcessingStack> stack = camera ? camera->get<PostProcessingStack>() : nullptr;
    if (!stack) return;
    const Vector3 seen = camera->worldToViewport(place);
    // From 0 to 1 over the view to -1 to 1: 0.75 becomes 0.5.
    stack->AddEffect(type, {seen.x * 2 - 1, seen.y * 2 - 1}, 1);
}

void PostProcessingStack::SetFullScreenEffect(const std::string& type, float lifeTime) {
    // Find comes first and may throw, so an unknown name leaves the present effect in place.
    const auto effect = Engine::instantiate(Find(m_fullScreenEffectBlueprints, type), transform());
    effect->SetMaxSize(FullScreenSize());
    effect->SetLifeTime(lifeTime);
    if (m_fullScreenEffect) m_fullScreenEffect->Dispose();
    m_fullScreenEffect = effect;
}

void PostProcessingStack::update() {
    // Decided before finished effects are removed, so the layer goes off one update after the last
    // of them.
    if (m_postProcessingLayer) m_postProcessingLayer->setEnabled(!m_effects.empty() || m_fullScreenEffect);
    const float deltaTime = Engine::Time::delta();
    std::erase_if(m_effects, [deltaTime](const PostProcessingEffectContainer& one) {
        // Either one coming to its end removes the pair, so neither is left without its partner.
        if (one.Effect->UpdateEffect(deltaTime) && one.CopyEffect->UpdateEffect(deltaTime)) return false;
        one.Effect->Dispose();
        one.CopyEffect->Dispose();
        return true;
    });
    if (m_fullScreenEffect && !m_fullScreenEffect->UpdateEffect(deltaTime)) {
        m_fullScreenEffect->Dispose();
        m_fullScreenEffect = nullptr;
    }
}

static bool HaveOverlap(const PostProcessingStack::Effects& effects) {
    for (std::size_t i = 0; i < effects.size(); ++i) {
        for (std::size_t j = 0; j < i; ++j) {
            if (effects[i].Effect->Overlaps(effects[j].Effect)) return true;
        }
    }
    return false;
}

void PostProcessingStack::RenderImage(Texture source, RenderTexture destination) {
    const auto width = source->width(), height = source->height();
    const RenderTexture intermediate = Engine::RenderTexture::temporary(width, height);
    const RenderTexture copy = Engine::RenderTexture::temporary(width, height);
    // Never empty when m_effects is not: the largest effect has nothing accepted before it to
    // overlap, so it passes.
    const Effects effects = GetFilteredEffects(m_effects, m_maxEffectOverlaps);
    // An effect can read what others have drawn only from a texture, which then has to come to the screen.
    const bool chained = m_fullScreenEffect ? !effects.empty() : HaveOverlap(effects);

    m_commandBuffer.clear();
    // The plain picture goes down first and the effects over it. If the result must be read again,
    // both go to the intermediate texture instead of the destination.
    if (!effects.empty()) {
        const RenderTexture target = chained ? intermediate : destination;
        CopyExistingTexture(source, target, *m_initialCopyEffect);
        RenderEffects(effects, source, target, copy);
    }
    // The last pass to the destination. With no effects it shows the source itself; with chained
    // ones, the intermediate texture. A full-screen effect does this pass if there is one,
    // otherwise the final copy. Effects that do not overlap, without a full-screen one, are
    // already at the destination.
    if (chained || m_effects.empty()) {
        PostProcessingEffect& effect =
            m_fullScreenEffect ? static_cast<PostProcessingEffect&>(*m_fullScreenEffect) : *m_finalCopyEffect;
        CopyExistingTexture(m_effects.empty() ? source : Texture(intermediate), destination, effect);
    }
    // The recorded draws use both temporary textures, so these can be released only afterwards.
    m_commandBuffer.execute();
    Engine::RenderTexture::release(intermediate);
    Engine::RenderTexture::release(copy);
}

void PostProcessingStack::CopyExistingTexture(Texture source, RenderTexture destination, PostProcessingEffect& effect) {
    effect.MaterialInstance()->setMainTexture(source);
    // Place and size are set at each use, so the copy still covers the screen after its shape has
    // changed.
    effect.SetPosition({});
    effect.SetMaxSize(FullScreenSize());
    m_commandBuffer.setTarget(destination, CommandList::Load::Clear);
    effect.Render(m_commandBuffer);
}

// Goes from the largest effect to the smallest and keeps those that fit the limit. `overlapped`
// collects the accepted effects that a smaller accepted one touches, and may hold at most
// maxOverlaps of them. With a limit of 2 and four effects of sizes 4, 3, 2 and 1 that all touch,
// accepting 3 marks 4, and accepting 2 marks 3; size 1 would mark 2 as a third and is dropped. The
// result is sorted from small to large, which is the order of drawing.
PostProcessingStack::Effects PostProcessingStack::GetFilteredEffects(const Effects& effects, int maxOverlaps) {
    if (effects.size() < 2) return effects;
    Effects sorted = effects; // the smallest first
    // Stable, so that effects of equal size keep the order in which they came and do not swap
    // between frames.
    std::stable_sort(sorted.begin(), sorted.end(),
                     [](const auto& a, const auto& b) { return a.Effect->CurrentSize() < b.Effect->CurrentSize(); });

    using Found = std::vector<Ref<PostProcessingEffect>>;
    Found accepted, overlapped;
    const auto isOverlapped = [&overlapped](const Ref<PostProcessingEffect>& effect) {
        return std::find(overlapped.begin(), overlapped.end(), effect) != overlapped.end();
    };
    // Near twins: the same name, with size and place less than 0.001 apart. A second one would use
    // up the limit and show hardly anything new.
    const auto areSame = [](const PostProcessingEffect& a, const PostProcessingEffect& b) {
        return a.object()->name() == b.object()->name() && std::abs(a.CurrentSize() - b.CurrentSize()) < 0.001f &&
               (a.Position() - b.Position()).length() < 0.001f;
    };
    const auto accepts = [&](const PostProcessingEffect& effect) {
        Found below;
        for (const auto& other : accepted) {
            if (effect.Overlaps(other)) below.push_back(other);
        }
        if (below.empty()) return true;
        if (maxOverlaps < 1 || int(overlapped.size()) > maxOverlaps) return false;
        Found added;
        for (const auto& other : below) {
            if (areSame(effect, *other)) return false;
            // An effect already marked costs nothing more, so several small ones may lie over the
            // same large one.
            if (!isOverlapped(other)) added.push_back(other);
        }
        if (int(overlapped.size() + added.size()) > maxOverlaps) return false;
        overlapped.insert(overlapped.end(), added.begin(), added.end());
        return true;
    };
    // Going backwards, an erase moves only entries that have been visited already.
    for (std::size_t i = sorted.size(); i-- > 0;) {
        if (accepts(*sorted[i].Effect)) {
            accepted.push_back(sorted[i].Effect);
        } else {
            sorted.erase(sorted.begin() + std::ptrdiff_t(i));
        }
    }
    return sorted;
}

void PostProcessingStack::RenderEffects(const Effects& effects, Texture source, RenderTexture destination,
                                        RenderTexture copy) {
    for (std::size_t i = 0; i < effects.size(); ++i) {
        const auto& [effect, copyEffect] = effects[i];
        // The copied area has to follow the size the effect has now, or its shader would read
        // beyond what was copied.
        copyEffect->SetRelativeSize(effect->RelativeSize());
        // The same test as in HaveOverlap, so when it holds, the destination is the intermediate
        // texture and can be read.
        const bool isAboveOthers = std::any_of(effects.begin(), effects.begin() + std::ptrdiff_t(i),
                                               [&](const auto& drawn) { return effect->Overlaps(drawn.Effect); });
        if (isAboveOthers) { // nothing can be read where it is drawn to
            copyEffect->MaterialInstance()->setMainTexture(destination);
            m_commandBuffer.setTarget(copy, CommandList::Load::Clear);
            copyEffect->Render(m_commandBuffer);
            // Back to the picture with Keep, since clearing would lose what has been drawn so far.
            m_commandBuffer.setTarget(destination, CommandList::Load::Keep);
        }
        // An effect that touches no earlier one can read the untouched source, which saves a copy.
        effect->MaterialInstance()->setMainTexture(isAboveOthers ? Texture(copy) : source);
        effect->Render(m_commandBuffer);
    }
}

void ShockwaveEffectDelayed::enable() { Engine::start(this, AddEffect()); }

Engine::Routine ShockwaveEffectDelayed::AddEffect() {
    co_yield Engine::Seconds(delay);
    // The position is read after the delay, so the effect appears where the object is by then.
    // Without a stack on the main camera nothing happens.
    PostProcessingStack::AddEffectAt(effectName, transform()->position());
}
