/*
 * Draws what each background camera sees, with the characters hidden, and stores it as a PNG whose
 * name goes to the story manager. A camera with a PPFX effect is drawn small, blurred in two
 * passes and then enlarged; one without is drawn straight at the output size. All cameras share
 * the same targets and picture, so each result has to be written to its file before the next
 * camera is drawn.
 */
#include "client/story/journal/level_background_creator.h"

#include "client/board_view/effects/ppfx.h"
#include "client/data/player.h"
#include "client/story/content/story_manager.h"
#include "client/story/cutscene/cutscene_controller.h"
#include "engine/content/files.h"
#include "engine/device/screen.h"
#include "engine/drawing/gpu/command_list.h"

#include <algorithm>
#include <cmath>

using Engine::RenderTexture;
using Engine::Texture;

void LevelBackgroundCreator::CreateBackgrounds() {
    if (!m_backgroundCameras.empty() && Engine::CommandList::canDraw()) TakeSnapshots();
}

void LevelBackgroundCreator::HideActors() {
    for (const auto& root : m_actionRoots) {
        for (int i = 0; i < root->childCount(); ++i) {
            const auto child = root->child(i)->object();
            const bool isCharacter = child->tag() == Highfold::CutsceneController::CHARACTER_TAG;
            // Only direct children of a root are tested, by tag or by a name that contains
            // "Action" in exactly this case.
            if (isCharacter || child->name().find("Action") != std::string::npos) child->setActive(false);
        }
    }
    for (const auto& object : m_disabledObjects) object->setActive(false);
}

static void BlurPass(Ref<RenderTexture> from, Ref<RenderTexture> to, Vector3 direction, float radius) {
    const auto material = Engine::makeAsset<Engine::Material>("Blur", Engine::Shader::find("PPFX/Blur"));
    material->set("_Direction", direction);
    material->set("_Radius", radius);
    Engine::CommandList commands;
    commands.copy(from, to, material);
    commands.execute();
    // The recorded copy uses the material, so it may go only after the commands were executed.
    Engine::destroy(material);
}

static void RenderOnce(Engine::Camera& camera, Ref<RenderTexture> target) {
    camera.target = target;
    camera.setEnabled(true);
    camera.object()->setActive(true);
    camera.render();
    // The camera is left off and without a target, whatever its state was before, so it cannot
    // draw into a target that TakeSnapshots destroys.
    camera.object()->setActive(false);
    camera.setEnabled(false);
    camera.target = nullptr;
}

static Ref<RenderTexture> MakeTarget(const char* name, float shareOfScreen) {
    const Vector2 size = Engine::Screen::size() * shareOfScreen;
    // Rounded up, so that a small share never gives a side of 0: 1170 * 0.25 = 292.5 becomes 293.
    return Engine::makeAsset<RenderTexture>(name, int(std::ceil(size.x)), int(std::ceil(size.y)));
}

// A picture that will be blurred is drawn small, blurred by as much less, and enlarged: that looks the same, and takes
// a small part of the work.
void LevelBackgroundCreator::TakeSnapshots() {
    constexpr float BlurredShare = 0.25f;
    // The cap keeps the stored picture from being larger than the screen.
    const auto scaled = MakeTarget("Scaled", std::min(m_resize, 1.f));
    const auto source = MakeTarget("Snapshot", BlurredShare), blurBuffer = MakeTarget("BlurBuffer", BlurredShare);
    const auto picture =
        Engine::makeAsset<Texture>("Background", scaled->width(), scaled->height(), Engine::TextureFormat::Rgb24);
    HideActors();

    std::vector<std::string> files;
    for (std::size_t i = 0; i < m_backgroundCameras.size(); ++i) {
        const auto effect = m_backgroundCameras[i]->get<PPFX>();
        RenderOnce(*m_backgroundCameras[i], effect ? source : scaled);
        if (effect) {
            // The radius shrinks with the picture: a blurRadius of 8 becomes 2 here. The first
            // pass goes into the buffer and the second comes back, so the finished blur is in the
            // source that Scale reads.
            BlurPass(source, blurBuffer, {0, 1}, effect->blurRadius * BlurredShare);
            BlurPass(blurBuffer, source, {1, 0}, effect->blurRadius * BlurredShare);
            Scale(source, scaled);
        }
        picture->copyFrom(scaled, {{}, scaled->size()});
        // Numbered by camera, so a failed write leaves a gap: if the second of three fails, the
        // list holds bg_0.png and bg_2.png.
        const std::string file = "bg_" + std::to_string(i) + ".png";
        if (CacheTexture(file, *picture)) files.push_back(file); // else the file may show an earlier place
    }
    for (const auto& target : {source, scaled, blurBuffer}) Engine::destroy(target);
    Engine::destroy(picture);
    // Replaces the earlier list even if no file could be written, so old names do not linger.
    Dunmere::Player::Instance()->StoryManager().LevelBackgrounds = std::move(files);
}

void LevelBackgroundCreator::Scale(Ref<Texture> texture, Ref<RenderTexture> target) {
    Engine::CommandList commands;
    commands.copy(texture, target);
    commands.execute();
}

bool LevelBackgroundCreator::CacheTexture(const std::string& filename, const Texture& texture) {
    // The list in the story manager holds bare file names; a reader has to add this same folder.
    return Engine::Files::write(Engine::Folders::temporaryCache() + "/" + filename, texture.png());
}
