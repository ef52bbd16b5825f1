// XML as a tree. A node is a light value that keeps its document alive; an empty one answers nothing and does no
// harm. Outside entities are never loaded.
#pragma once

#include "core/Text.h"

#include <memory>
#include <optional>
#include <span>

class CXmlNode
{
public:
    CXmlNode() = default;
    explicit operator bool() const { return node_ != nullptr; }

    CString GetName() const;
    CString GetText() const; // with the texts of all nodes below
    void SetText(const CString& text);

    std::optional<CString> FindAttribute(const CString& name) const; // tells a missing one from an empty one
    CString GetAttribute(const CString& name, const CString& missing = {}) const;
    int GetInt(const CString& name, int missing = 0) const;
    void SetAttribute(const CString& name, const CString& value);
    void SetAttribute(const CString& name, int value);
    std::vector<std::pair<CString, CString>> GetAttributes() const;

    CXmlNode GetParent() const;
    std::vector<CXmlNode> GetChildren(const CString& name = {}) const; // elements alone; all names when it is empty
    CXmlNode AppendChild(const CString& name);
    CXmlNode AppendCopy(const CXmlNode& node); // from any document
    void Remove();                             // it and what is below must not be used afterwards

    // By a name or an XPath; a wrong path finds nothing. Texts of users go into a path by QuoteForPath alone.
    CXmlNode SelectSingleNode(const CString& path) const;
    std::vector<CXmlNode> SelectNodes(const CString& path) const;

    CString ToText() const; // the element with its own tags, on one line

private:
    friend struct XmlAccess;
    std::shared_ptr<void> document_;
    void* node_ = nullptr;
};

// Reads the same attributes of many like elements, such as the rows of a reply, without a search for each. The values
// stay in the document, and are good while it is unchanged; a missing one is empty.
class CXmlAttributeReader
{
public:
    explicit CXmlAttributeReader(std::vector<std::string_view> names) : names_(std::move(names)) {}
    CXmlAttributeReader(const CXmlAttributeReader&) = delete;
    CXmlAttributeReader& operator=(const CXmlAttributeReader&) = delete;

    void Read(const CXmlNode& element, std::span<const char*> values);                       // one for each name
    std::string_view Find(std::string_view name) const { return FindAttribute(name).value; } // any of the last element

private:
    struct Attribute {
        CString name;
        const char* value = "";
    };
    bool ReadAlike(const CXmlNode& element);
    const Attribute& FindAttribute(std::string_view name) const;

    std::vector<std::string_view> names_;
    std::vector<Attribute> attributes_;    // of the last element
    std::vector<const Attribute*> wanted_; // among them, for each name
};

// The root element of a new document.
CXmlNode MakeXml(const CString& rootName);

// The root element, or an empty node when the document is not well-formed. A text is already UTF-8, whatever
// encoding it declares; the bytes of a file or a peer are in the encoding that they declare.
CXmlNode ParseXml(std::string_view text);
CXmlNode ReadXml(std::string_view bytes);
CString DecodeXml(std::string_view bytes); // the text alone

// The document as bytes in this encoding, which it declares.
CString WriteXml(const CXmlNode& root, const CString& encoding = "utf-8");

// A document in a file of the program's own, with the version of its form. A damaged file, and one of a newer version
// that is written over, are kept aside and told in the log, so that nothing in them is lost.
CXmlNode LoadXmlFile(const CString& path, int version); // empty when there is nothing to read
bool SaveXmlFile(const CString& path, CXmlNode root, int version);

// A text as an XPath value, with its quotes.
CString QuoteForPath(const CString& text);
