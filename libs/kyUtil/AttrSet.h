// Typed values in the attributes of an XML element. What a class stores and loads is a row of calls:
//
//     attributes.SetAttr("Size", size_);              // Save
//     attributes.GetAttr("Size", size_);              // Load: must be there
//     attributes.GetOptionalAttr("Zoom", zoom_, 0);
//     return attributes.IsComplete();
#pragma once

#include "core/Geometry.h"
#include "core/Xml.h"

// A value as text and back. Other types join in by two functions of these names beside them.
CString ToAttr(const CString& value);
CString ToAttr(int value);
CString ToAttr(bool value);
CString ToAttr(double value);
CString ToAttr(CSize value);
CString ToAttr(const CRect& value);
CString ToAttr(const std::vector<int>& values);
CString ToAttr(const std::vector<unsigned>& values);
CString ToAttr(const std::vector<CString>& values);

// False when the text is no such value, which stays as it was then.
bool FromAttr(const CString& text, CString& value);
bool FromAttr(const CString& text, int& value);
bool FromAttr(const CString& text, bool& value);
bool FromAttr(const CString& text, double& value);
bool FromAttr(const CString& text, CSize& value);
bool FromAttr(const CString& text, CRect& value);
bool FromAttr(const CString& text, std::vector<int>& values);
bool FromAttr(const CString& text, std::vector<unsigned>& values);
bool FromAttr(const CString& text, std::vector<CString>& values);

class CAttrSet
{
public:
    // To compare: all with what is left out because it is the usual, settings without what he only looks at.
    enum class Use { Read, Write, WriteAll, WriteSettings };
    CAttrSet(CXmlNode node, Use use) : node_(std::move(node)), use_(use) {}
    explicit operator bool() const { return static_cast<bool>(node_); }

    template <class T>
    void GetAttr(const CString& name, T& value)
    {
        const std::optional<CString> text = node_.FindAttribute(name);
        if (!text || !FromAttr(*text, value)) isComplete_ = false;
    }
    template <class T>
    void GetOptionalAttr(const CString& name, T& value, const std::type_identity_t<T>& missing) const
    {
        const std::optional<CString> text = node_.FindAttribute(name);
        if (!text || !FromAttr(*text, value)) value = missing;
    }
    template <class T>
    void SetAttr(const CString& name, const T& value)
    {
        node_.SetAttribute(name, ToAttr(value));
    }
    // What he only looks at: a symbol, a list, where he has scrolled, what he has turned to.
    template <class T>
    void SetView(const CString& name, const T& value)
    {
        if (use_ != Use::WriteSettings) SetAttr(name, value);
    }

    // False once a value that must be there was missing or unreadable.
    bool IsComplete() const { return isComplete_; }

    // The first child of this name, and with this value in an attribute. A missing one is made when writing.
    CAttrSet GetChild(const CString& name) const;
    CAttrSet FindChild(const CString& name, const CString& key, int value) const;

    const CXmlNode& GetNode() const { return node_; }
    bool WritesAll() const { return use_ == Use::WriteAll; }

private:
    CXmlNode node_;
    Use use_;
    bool isComplete_ = true;
};
