#pragma once

#include "base/pack/error.h"

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace pugi {
class xml_document;
struct xml_node_struct;
} // namespace pugi

namespace Base::Pack {

// An element of a document, valid as long as the document.
class XmlElement {
public:
    std::string_view name() const;
    std::string_view attribute(const char* name) const; // empty when there is none
    std::vector<XmlElement> children() const;
    std::optional<XmlElement> first(std::string_view name) const; // at any depth below it
    std::string text() const; // all that it holds at any depth, without the blanks that only stand between elements

private:
    friend class XmlDocument;
    explicit XmlElement(pugi::xml_node_struct* node) : m_node(node) {}

    pugi::xml_node_struct* m_node;
};

// An XML text, parsed whole. It never fetches or expands what a document type declares.
class XmlDocument {
public:
    static constexpr std::size_t maxBytes = 64u << 20;

    explicit XmlDocument(std::string_view text); // throws Error
    ~XmlDocument();

    XmlElement root() const;

private:
    std::unique_ptr<pugi::xml_document> m_document;
};

} // namespace Base::Pack
