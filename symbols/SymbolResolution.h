// From what a customer typed to the id of a symbol, and from an id to the texts that are shown for it. While the
// program has no stock manager, no symbol is known.
#pragma once

#include "core/Text.h"

#include <optional>

class CWnd;
struct SymbolInfo;

// As in kySymbol/TypedSymbol.h.
std::optional<CString> LookUpTypedSymbol(const CString& typed);
// The search dialog, which begins with this text. None: he chose nothing. The owner may be gone afterwards.
std::optional<CString> AskForSymbol(CWnd* owner, const CString& typed);
// The first, or else the second.
std::optional<CString> FindSymbolInList(CWnd* owner, const CString& typed);

// Code and name; the code has its exchange unless that is one of the customer's usual ones.
std::optional<CString> GetSymbolInfoText(const CString& id);
CString FormatSymbolInfoText(const SymbolInfo& symbol);

// The symbol's name, or the id itself when it has none.
enum class SymbolNaming { Name, NameAndCode };
CString ConvertSymbolID(const CString& id, SymbolNaming naming = SymbolNaming::Name);

CString GetSymbolName(const CString& id); // empty when it is unknown
CString GetSymbolExchangePart(const CString& id);
bool IsKnownSymbol(const CString& id);
bool MayStillCome(const CString& id); // until its exchange has told its symbols, each of them is unknown
