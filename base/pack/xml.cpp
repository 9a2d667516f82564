#include "base/pack/xml.h"

#include <pugixml.hpp>

namespace Base::Pack {

using pugi::xml_node;

XmlDocument::XmlDocument(std::string_view text) : m_document(std::make_unique<pugi::xml_document>()) {
    if (text.size() > maxBytes) throw Error("The XML text is too large");
    // Blanks count where they are all that an element holds, such as one between two bold words.
    const auto result =
        m_document->load_buffer(text.data(), text.size(), pugi::parse_default | pugi::parse_ws_pcdata_single);
    if (!result) throw Error(std::string("Damaged XML: ") + result.description());
}

XmlDocument::~XmlDocument() = default;

XmlElement XmlDocument::root() const { return XmlElement(m_document->document_element().internal_object()); }

std::string_view XmlElement::name() const { return xml_node(m_node).name(); }

std::string_view XmlElement::attribute(const char* name) const { return xml_node(m_node).attribute(name).value(); }

std::vector<XmlElement> XmlElement::children() const {
    std::vector<XmlElement> elements;
    for (const xml_node child : xml_node(m_node)) {
        if (child.type() == pugi::node_element) elements.push_back(XmlElement(child.internal_object()));
    }
    return elements;
}

// The library's search walks without recursion, so no depth overflows the stack.
std::optional<XmlElement> XmlElement::first(std::string_view name) const {
    const xml_node found = xml_node(m_node).find_node([name](xml_node node) { return node.name() == name; });
    return found ? std::optional(XmlElement(found.internal_object())) : std::nullopt;
}

std::string XmlElement::text() const {
    std::string text;
    xml_node(m_node).find_node([&text](xml_node node) {
        text += node.value(); // an element has none
        return false;
    });
    return text;
}

} // namespace Base::Pack
