#pragma once

#include "client/framework/behaviour.h"
#include "client/framework/value.h"

#include <string>

namespace Kesmar::UI {

// Shows the content of its name on its own object. Each kind of tag drives another component.
class ContentTag : public Behaviour {
public:
    const std::string& Tag() const { return m_tag; }
    virtual void SetContent(const Value& value) = 0;

private:
    std::string m_tag;

    BOOST_DESCRIBE_CLASS(ContentTag, (Behaviour), (), (), (m_tag))
};

} // namespace Kesmar::UI
