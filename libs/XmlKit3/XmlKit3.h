// A small XML reader. A missing node or attribute gives an empty object, whose text is empty.
#pragma once

#include "core/Xml.h"

class CPugiXmlAttribute
{
public:
    CPugiXmlAttribute() = default;
    explicit CPugiXmlAttribute(std::optional<CString> value) : value_(std::move(value)) {}

    bool Empty() const { return !value_; }
    CString Value() const { return value_.value_or(CString()); }

private:
    std::optional<CString> value_;
};

class CPugiXmlNodeList;

class CPugiXmlNode
{
public:
    CPugiXmlNode() = default;
    explicit CPugiXmlNode(CXmlNode node) : node_(std::move(node)) {}

    bool Empty() const { return !node_; }
    CString Name() const { return node_.GetName(); }
    CString Value() const { return node_.GetText(); }
    CPugiXmlAttribute Attribute(const CString& name) const { return CPugiXmlAttribute(node_.FindAttribute(name)); }

    // By a name or an XPath.
    CPugiXmlNode SelectSingleNode(const CString& path) const { return CPugiXmlNode(node_.SelectSingleNode(path)); }
    CPugiXmlNodeList SelectNodes(const CString& path) const;

private:
    CXmlNode node_;
};

class CPugiXmlNodeList
{
public:
    CPugiXmlNodeList() = default;
    explicit CPugiXmlNodeList(std::vector<CXmlNode> nodes) : nodes_(std::move(nodes)) {}

    int GetCount() const { return static_cast<int>(nodes_.size()); }
    CPugiXmlNode GetAt(int index) const
    {
        return index >= 0 && index < GetCount() ? CPugiXmlNode(nodes_[static_cast<std::size_t>(index)])
                                                : CPugiXmlNode();
    }

private:
    std::vector<CXmlNode> nodes_;
};

inline CPugiXmlNodeList CPugiXmlNode::SelectNodes(const CString& path) const
{
    return CPugiXmlNodeList(node_.SelectNodes(path));
}

class CPugiXmlDocument
{
public:
    // A text of the program, whatever encoding it declares. False when it is not well-formed.
    bool LoadXml(const CString& text)
    {
        root_ = ParseXml(text);
        return static_cast<bool>(root_);
    }

    // From the document itself, so that a path begins with the name of the root.
    CPugiXmlNode SelectSingleNode(const CString& path) const
    {
        return CPugiXmlNode(root_.SelectSingleNode(path.starts_with('/') ? path : "/" + path));
    }

private:
    CXmlNode root_;
};
