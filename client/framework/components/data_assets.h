#pragma once

#include "engine/content/asset.h"

#include <string>
#include <vector>

namespace Highfold {

// A data asset that others name by a number.
class ScriptableObjectWithIdBase : public Engine::DataAsset {
public:
    int Id() const { return m_id; }
    bool IsValidId() const { return m_id > 0; }

protected:
    ScriptableObjectWithIdBase() = default;

private:
    int m_id = 0;

    BOOST_DESCRIBE_CLASS(ScriptableObjectWithIdBase, (Engine::DataAsset), (), (), (m_id))
};

// Base for the asset class T. The parameter gives each class of assets a base type of its own.
template<class T> class ScriptableObjectWithId : public ScriptableObjectWithIdBase {
    BOOST_DESCRIBE_CLASS(ScriptableObjectWithId, (ScriptableObjectWithIdBase), (), (), ())
};

} // namespace Highfold

namespace Kesmar::Data {

// A data asset that takes from another one what it does not set itself. Whoever uses it puts the two together.
template<class T> class InheritableData : public Engine::DataAsset {
public:
    std::string inherits;               // the name of the other asset
    std::vector<std::string> overrides; // names of the fields that count here
    T data{};

private:
    BOOST_DESCRIBE_CLASS(InheritableData, (Engine::DataAsset), (inherits, overrides, data), (), ())
};

} // namespace Kesmar::Data
