// Which warrants belong together: those on one underlying, and those of one kind.
#pragma once

#include "core/Text.h"

#include <array>
#include <optional>

class CKYSymbolListMgr;
class CListID;
class CStaticKey;

// None: there are no warrants on it.
std::optional<CListID> FindWarrantList(const CKYSymbolListMgr& lists, const CStaticKey& underlying);

// Whose warrants this list holds; empty: it is no such list.
CString FindUnderlyingOfList(const CKYSymbolListMgr& lists, const CListID& list);

// All, calls, puts, bull and bear certificates. Each is a list of ids, joined with ",". What is no warrant is left out.
inline constexpr int kWarrantTabs = 5;
using WarrantTabs = std::array<CString, kWarrantTabs>;
WarrantTabs SortWarrants(const std::vector<CString>& symbols);
