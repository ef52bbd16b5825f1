// One routine that both stores and loads an object, as the attributes and children of an XML element:
//
//     void CBucket::DoPropExchange(CXTPPropExchangeXMLNode& px)
//     {
//         px.Exchange("Name", name_);
//         px.ExchangeAll("Order", orders_, [](auto& each, COrder& order) { order.DoPropExchange(each); });
//     }
#pragma once

#include "core/Time.h"
#include "kyUtil/AttrSet.h"

inline CString ToAttr(CTime value) { return std::to_string(value.GetTime()); }
inline bool FromAttr(const CString& text, CTime& value)
{
    value = CTime(ToInt64(text));
    return ToAttr(value) == text;
}

class CXTPPropExchangeXMLNode
{
public:
    static CXTPPropExchangeXMLNode Storing(CXmlNode element) { return {std::move(element), CAttrSet::Use::Write}; }
    static CXTPPropExchangeXMLNode Loading(CXmlNode element) { return {std::move(element), CAttrSet::Use::Read}; }

    bool IsLoading() const { return use_ == CAttrSet::Use::Read; }
    const CXmlNode& GetNode() const { return element_; }
    CString GetXML() const { return element_.ToText(); }

    // What is missing or unreadable loads as this value.
    template <class T>
    void Exchange(const CString& name, T& value, const std::type_identity_t<T>& missing = {})
    {
        if (IsLoading()) CAttrSet(element_, use_).GetOptionalAttr(name, value, missing);
        else CAttrSet(element_, use_).SetAttr(name, value);
    }

    // The one child of this name. A missing one loads as if it were empty.
    CXTPPropExchangeXMLNode GetSection(const CString& name) const
    {
        return {CAttrSet(element_, use_).GetChild(name).GetNode(), use_};
    }

    // A child of this name for each of the things.
    template <class T, class Routine>
    void ExchangeAll(const CString& name, std::vector<T>& things, Routine routine)
    {
        const std::vector<CXmlNode> stored = element_.GetChildren(name);
        if (IsLoading()) things = std::vector<T>(stored.size());
        for (std::size_t index = 0; index < things.size(); ++index) {
            CXTPPropExchangeXMLNode section(IsLoading() ? stored[index] : element_.AppendChild(name), use_);
            routine(section, things[index]);
        }
    }

private:
    CXTPPropExchangeXMLNode(CXmlNode element, CAttrSet::Use use) : element_(std::move(element)), use_(use) {}

    CXmlNode element_;
    CAttrSet::Use use_;
};
