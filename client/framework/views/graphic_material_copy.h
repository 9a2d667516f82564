#pragma once

#include "client/framework/components/behaviour.h"
#include "engine/drawing/assets/material.h"

namespace Kesmar::UI {

// Gives the graphic on its object a material of its own, so that nobody else who has the same one changes with it.
class GraphicMaterialCopy : public Behaviour {
public:
    enum class CopyTiming : int { Awake = 0, Start = 1 };

    Engine::Ref<Engine::Material> Material(); // made when somebody asks; none without a graphic that has a material
    void CreateCopy();

    void OnAwake() override;
    void OnStart() override;
    void OnDestroy() override;

private:
    CopyTiming m_copyTiming = CopyTiming::Awake;
    Engine::Ref<Engine::Material> m_materialCopy;

    BOOST_DESCRIBE_CLASS(GraphicMaterialCopy, (Behaviour), (), (), (m_copyTiming))
};
BOOST_DESCRIBE_ENUM(GraphicMaterialCopy::CopyTiming, Awake, Start)

} // namespace Kesmar::UI
