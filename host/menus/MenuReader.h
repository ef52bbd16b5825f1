// Reads menus out of the configuration, as far as the customer has a right to their items.
#pragma once

#include "menus/MenuConfig.h"

class CMenuReader
{
public:
    // A link may name a key behind ";HtmlKey=", which must be among these.
    explicit CMenuReader(const CXmlNode& configuration, CString htmlKeys = {});

    std::vector<CMenuConfigItem> ReadItems(const CXmlNode& menu) const;

private:
    std::optional<CMenuConfigItem> ReadLink(const CXmlNode& node) const;
    bool HasHtmlKey(CString& link) const;

    std::map<CString, CString> replacements_; // parts of links, and what stands for them
    CString htmlKeys_;
};

// The login may name an element that has the customer's own variant of the branches under the root.
CXmlNode FindVariant(const CXmlNode& configuration);
// The path of a branch such as "/TopMenu/Menu": in his variant, if that has one which meets the condition.
CString ChooseVariant(const CXmlNode& configuration, const CString& branch, const CString& condition = {});
CString GetCommonPath(const CString& branch);

// The exchanges for whose symbols he may see web pages: "TW;HK".
CString GetUserHtmlKeys();
