/*
 * Reads the rules in a page's content once, when it is constructed, and then passes symbols, lists
 * and sort orders to the places they name. Places are kept as text and looked up at each use, so a
 * rule whose place has no frame simply does nothing. What a value means depends on its position
 * and on the kind of rule.
 */
#include "pages/PageRules.h"

#include "RvProxy/Attributes.h"
#include "kyStock/StockAttr.h"
#include "kySymbol/ListID.h"
#include "model/Page.h"
#include "pages/PageSplitWnd.h"
#include "panes/ListSort.h"
#include "panes/PaneFrame.h"
#include "resources/texts/Panes.h"
#include "resources/texts/Symbols.h"

namespace
{
constexpr std::array kKeys = {"Warrant", "Preferred", "SplitPage", "TFXCust"}; // in the order of their kinds

// The values of a rule for warrants or preferred shares.
constexpr int kListPlace = 0;
constexpr int kSymbolPlace = 1;
constexpr int kUnderlyingPlace = 2;

CString GetUnderlying(const CString& symbol)
{
    CString underlying;
    CStaticKey(symbol).GetExtAttrField(attribute::Warrant, "V1", underlying);
    return underlying;
}

void ShowListInPlace(CPaneFrame& frame, const CListID& list, TextId noteWhenEmpty)
{
    // While a search runs, the panes keep the list they have; only the notice changes.
    if (list.GetID() == CString(text::SearchAddress)) return frame.ShowNotice(text::Searching);
    frame.ShowNotice(list.GetID().empty() ? CString(noteWhenEmpty) : CString());
    // Hidden tabs get the list as well, not just the one in front.
    for (int tab = 0; tab < frame.GetTabCount(); ++tab)
        frame.GetPane(tab)->GiveList(list);
}
} // namespace

CPageRules::CPageRules(const CPageSplitWnd& page) : page_(page)
{
    for (const CString& piece : Split(page.GetPage().content, ";")) {
        const int colon = Find(piece, ":");
        const auto key = std::ranges::find(kKeys, Left(piece, colon));
        // Drops pieces without a colon or with an unknown key. In "SplitPage:a-1,b-2" the colon is
        // at 9 and the key has index 2, which is Kind::SplitPage; the values are "a-1" and "b-2".
        // The cast requires kKeys and Kind to have the same order.
        if (colon > 0 && key != kKeys.end())
            rules_.push_back({static_cast<Kind>(key - kKeys.begin()), Split(Mid(piece, colon + 1), ",")});
    }
}

CPaneFrame* CPageRules::FindFrame(const Rule& rule, int value) const
{
    // A rule may list fewer values than its kind uses.
    if (value >= std::ssize(rule.values)) return nullptr;
    const CString& reference = rule.values[value];
    // In "list-3" the dash is at 4, so the number is read from 5 on and gives place 3. Without a
    // dash, Find returns -1 and the whole value is read.
    return page_.GetPaneFrame(ToInt(Mid(reference, Find(reference, "-") + 1)));
}

void CPageRules::GiveSymbolToPlace(const Rule& rule, int value, const CString& symbol) const
{
    CPaneFrame* const frame = FindFrame(rule, value);
    // An empty symbol leaves the place as it is, for instance when no underlying was found.
    if (!frame || symbol.empty()) return;
    const CPaneWnd& pane = *frame->GetCurrentPaneWnd();
    // A pane of this kind gets the symbol as an offer, in a message of its own; other frames pass
    // it on to their modes.
    if (pane.GetPaneModeKind() != pane::QuickReport) return frame->SendSymbolToModes(symbol);
    SendMessage(pane.GetSafeHwnd(), WM_PAGESYMBOL(symbol, PageSymbol::Offer));
}

void CPageRules::ApplySymbol(const CString& symbol) const
{
    for (const Rule& rule : rules_) {
        switch (rule.kind) {
        case Kind::Warrant:
        case Kind::Preferred:
            GiveSymbolToPlace(rule, kSymbolPlace, symbol);
            GiveSymbolToPlace(rule, kUnderlyingPlace, GetUnderlying(symbol));
            break;
        case Kind::SplitPage:
            for (const int value : {0, 1})
                GiveSymbolToPlace(rule, value, symbol);
            break;
        case Kind::TFXCust:
            // Starts at 1, so the first value's place gets no symbol, and neither does one with
            // "Non" in its text.
            for (int value = 1; value < std::ssize(rule.values); ++value) {
                if (Find(rule.values[value], "Non") < 0) GiveSymbolToPlace(rule, value, symbol);
            }
            break;
        }
    }
}

void CPageRules::ApplyList(const CListID& list) const
{
    if (list.GetType() != kListSymbols) return;
    for (const Rule& rule : rules_) {
        // Both kinds name the list's place first; they differ only in the note for an empty list.
        CPaneFrame* const frame = FindFrame(rule, kListPlace);
        if (frame && rule.kind == Kind::Warrant) ShowListInPlace(*frame, list, text::NoData);
        if (frame && rule.kind == Kind::Preferred) ShowListInPlace(*frame, list, text::NoPreferredShares);
    }
}

void CPageRules::ApplySort(const ListSort& sort) const
{
    for (const Rule& rule : rules_) {
        // Other kinds give a null frame, which ends the loop below before its first round. The
        // sender is left out, as the sort came from it.
        CPaneFrame* const frame = rule.kind == Kind::Warrant ? FindFrame(rule, kListPlace) : nullptr;
        for (int tab = 0; frame && tab < frame->GetTabCount(); ++tab)
            if (const CPaneWnd* const pane = frame->GetPane(tab); pane != sort.sender)
                SendMessage(pane->GetSafeHwnd(), WM_SORTCOLUMN(sort));
    }
}
