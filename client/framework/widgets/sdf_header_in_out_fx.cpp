/*
 * Moves the characters of a text along an arc by rewriting their vertices in each update. A layout
 * of the text only sets a flag; the next UpdateMesh then copies the fresh vertices and draws a new
 * random order. AnimT turns the common drivers m_driver and m_fade into each character's own
 * progress, and Place computes position, stretch and opacity from it. Enabling chooses the orders
 * anew.
 */
#include "client/framework/widgets/sdf_header_in_out_fx.h"

#include "engine/loop/time.h"
#include "engine/math/pose.h"

#include <algorithm>
#include <cmath>
#include <random>
#include <stdexcept>

using Engine::Vector2;
using Engine::Vector3;
using LaidOut = Base::Callback<void(Engine::Ref<Engine::TextGraphic>)>;

void SdfHeaderInOutFx::wake() {
    m_TextComponent = get<Engine::SdfText>();
    Hide(); // it may be drawn before the first update
}

void SdfHeaderInOutFx::enable() {
    Engine::TextGraphic::laidOut().add(LaidOut::of<&SdfHeaderInOutFx::HandleLaidOut>(this));
    Init();
}

void SdfHeaderInOutFx::disable() {
    Engine::TextGraphic::laidOut().remove(LaidOut::of<&SdfHeaderInOutFx::HandleLaidOut>(this));
    Hide();
}

// As it is laid out. A placed character has its own opacity.
void SdfHeaderInOutFx::Hide() { m_TextComponent->setColour(m_TextComponent->colour().withAlpha(0)); }

void SdfHeaderInOutFx::HandleLaidOut(Engine::Ref<Engine::TextGraphic> text) {
    // The event is shared by all texts, so those of others must be filtered out.
    if (text == m_TextComponent) m_hasTextChanged = true;
}

void SdfHeaderInOutFx::Init() {
    m_TextComponent->rebuild();
    const auto choose = [](animType wanted, animType last) {
        // Any gives 0 to 3, so it never yields Edges. Cycle goes on from the order used last:
        // after Edges, (4 + 1) % 5 leads back to Left.
        if (wanted == animType::Any) return animType(Engine::Random::range(0, 4));
        if (wanted == animType::Cycle) return animType((int(last) + 1) % 5);
        return wanted;
    };
    actualAnimType = choose(animationType, actualAnimType);
    actualFadeType = choose(fadeType, actualFadeType);
    m_hasTextChanged = true;
    m_isInitialised = true;
}

void SdfHeaderInOutFx::update() {
    if (!m_isInitialised) Init();
    UpdateMesh();
}

// The numbers below `count` in another order. They come from a source of their own, because everybody else's chance
// would begin anew with the seed.
void SdfHeaderInOutFx::SetupRnd(int count) {
    std::minstd_rand random{unsigned(Engine::Time::frame())};
    m_rnd.assign(std::size_t(count), 0);
    for (int i = 0; i < count; ++i) {
        // Shuffles while it fills, so each number from 0 to count - 1 occurs once. With j = 0, 0,
        // 1 for three characters, the list grows from 0 to 1, 0 and then to 1, 2, 0.
        const std::size_t j = random() % unsigned(i + 1);
        m_rnd[std::size_t(i)] = m_rnd[j];
        m_rnd[j] = i;
    }
}

// How far a character has come, from 0 to 1, when the driver of all is at `t`.
float SdfHeaderInOutFx::AnimT(float t, float duration, int i, int n, animType order) const {
    const int last = n - 1;
    // For five characters this gives 0, 2, 4, 3, 1, from the outside in. Center turns it into 4,
    // 2, 0, 1, 3, from the middle out.
    const int edge = 2 * i <= last ? 2 * i : 2 * (last - i) + 1; // 0 is the first, 1 the last, 2 the second ...
    const int index = [&] {
        switch (order) {
        case animType::Left:
            return i;
        case animType::Center:
            return last - edge;
        case animType::Right:
            return last - i;
        case animType::Random:
            return m_rnd[std::size_t(i)];
        case animType::Edges:
            return edge;
        default:
            // Any and Cycle end here; Init has to replace them by a real order first.
            throw std::invalid_argument("Characters cannot come in this order");
        }
    }();
    if (duration == 0) duration = 0.001f;
    // Starts are spread so that the last character arrives just at t = 1. With five characters and
    // a duration of 0.6 they are 0.1 apart: index 3 runs from 0.3 to 0.9, index 4 from 0.4 to 1. A
    // single character starts at 0.
    const float begin = last > 0 ? (1 - duration) / float(last) * float(index) : 0;
    return std::clamp((t - begin) / duration, 0.f, 1.f);
}

void SdfHeaderInOutFx::UpdateMesh() {
    const int count = int(m_TextComponent->characters().size());
    if (m_hasTextChanged) {
        // Place always starts from this copy and never from its own output, otherwise the movement
        // would add up from frame to frame.
        m_cachedMeshInfo = m_TextComponent->vertices();
        SetupRnd(count);
        m_hasTextChanged = false;
    }
    if (count == 0) return;
    for (int i = 0; i < count; ++i) {
        Place(i, AnimT(m_driver, singleAnimDuration, i, count, actualAnimType),
              AnimT(m_fade, singleFadeDuration, i, count, actualFadeType));
    }
    m_TextComponent->verticesChanged();
}

void SdfHeaderInOutFx::Place(int i, float progress, float fade) {
    const Engine::TextCharacter& character = m_TextComponent->characters()[std::size_t(i)];
    if (!character.isVisible) return;
    const Engine::Vertex* laidOut = &m_cachedMeshInfo[character.firstVertex];
    const Vector2 centre = (laidOut[0].position + laidOut[2].position) * 0.5f;

    // A damped swing from the start radius to the end radius. With the defaults it is 100 at
    // progress 0, overshoots to about 941 at 0.1 and is within 0.02 of 700 at 1.
    const float radius =
        (m_radiusStart - m_radiusEnd) * std::exp(-progress * m_attenuation) * std::cos(progress * m_freq) + m_radiusEnd;
    // Makes a character tall inside the final arc and flat beyond it: about 0.23 at radius 941,
    // and 1 at rest.
    const float stretch = std::pow(m_radiusEnd / radius, m_scaleMultiplier);
    // Distance along the final arc equals the x in the flat layout. A centre at 350 gives 0.5
    // radians on radius 700 and comes to rest near (336, -86); one at x = 0 rests at y = 0.
    const float angle = centre.x / m_radiusEnd;
    const auto pose = Engine::Pose::of({radius * std::sin(angle), radius * std::cos(angle) - m_radiusEnd},
                                       {0, 0, -angle / Engine::Degrees}, {m_scale, stretch * m_scale, m_scale});
    // Opacity is full from a progress of 0.2 on, unless the fade or a scale below 1 lowers it.
    const float alpha = fade * std::min(5 * progress, 1.f) * std::clamp(m_scale, 0.f, 1.f);
    for (std::size_t corner = 0; corner < 4; ++corner) {
        Engine::Vertex& vertex = m_TextComponent->vertices()[character.firstVertex + corner];
        vertex.position = pose.point(laidOut[corner].position - Vector3(centre));
        vertex.colour.a = std::uint8_t(alpha * 255);
    }
}

// A cubic Bézier curve: it starts at p0 and ends at p3, while p1 and p2 pull it. At t = 0.5 the
// weights are 1/8, 3/8, 3/8 and 1/8.
Vector3 SdfHeaderInOutFx::Cubic(Vector3 p0, Vector3 p1, Vector3 p2, Vector3 p3, float t) {
    const float s = 1 - t;
    return p0 * (s * s * s) + p1 * (3 * s * s * t) + p2 * (3 * s * t * t) + p3 * (t * t * t);
}
