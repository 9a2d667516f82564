/*
 * Gathers the quads and triangles painted for one view into common lists and draws them in the
 * order of painting, with one call for each run of paints that need the same shader, values,
 * textures and mask state. begin comes first. Then each paint passes through prepare, which goes
 * on with the last batch or opens a new one, and add, which copies its vertices. end uploads the
 * lists, draws the batches and empties the lists. Masks are batches too, which count in the
 * stencil.
 */
#include "engine/drawing/batches.h"

#include "engine/drawing/gpu.h"
#include "engine/drawing/shader_program.h"

#include <GLES3/gl3.h>
#include <algorithm>
#include <cstddef>

namespace Engine {

Batches::Batches() {
    glGenVertexArrays(1, &m_arrays);
    glGenBuffers(1, &m_vertexBuffer);
    glGenBuffers(1, &m_cornerBuffer);
    glBindVertexArray(m_arrays);
    glBindBuffer(GL_ARRAY_BUFFER, m_vertexBuffer);
    // The vertex array remembers this binding, so end binds only the array before it fills the
    // corners. GL_ARRAY_BUFFER is not remembered so: each attribute keeps the buffer that is bound
    // when it is set up.
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, m_cornerBuffer);
    const auto attribute = [](unsigned place, int size, GLenum type, std::size_t offset) {
        glEnableVertexAttribArray(place);
        glVertexAttribPointer(place, size, type, type == GL_UNSIGNED_BYTE, sizeof(Vertex),
                              reinterpret_cast<const void*>(offset));
    };
    attribute(0, 3, GL_FLOAT, offsetof(Vertex, position));
    attribute(1, 2, GL_FLOAT, offsetof(Vertex, uv));
    attribute(2, 4, GL_UNSIGNED_BYTE, offsetof(Vertex, colour));
    attribute(3, 2, GL_FLOAT, offsetof(Vertex, extra));
}

Batches::~Batches() {
    glDeleteVertexArrays(1, &m_arrays);
    glDeleteBuffers(1, &m_vertexBuffer);
    glDeleteBuffers(1, &m_cornerBuffer);
}

void Batches::begin(const ViewMatrix& view) {
    m_view = view;
    // end has emptied the batches, so a paint remembered from the last view has none left. Without
    // this, prepare would return early and quads would write to the back of an empty list.
    m_isPaintKnown = false;
    m_defaultShader = Shader::find("Sprites/Default").get();
    m_maskShader = Shader::find("Sprites/Mask").get();
}

void Batches::prepare(const Paint& paint) {
    // A paint with properties of its own is always gathered anew, as their values may differ
    // behind the same pointer. The mask state is not compared; paintTo forgets the paint instead.
    const bool isKnown = m_isPaintKnown && paint.texture == m_paint.texture && paint.material == m_paint.material &&
                         !paint.properties && !m_paint.properties && paint.onlyInMasks == m_paint.onlyInMasks;
    if (isKnown) return;
    m_paint = paint;
    m_isPaintKnown = true;

    static const Property MainTexture = "_MainTex";
    const Material* material = paint.material;
    const Shader* shader = m_does != Does::Show ? m_maskShader : material ? material->shader().get() : nullptr;
    if (!shader) shader = m_defaultShader;
    // Properties of the paint win over those of the material. The pointer argument is not read and
    // only gives T.
    const auto find = [&]<class T>(Property name, const T*) {
        const T* value = paint.properties ? paint.properties->find<T>(name) : nullptr;
        return value || !material ? value : material->find<T>(name);
    };
    constexpr const PropertyValue::Picture* Picture = nullptr;

    Batch next{shader, m_values.size(), m_textures.size(),     m_corners.size(),
               0,      m_does,          std::uint8_t(m_depth), paint.onlyInMasks};
    m_mapping = {};
    for (const Shader::Input& input : shader->m_inputs) {
        if (input.isTexture()) {
            const PropertyValue::Picture* picture = find(input.name, Picture);
            const bool isMain = input.name == MainTexture;
            const Texture* texture = isMain && paint.texture ? paint.texture
                                     : picture               ? picture->texture.get()
                                                             : nullptr;
            const Vector2 offset = isMain && picture ? picture->offset : Vector2();
            // add maps the uv for the main texture alone, so any other one is asked for as whole.
            const bool isWhole = !isMain || shader->m_takesWholeTextures || offset != Vector2();
            const Gpu::Place place = Gpu::current()->place(texture ? *texture : *Texture::white(), isWhole);
            if (isMain) m_mapping = {place.scale, place.offset + offset};
            m_textures.push_back(place.texture);
        } else if (input.size() == 16) {
            const Pose* matrix = find(input.name, static_cast<const Pose*>(nullptr));
            const Pose pose = matrix ? *matrix : Pose();
            for (const Vector3& axis : {pose.x, pose.y, pose.z, pose.origin}) {
                m_values.insert(m_values.end(), {axis.x, axis.y, axis.z, &axis == &pose.origin ? 1.f : 0.f});
            }
        } else {
            const Colour* colour = find(input.name, static_cast<const Colour*>(nullptr));
            const std::array<float, 4> value =
                colour ? std::array{colour->r, colour->g, colour->b, colour->a} : input.initial;
            m_values.insert(m_values.end(), value.begin(), value.begin() + input.size());
        }
    }

    if (!m_batches.empty()) {
        const Batch& last = m_batches.back();
        // Looking only at the last batch keeps the order of painting. The shader is compared
        // first: an equal one has the same inputs, so both ranges are equally long and std::equal
        // stays inside the lists.
        const bool isSame = last.shader == next.shader && last.does == next.does && last.depth == next.depth &&
                            last.onlyInMasks == next.onlyInMasks &&
                            std::equal(m_values.begin() + std::ptrdiff_t(next.firstValue), m_values.end(),
                                       m_values.begin() + std::ptrdiff_t(last.firstValue)) &&
                            std::equal(m_textures.begin() + std::ptrdiff_t(next.firstTexture), m_textures.end(),
                                       m_textures.begin() + std::ptrdiff_t(last.firstTexture));
        if (isSame) {
            // The values just gathered are dropped, but m_mapping stays new, so pictures at
            // different places of one GPU texture can share a call.
            m_values.resize(next.firstValue);
            m_textures.resize(next.firstTexture);
            return;
        }
    }
    m_batches.push_back(next);
}

void Batches::add(std::span<const Vertex> vertices) {
    const std::size_t first = m_vertices.size();
    m_vertices.insert(m_vertices.end(), vertices.begin(), vertices.end());
    for (std::size_t i = first; i < m_vertices.size(); ++i) {
        // With scale 0.25 and offset 0.5, a uv of 1 becomes 0.75.
        m_vertices[i].uv = m_vertices[i].uv * m_mapping.scale + m_mapping.offset;
    }
}

void Batches::quads(const Paint& paint, std::span<const Vertex> vertices) {
    prepare(paint);
    // Runs before add, as it counts from the old end of the vertices. After 100 others, four
    // vertices give the triangles 100, 101, 102 and 100, 102, 103.
    for (auto corner = std::uint32_t(m_vertices.size()); corner < m_vertices.size() + vertices.size(); corner += 4) {
        m_corners.insert(m_corners.end(), {corner, corner + 1, corner + 2, corner, corner + 2, corner + 3});
    }
    add(vertices);
    m_batches.back().corners = m_corners.size() - m_batches.back().firstCorner;
}

void Batches::triangles(const Paint& paint, std::span<const Vertex> vertices, std::span<const std::uint16_t> corners) {
    prepare(paint);
    const auto first = std::uint32_t(m_vertices.size());
    for (const std::uint16_t corner : corners) m_corners.push_back(first + corner);
    add(vertices);
    m_batches.back().corners = m_corners.size() - m_batches.back().firstCorner;
}

void Batches::beginMask() {
    // useMask fills in lastBatch and raises the depth, so the shape itself is still tested against
    // the masks around it.
    m_masks.push_back({m_batches.size(), 0});
    paintTo(Does::Shape);
}

void Batches::useMask() {
    m_masks.back().lastBatch = m_batches.size();
    ++m_depth;
    paintTo(Does::Show);
}

// The shape is painted once more and takes back what it has marked.
void Batches::endMask() {
    --m_depth;
    for (std::size_t i = m_masks.back().firstBatch; i < m_masks.back().lastBatch; ++i) {
        // The copy keeps its corners, values and depth: the same triangles are drawn again, and
        // only the change to the stencil differs.
        m_batches.push_back(m_batches[i]);
        m_batches.back().does = Does::Unshape;
    }
    m_masks.pop_back();
    paintTo(Does::Show);
}

void Batches::paintTo(Does does) {
    m_does = does;
    m_isPaintKnown = false;
}

// The highest bit of a stencil marks the masks of sprites, the others count the masks around a place.
static void setStencil(GLenum test, int value, unsigned bits, GLenum change, unsigned changedBits) {
    glEnable(GL_STENCIL_TEST);
    glStencilFunc(test, value, bits);
    glStencilOp(GL_KEEP, GL_KEEP, change);
    glStencilMask(changedBits);
}

void Batches::setMasks(const Batch& batch) const {
    constexpr unsigned Sprites = 0x80, Depth = 0x7f;
    switch (batch.does) {
    case Does::Show:
        if (batch.depth == 0 && !batch.onlyInMasks) return glDisable(GL_STENCIL_TEST);
        // At depth 2 with onlyInMasks the value is 130 and all eight bits must agree; without it
        // the value is 2 and the highest bit is ignored. The last 0 keeps the batch from writing
        // to the stencil.
        setStencil(GL_EQUAL, batch.depth | (batch.onlyInMasks ? int(Sprites) : 0),
                   (batch.depth ? Depth : 0) | (batch.onlyInMasks ? Sprites : 0), GL_KEEP, 0);
        break;
    case Does::Shape:
        // At depth 1 a pixel goes from 1 to 2 and then fails the test, so triangles of the shape
        // that overlap count once.
        setStencil(GL_EQUAL, batch.depth, Depth, GL_INCR, Depth);
        break;
    case Does::Unshape:
        // The way back: 2 becomes 1, again once for each pixel.
        setStencil(GL_EQUAL, batch.depth + 1, Depth, GL_DECR, Depth);
        break;
    case Does::ShapeForSprites:
        setStencil(GL_ALWAYS, Sprites, Sprites, GL_REPLACE, Sprites);
        break;
    }
}

void Batches::end() {
    glBindVertexArray(m_arrays);
    glBindBuffer(GL_ARRAY_BUFFER, m_vertexBuffer);
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(m_vertices.size() * sizeof(Vertex)), m_vertices.data(), GL_STREAM_DRAW);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(m_corners.size() * sizeof(std::uint32_t)), m_corners.data(),
                 GL_STREAM_DRAW);
    for (const Batch& batch : m_batches) {
        if (!batch.shader->m_program) batch.shader->m_program = std::make_unique<ShaderProgram>(*batch.shader);
        batch.shader->m_program->use(m_view, m_values.data() + batch.firstValue,
                                     m_textures.data() + batch.firstTexture);
        setMasks(batch);
        // The last argument counts bytes: a batch from corner 6 starts at 24.
        glDrawElements(GL_TRIANGLES, GLsizei(batch.corners), GL_UNSIGNED_INT,
                       reinterpret_cast<const void*>(batch.firstCorner * sizeof(std::uint32_t)));
    }
    calls += int(m_batches.size());
    m_vertices.clear();
    m_corners.clear();
    m_batches.clear();
    m_values.clear();
    m_textures.clear();
}

} // namespace Engine
