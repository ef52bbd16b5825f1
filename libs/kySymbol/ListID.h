// Names one list of symbols: its kind and, within the kind, its id. Name and members travel with it where a list goes
// to another user.
#pragma once

#include "core/Text.h"

enum ListKind : int {
    kListDefault = 0,    // the customer's default list, whichever it is
    kListUser = 1,       // watch lists, the only ones that can be changed
    kListGroup = 2,      // "group,sub-group"
    kListSpecial = 3,    // "group,sub-group" of one symbol, whose ticks name the members
    kListAllSymbols = 4, // without an id
    kListSymbols = 5,    // the id is the symbols themselves, joined with ","
    kListHoldings = 6,   // what an account holds
    kListExtraGroup = 7, // as a group, for customers with an extra right
};

class CListID
{
public:
    CListID() = default;
    CListID(int type, const CString& id) { SetData(type, id); }

    int GetType() const { return type_; }
    const CString& GetID() const { return id_; }
    const CString& GetName() const { return name_; }
    CString GetSymbolList() const; // joined with ",", headings included

    // Another list has no name and no members yet. User and holdings lists may be given as "type,id" too.
    void SetData(int type, const CString& id);
    void SetNameAndList(const CString& name, const CString& symbols);

    // "type,id". False, and nothing changes, when the text is none.
    CString ToString() const;
    bool FromString(const CString& text);

    // "type,id;name,member,member"; a text without ";" has no name and no members.
    CString ToStringForList() const;
    bool FromStringForList(const CString& text);

    bool IsEqualGroup(const CListID& other) const; // the same group, whatever the sub-group

    friend bool operator==(const CListID& a, const CListID& b) { return a.type_ == b.type_ && a.id_ == b.id_; }

private:
    int type_ = kListUser;
    CString id_;
    CString name_;
    CString symbols_;
};

// As an attribute of pages and settings.
CString ToAttr(const CListID& list);
bool FromAttr(const CString& text, CListID& list);
