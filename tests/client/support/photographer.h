#pragma once

#include "client/common.h"
#include "support/test_app.h"

#include <string>

namespace Dunmere {

// Writes pictures for the eye into the folder that an environment variable names. Drawing is dear, so between them the
// screen has a tenth of its size; a game begins with that too.
class Photographer {
public:
    Photographer(const char* folderVariable, Vector2 size) : m_folderVariable(folderVariable), m_size(size) {}

    bool hasFolder() const;
    Vector2 smallScreen() const;
    void take(Engine::TestApp& app, const std::string& name) const;

private:
    const char* m_folderVariable;
    Vector2 m_size;
};

} // namespace Dunmere
