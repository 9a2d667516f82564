/*
 * Gathers what is painted for one view and saves calls by letting a paint join an earlier batch of
 * the same kind, as long as nothing painted since then shows beneath it. quads and triangles go
 * through add, which drops what would not show, has choose find the batch, and hangs a piece, a
 * run of corners with its bounds, onto the batch's chain. end walks the chains, lays the corners
 * of each batch side by side, uploads, draws and empties the lists. begin must come before
 * painting, as it makes the piece 0 that stands for the end of a chain.
 */
#include "engine/drawing/gpu/batches.h"

#include "engine/drawing/gpu/gpu.h"
#include "engine/drawing/gpu/shader_program.h"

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
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, m_cornerBuffer);
    const auto attribute = [](unsigned place, int size, GLenum type, std::size_t offset) {
        glEnableVertexAttribArray(place);
        // Bytes are normalised: 255 reaches the shader as 1, and 51 as 0.2.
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

constexpr Rect Everywhere{{-1e9f, -1e9f}, {2e9f, 2e9f}};

void Batches::begin(const ViewMatrix& view) {
    m_view = view;
    m_masks.clear(); // what threw has left some
    m_mask = 0;
    // This also forgets the last paint, whose m_batch would point into a list that end has
    // emptied.
    paintTo(Does::Show);
    // The chains use 0 for no piece, and add reads the back of this list, so it must not be empty
    // while something is painted.
    m_pieces.resize(1); // the first one stands for none
    m_defaultShader = Shader::find("Sprites/Default").get();
    m_maskShader = Shader::find("Sprites/Mask").get();
}

void Batches::quads(const Paint& paint, std::span<const Vertex> vertices) {
    const auto first = add(paint, vertices);
    if (!first) return;
    for (std::uint32_t corner = *first; corner < *first + vertices.size(); corner += 4) {
        m_corners.insert(m_corners.end(), {corner, corner + 1, corner + 2, corner, corner + 2, corner + 3});
    }
    // Corners are appended only for the newest piece, so its run reaches to the end of the list,
    // also when add has widened a piece that had some already.
    m_pieces.back().corners = m_corners.size() - m_pieces.back().firstCorner;
}

void Batches::triangles(const Paint& paint, std::span<const Vertex> vertices, std::span<const std::uint16_t> corners) {
    const auto first = add(paint, vertices);
    if (!first) return;
    for (const std::uint16_t corner : corners) m_corners.push_back(*first + corner);
    m_pieces.back().corners = m_corners.size() - m_pieces.back().firstCorner;
}

// Gives the number of the first vertex, or none when nothing of them would show. The last piece gets the corners.
std::optional<std::uint32_t> Batches::add(const Paint& paint, std::span<const Vertex> vertices) {
    constexpr Rect Screen{{-1, -1}, {2, 2}};
    const Rect bounds = shaderOf(paint).m_movesSurfaces ? Everywhere : boundsOf(vertices);
    // True for an empty span as well, so nothing is added for one.
    const bool isTransparent = std::ranges::all_of(vertices, [](const Vertex& vertex) { return vertex.colour.a == 0; });
    if (isTransparent || !bounds.overlaps(Screen)) return std::nullopt;

    Batch& batch = m_batches[choose(paint, bounds)];
    batch.bounds = batch.last != 0 ? batch.bounds.with(bounds) : bounds;
    // Neighbours become one piece, if that covers no more than they do.
    const auto area = [](const Rect& rect) { return rect.size.x * rect.size.y; };
    Piece& newest = m_pieces.back();
    const Rect both = newest.bounds.with(bounds);
    // Two squares of 1 x 1 side by side cover 2 together and are joined. With a gap of 1 they
    // would cover 3, and the gap would needlessly keep later paints from joining earlier batches.
    // Only the newest piece can grow, as the corners of a piece must follow each other.
    if (batch.last != 0 && batch.last + 1 == m_pieces.size() && area(both) <= area(newest.bounds) + area(bounds)) {
        newest.bounds = both;
    } else {
        (batch.last != 0 ? m_pieces[batch.last].next : batch.first) = m_pieces.size();
        batch.last = m_pieces.size();
        m_pieces.push_back({m_corners.size(), 0, 0, bounds});
    }
    const std::size_t first = m_vertices.size();
    m_vertices.insert(m_vertices.end(), vertices.begin(), vertices.end());
    for (std::size_t i = first; i < m_vertices.size(); ++i) {
        m_vertices[i].uv = m_vertices[i].uv * m_mapping.scale + m_mapping.offset;
    }
    return std::uint32_t(first);
}

const Shader& Batches::shaderOf(const Paint& paint) const {
    const Shader* shader = m_does != Does::Show ? m_maskShader
                           : paint.material     ? paint.material->shader().get()
                                                : nullptr;
    return shader ? *shader : *m_defaultShader;
}

// Where they come to lie on the screen, as far as that can be said.
Rect Batches::boundsOf(std::span<const Vertex> vertices) const {
    // These are the factors of x, y and z in w. When they are 0, w is the same for all points, and
    // place does not divide by it.
    const bool isFlat = m_view[3] == 0 && m_view[7] == 0 && m_view[11] == 0; // otherwise far things are smaller
    if (!isFlat || vertices.empty()) return Everywhere;
    const auto place = [this](Vector3 p) -> Rect {
        return {{m_view[0] * p.x + m_view[4] * p.y + m_view[8] * p.z + m_view[12],
                 m_view[1] * p.x + m_view[5] * p.y + m_view[9] * p.z + m_view[13]},
                {}};
    };
    Rect bounds = place(vertices[0].position);
    for (const Vertex& vertex : vertices) bounds = bounds.with(place(vertex.position));
    return bounds;
}

// A batch for the paint, and the mapping for its texture.
std::size_t Batches::choose(const Paint& paint, const Rect& bounds) {
    const bool isKnown = m_isPaintKnown && paint.texture == m_paint.texture && paint.material == m_paint.material &&
                         !paint.properties && !m_paint.properties && paint.onlyInMasks == m_paint.onlyInMasks;
    const auto lies = [&](const Batch& batch) { return liesBelow(batch, bounds); };
    // The last batch serves again only if no later one shows within the new bounds; otherwise the
    // paint would be drawn beneath something that was painted before it.
    if (isKnown && std::none_of(m_batches.begin() + std::ptrdiff_t(m_batch) + 1, m_batches.end(), lies)) return m_batch;
    m_paint = paint;
    m_isPaintKnown = true;

    const Batch wanted = collect(paint);
    // From the newest back: after batches A and B, a paint like A joins A if B does not touch it,
    // and gets a third batch if B does.
    for (m_batch = m_batches.size(); m_batch-- > 0;) {
        // Asked before lies, since an overlap with the same batch is no obstacle: its corners are
        // drawn in the order they were added.
        if (isSame(m_batches[m_batch], wanted)) {
            m_values.resize(wanted.firstValue);
            m_textures.resize(wanted.firstTexture);
            return m_batch;
        }
        if (lies(m_batches[m_batch])) break;
    }
    m_batches.push_back(wanted);
    // When the loop ends without a match, m_batch has wrapped below 0 or stands at the batch in
    // the way, so it is set anew.
    return m_batch = m_batches.size() - 1;
}

// A batch for the paint, behind all others. Its values and textures stand at the end of the lists.
Batches::Batch Batches::collect(const Paint& paint) {
    static const Property MainTexture = "_MainTex";
    const Material* material = paint.material;
    const Shader* shader = &shaderOf(paint);
    const auto find = [&]<class T>(Property name, const T*) {
        const T* value = paint.properties ? paint.properties->find<T>(name) : nullptr;
        return value || !material ? value : material->find<T>(name);
    };

    // beginMask has already pushed the mask that is being shaped, and it must not count for its
    // own shape: the shape of a mask inside another has depth 1, and what is painted within it has
    // depth 2.
    const int depth = int(m_masks.size()) - (m_does == Does::Shape ? 1 : 0);
    const Batch batch{shader, m_values.size(), m_textures.size(), m_does, paint.onlyInMasks, m_mask, depth};
    m_mapping = {};
    for (const Shader::Input& input : shader->m_inputs) {
        if (input.isTexture()) {
            const auto* picture = find(input.name, static_cast<const PropertyValue::Picture*>(nullptr));
            const bool isMain = input.name == MainTexture;
            const Texture* texture = isMain && paint.texture ? paint.texture
                                     : picture               ? picture->texture.get()
                                                             : nullptr;
            const Vector2 offset = isMain && picture ? picture->offset : Vector2();
            // Only the mapping of the main texture reaches the vertices, so any other one is asked
            // for as whole.
            const bool isWhole = !isMain || shader->m_takesWholeTextures || offset != Vector2();
            const Gpu::Place place = Gpu::current()->place(texture ? *texture : *Texture::white(), isWhole);
            if (isMain) m_mapping = {place.scale, place.offset + offset};
            m_textures.push_back(place.texture);
        } else if (input.size() == 16) {
            const Pose* matrix = find(input.name, static_cast<const Pose*>(nullptr));
            const Pose pose = matrix ? *matrix : Pose();
            for (const Vector3& axis : {pose.x, pose.y, pose.z}) {
                m_values.insert(m_values.end(), {axis.x, axis.y, axis.z, 0});
            }
            // The fourth column. Its 1 lets the origin move points, while the 0 behind each axis
            // keeps the axes from doing so.
            m_values.insert(m_values.end(), {pose.origin.x, pose.origin.y, pose.origin.z, 1});
        } else {
            const Colour* colour = find(input.name, static_cast<const Colour*>(nullptr));
            const std::array<float, 4> value =
                colour ? std::array{colour->r, colour->g, colour->b, colour->a} : input.initial;
            m_values.insert(m_values.end(), value.begin(), value.begin() + input.size());
        }
    }
    return batch;
}

// Whether the second one, which is the newest, would be drawn in the same way.
bool Batches::isSame(const Batch& batch, const Batch& newest) const {
    // The shader comes first: an equal one has equally many inputs, which keeps std::equal within
    // the lists. The depth is left out, as it follows from does and mask.
    return batch.shader == newest.shader && batch.does == newest.does && batch.mask == newest.mask &&
           batch.onlyInMasks == newest.onlyInMasks &&
           std::equal(m_values.begin() + std::ptrdiff_t(newest.firstValue), m_values.end(),
                      m_values.begin() + std::ptrdiff_t(batch.firstValue)) &&
           std::equal(m_textures.begin() + std::ptrdiff_t(newest.firstTexture), m_textures.end(),
                      m_textures.begin() + std::ptrdiff_t(batch.firstTexture));
}

// Whether something of it shows there. What would take long to find out counts as yes.
bool Batches::liesBelow(const Batch& batch, const Rect& bounds) const {
    if (batch.does != Does::Show || !batch.bounds.overlaps(bounds)) return false;
    int left = 256;
    for (std::size_t i = batch.first; i != 0; i = m_pieces[i].next) {
        // After 256 pieces without an overlap the next one ends the search with yes. That may cost
        // a further batch, while a wrong no would spoil the order of painting.
        if (left-- == 0 || m_pieces[i].bounds.overlaps(bounds)) return true;
    }
    return false;
}

void Batches::beginMask() {
    m_masks.push_back({m_mask, m_batches.size(), 0});
    // With a fresh number, batches of two masks at the same depth do not join, and no part of this
    // shape can land in a batch before firstBatch, where endMask would miss it.
    m_mask = ++m_lastMask;
    paintTo(Does::Shape);
}

void Batches::useMask() {
    m_masks.back().lastBatch = m_batches.size();
    paintTo(Does::Show);
}

// The shape is painted once more and takes back what it has marked.
void Batches::endMask() {
    const Mask mask = m_masks.back();
    for (std::size_t i = mask.firstBatch; i < mask.lastBatch; ++i) {
        // The copy has the same chain of pieces, so end lays out the corners of the shape a second
        // time.
        m_batches.push_back(m_batches[i]);
        m_batches.back().does = Does::Unshape;
    }
    m_masks.pop_back();
    // What follows has the outer number again and may join batches from before this mask, if
    // nothing painted since lies beneath it.
    m_mask = mask.outer;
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
        // With onlyInMasks at depth 0 the highest bit alone is compared, with 128; at depth 3 all
        // eight bits must be 131.
        setStencil(GL_EQUAL, batch.depth | (batch.onlyInMasks ? int(Sprites) : 0),
                   (batch.depth ? Depth : 0) | (batch.onlyInMasks ? Sprites : 0), GL_KEEP, 0);
        break;
    case Does::Shape:
        // Counts only where all outer masks are counted, and once for each pixel, as the raised
        // count fails the test for a second triangle.
        setStencil(GL_EQUAL, batch.depth, Depth, GL_INCR, Depth);
        break;
    case Does::Unshape:
        // Shape has left depth + 1 behind, which sinks back to depth here.
        setStencil(GL_EQUAL, batch.depth + 1, Depth, GL_DECR, Depth);
        break;
    case Does::ShapeForSprites:
        setStencil(GL_ALWAYS, Sprites, Sprites, GL_REPLACE, Sprites);
        break;
    }
}

void Batches::end() {
    // After quads for A, B and A again, the corners lie in that order. Here A gets 0 to 11 and B
    // 12 to 17, so that one call can draw each batch. The vertices stay where they are, as corners
    // number them through the whole list.
    for (Batch& batch : m_batches) {
        batch.firstCorner = m_sorted.size();
        for (std::size_t i = batch.first; i != 0; i = m_pieces[i].next) {
            const auto first = m_corners.begin() + std::ptrdiff_t(m_pieces[i].firstCorner);
            m_sorted.insert(m_sorted.end(), first, first + std::ptrdiff_t(m_pieces[i].corners));
        }
    }
    glBindVertexArray(m_arrays);
    glBindBuffer(GL_ARRAY_BUFFER, m_vertexBuffer);
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(m_vertices.size() * sizeof(Vertex)), m_vertices.data(), GL_STREAM_DRAW);
    // Goes to m_cornerBuffer, whose binding the vertex array has kept since the constructor.
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(m_sorted.size() * sizeof(std::uint32_t)), m_sorted.data(),
                 GL_STREAM_DRAW);
    for (std::size_t i = 0; i < m_batches.size(); ++i) {
        const Batch& batch = m_batches[i];
        const std::size_t end = i + 1 < m_batches.size() ? m_batches[i + 1].firstCorner : m_sorted.size();
        batch.shader->warmUp();
        batch.shader->m_program->use(m_view, m_values.data() + batch.firstValue,
                                     m_textures.data() + batch.firstTexture);
        setMasks(batch);
        // The offset is in bytes: a batch from corner 12 starts at 48.
        glDrawElements(GL_TRIANGLES, GLsizei(end - batch.firstCorner), GL_UNSIGNED_INT,
                       reinterpret_cast<const void*>(batch.firstCorner * sizeof(std::uint32_t)));
    }
    calls += int(m_batches.size());
    m_vertices.clear();
    m_corners.clear();
    m_sorted.clear();
    m_pieces.clear();
    m_batches.clear();
    m_values.clear();
    m_textures.clear();
}

} // namespace Engine
