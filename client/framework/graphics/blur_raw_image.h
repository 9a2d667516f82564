#pragma once

#include "client/framework/graphics/texture_extensions.h"
#include "client/framework/views/content_tag.h"
#include "engine/interface/image.h"

#include <string>

namespace Kesmar {

// Shows a smaller, blurred copy of the texture of the raw image beside it. Images with the same texture and settings
// share one copy, by the name of the texture.
class BlurRawImage : public Behaviour, public UI::TagContentListener {
public:
    int Amount() const { return m_amount; }
    int DownScale() const { return m_downScale; }
    bool IsReady() const { return m_isReady; } // no blurred copy is still to come

    void Blur();
    void ClearBlurred();
    void ForceBlur();
    void OnTagContentChanged() override { ForceBlur(); }

    void BlurTexture(Engine::Ref<Engine::Texture> texture, TextureCallback callback) const;
    static void BlurTexture(Engine::Ref<Engine::Texture> texture, int amount, int downScale, bool useThreading,
                            TextureCallback callback);

    // Begins a copy before an image needs it. Gives its name in the texture cache.
    static std::string PreLoad(Engine::Ref<Engine::Texture> texture, int amount, int downScale);

    void OnAwake() override { Blur(); }
    void OnDestroy() override;

private:
    static std::string GetCacheId(const Engine::Texture& texture, int amount, int downScale);
    void Show(Engine::Ref<Engine::Texture> blurred);

    int m_amount = 0;    // in pixels of the smaller texture
    int m_downScale = 0; // how often the size is halved
    bool m_useTextureCache = true;
    bool m_useThreading = false;
    Engine::Ref<Engine::Texture> m_blurredTexture;
    bool m_isReady = false;
    int m_request = 0; // a copy that arrives for an earlier one is not shown

    BOOST_DESCRIBE_CLASS(BlurRawImage, (Behaviour), (), (), (m_amount, m_downScale, m_useTextureCache, m_useThreading))
};

} // namespace Kesmar
