/*
 * Shows one reward, either at rest through the Init overloads or in flight through SetConsumable.
 * In both groups the overload for a consumable finds the sprite and passes it to a simpler one,
 * then corrects what that one has set. SetProceduralGlow turns the icon into a blurred picture on
 * the GPU, in a render texture that this view owns until the next glow replaces it or the view is
 * destroyed.
 */
#include "client/world/rewards/reward_item_view.h"

#include "client/data/configuration/game_data.h"
#include "client/framework/localization/formatting.h"
#include "client/framework/support/transform_extensions.h"
#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/level_ui/inventory/consumable_data.h"
#include "core/board/config/consumable_type.h"
#include "engine/drawing/gpu/command_list.h"

namespace Highfold {

// Looks for the mark anywhere in the type's name. The amount of such a consumable counts minutes
// and not pieces.
static bool IsTimed(const ConsumableBalance& consumable) {
    return consumable.type.find("UL_Unlimited") != std::string::npos;
}

static void MakeOpaque(Engine::Graphic& graphic) {
    Engine::Colour colour = graphic.colour();
    colour.a = 1;
    graphic.setColour(colour);
}

bool RewardItemView::Init(const ConsumableBalance& consumable, bool isMainContainer) {
    const auto icon = Dunmere::Data::GameData::Get()->economyConfig.GetConsumableIcon(consumable.type);
    // Leaves before anything is changed, so neither the amount nor the glow is touched and no clip
    // plays.
    if (!icon) return false;
    Init(icon, consumable.amount);
    SetProceduralGlow(icon);
    if (IsTimed(consumable)) {
        // Has to follow the plain Init, which has just written the bare number. An amount of 90
        // becomes a countdown from ninety minutes, an hour and a half.
        m_amount->setText(Kesmar::Formatting::FormatInitialCountdownHMS(consumable.amount * Base::Minute));
    }
    m_glow->setSprite(icon);
    if (isMainContainer) {
        EnableGlow();
        MakeOpaque(*m_icon);
        if (consumable.type == ConsumableType::Stars) ShowAmount(false);
        // The scale goes to the parent, so whatever else stands under it grows too. It is a fixed
        // value, and a second call does not enlarge it further.
        transform()->parent()->setLocalScale({2.5f, 2.5f, 1});
    }
    m_animator->play(isMainContainer ? "RewardItem_Appear" : "RewardItem_Show");
    return true;
}

void RewardItemView::Init(Ref<Engine::Sprite> sprite, std::int64_t amount) {
    m_icon->setSprite(sprite);
    m_amount->setText(Kesmar::Formatting::FormatNumber(amount));
    ShowAmount(amount > 0);
}

void RewardItemView::Init(Ref<Engine::Sprite> sprite, std::int64_t amount, int baseScore, int levelTag) {
    Init(sprite, amount);
    SetProceduralGlow(sprite);
    // The tag stands for a bonus only: an amount of 120 over a base score of 100 shows "+20", and
    // equal numbers hide the tag.
    m_tag->setActive(amount != baseScore);
    if (amount == baseScore) return;
    // levelTag is an index into m_sprites, and at() throws when it is out of range. Without a
    // bonus the method has returned by now, and the index does not matter.
    m_tag->get<Engine::Image>()->setSprite(m_sprites.at(std::size_t(levelTag)));
    m_tag->getInChildren<Engine::SdfText>(Engine::See::All)->setText("+" + std::to_string(amount - baseScore));
    m_animator->play("RewardItem_Show");
}

// Switches the parent and not the text itself, so that anything beside the number under that
// parent goes with it.
void RewardItemView::ShowAmount(bool show) { m_amount->transform()->parent()->object()->setActive(show); }

// The flight

void RewardItemView::SetConsumable(const ConsumableBalance& consumable, bool showAmount) {
    m_consumable = consumable;
    auto icon = Dunmere::ConsumableSprites::Get(consumable.type);
    // The event controller is asked only when the common sprites have nothing for this type. If
    // neither knows it, icon stays empty and the next overload keeps the old picture.
    if (const auto skin = icon ? nullptr : m_eventController->GetSkinForEvent(consumable.type)) icon = skin->Token();
    // A timed consumable with showAmount keeps its label as it is, because its minutes must not be
    // written as a plain count.
    if (!showAmount || !IsTimed(consumable)) {
        ShowAmount(consumable.amount > 0);
        if (showAmount) m_amount->setText(Kesmar::Formatting::FormatNumber(consumable.amount));
    }
    SetConsumable(icon);
}

void RewardItemView::SetConsumable(Ref<Engine::Sprite> sprite) {
    if (sprite) m_icon->setSprite(sprite);
    const auto canvas = get<Engine::Canvas>();
    canvas->setOwnSorting(true);
    canvas->setSortingLayer("Popup");
    canvas->setSortingOrder(100);
    Kesmar::ForceRefreshLayout(get<Engine::UiRect>());
}

Running RewardItemView::Appear() { return Kesmar::RunCoroutine(object(), CoAppear()); }

Task RewardItemView::CoAppear() {
    m_animator->play(m_animations.appear->name());
    co_yield Co::Wait(m_animator);
}

// The glow

// The shaders take a whole texture, and a sprite may be only a part of one.
static Ref<Engine::Texture> CutOut(const Engine::Sprite& sprite) {
    const int x = int(sprite.rect().min.x), y = int(sprite.rect().min.y);
    // The casts cut off fractions, so a width of 63.9 gives 63 pixels.
    const int width = int(sprite.rect().size.x), height = int(sprite.rect().size.y);
    const Engine::Texture& whole = *sprite.texture();
    // A new asset, which the caller has to destroy.
    const auto part = Engine::makeAsset<Engine::Texture>(sprite.name(), width, height);
    for (int row = 0; row < height; ++row) {
        // Pixels lie row after row over the full width of the whole texture. With a width of 512
        // and a sprite at x 64, y 32, row 0 starts at 32 * 512 + 64 = 16448 and row 1 at 16960.
        part->setPixels(0, row, width, 1, &whole.pixels().at(std::size_t((y + row) * whole.width() + x)));
    }
    return part;
}

// One pass blurs along a single direction, so two at right angles are needed to spread the light
// over the area. Each call makes a material that the caller destroys.
static Ref<Engine::Material> BlurAlong(Vector3 direction) {
    const auto blur = Engine::makeAsset<Engine::Material>("Blur", Engine::Shader::find("PPFX/BlurChannelsGradually"));
    blur->set("_Radius", 100.f);
    blur->set("_Direction", direction);
    return blur;
}

void RewardItemView::SetProceduralGlow(Ref<Engine::Sprite> sprite) {
    constexpr int Size = 256;
    // Without a sprite the glow made before stays in place, as this comes ahead of its
    // destruction.
    if (!sprite) return;
    Engine::destroy(m_GlowRenderTexture);
    m_GlowRenderTexture = Engine::makeAsset<Engine::RenderTexture>("Glow", Size, Size);
    // A pass should not read the texture that it writes, so the blur goes from the glow to this
    // one and back. The result thus ends in m_GlowRenderTexture.
    const auto between = Engine::RenderTexture::temporary(Size, Size);
    const bool isWhole = sprite->rect().size == sprite->texture()->size(); // then nothing is decoded or copied
    const auto icon = isWhole ? sprite->texture() : CutOut(*sprite);
    const auto light = Engine::makeAsset<Engine::Material>("Glow", Engine::Shader::find("PPFX/GlowForRewards"));
    const auto vertical = BlurAlong({0, 1}), horizontal = BlurAlong({1, 0});

    Engine::CommandList commands;
    commands.copy(icon, m_GlowRenderTexture, light);
    commands.copy(m_GlowRenderTexture, between, vertical);
    commands.copy(between, m_GlowRenderTexture, horizontal);
    // The commands use the icon, the texture between and the materials, so they must be executed
    // before any of these is released or destroyed below.
    commands.execute();

    Engine::RenderTexture::release(between);
    // Only a cut-out belongs to this method. A whole texture is the sprite's own, and destroying
    // it would take the picture from everything that shows it.
    if (!isWhole) Engine::destroy(icon);
    for (const auto& material : {light, vertical, horizontal}) Engine::destroy(material);
    m_proceduralGlow->setTexture(m_GlowRenderTexture);
    MakeOpaque(*m_proceduralGlow);
}

} // namespace Highfold
