/*
 * Draws two pairs of upright guide lines around the camera's centre, magenta for an aspect of 2
 * and yellow for 4:3.
 */
#pragma once

#include "engine/drawing/scene/camera.h"
#include "engine/drawing/scene/guide_lines.h"
#include "engine/objects/transform.h"

// Shows where a long and a square screen end for the camera on its object.
class DrawCameraAspectGizmo : public Engine::Component, public Engine::GuideSource {
public:
    void drawGuides(std::vector<Engine::GuideLine>& lines) const override {
        DrawAspect(lines, 18.f / 9, {1, 0, 1});
        DrawAspect(lines, 4.f / 3, {1, 1, 0});
    }

private:
    void DrawAspect(std::vector<Engine::GuideLine>& lines, float aspect, Engine::Colour colour) const {
        // The size is half the height of the view, so half the width is size times aspect: with
        // size 5 the lines stand 10 to each side for 18:9.
        const float size = get<Engine::Camera>()->orthographicSize;
        const Engine::Vector3 centre = transform()->position();
        for (const float x : {centre.x - size * aspect, centre.x + size * aspect}) {
            lines.push_back({{x, centre.y + size, centre.z}, {x, centre.y - size, centre.z}, colour});
        }
    }

    BOOST_DESCRIBE_CLASS(DrawCameraAspectGizmo, (Engine::Component), (), (), ())
};
