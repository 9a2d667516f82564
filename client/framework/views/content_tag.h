#pragma once

#include "client/framework/components/behaviour.h"
#include "client/framework/support/value.h"

#include <string>

namespace Kesmar::UI {

// Shows the content of its name on its own object. Each kind of tag drives another component.
class ContentTag : public Behaviour {
public:
    const std::string& Tag() const { return m_tag; }
    virtual void SetContent(const Value& value) = 0;

protected:
    void SetText(std::string text); // of the plain text on its object, or else of the other kind

private:
    std::string m_tag;

    BOOST_DESCRIBE_CLASS(ContentTag, (Behaviour), (), (), (m_tag))
};

// Components beside a tag that want to know when it has got another value.
class TagContentListener {
public:
    virtual ~TagContentListener() = default;
    virtual void OnTagContentChanged() = 0;
};

} // namespace Kesmar::UI
