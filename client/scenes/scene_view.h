#pragma once

#include "client/framework/components/behaviour.h"

#include <any>
#include <memory>

namespace Dunmere {

// What popups may ask of the scene that they are shown in.
class ISceneView {
public:
    virtual ~ISceneView() = default;
    virtual void ShowCoinBar(bool show) = 0;
};

// Base of the roots of all scenes.
class SceneView : public Kesmar::Behaviour, public ISceneView {
public:
    void OnAwake() override;

    virtual void SceneLoaded();  // the scene is ready to be shown; the scene manager waits for it
    virtual void SceneStart() {} // by the scene manager, when the change to this scene is over
    void ShowCoinBar(bool) override {}

    // What the scene manager has handed over, or none. Throws when it is something else.
    template<class T> std::shared_ptr<T> GetSceneData() const {
        return m_data.has_value() ? std::any_cast<std::shared_ptr<T>>(m_data) : nullptr;
    }

private:
    std::any m_data;

    BOOST_DESCRIBE_CLASS(SceneView, (Kesmar::Behaviour), (), (), ())
};

} // namespace Dunmere
