// What the files of the order form share.
#pragma once

#include "LmProxy2/TSObject.h"
#include "kyTrade/OrderForm.h"
#include "ui/Edits.h"
#include "ui/OnlyChooses.h"

namespace orderform
{
Lm_DEAL GetLegDeal(Lm_DEAL deal); // of the symbols that a form's edits name
AccountKind GetMarket(Lm_DEAL deal);
CString GetCode(const CString& symbol);

template <class Code>
void Fill(CComboBox& box, const std::vector<Code>& codes, CString (*name)(Code))
{
    box.ResetContent();
    for (const Code code : codes)
        box.AddString(name(code), static_cast<int>(code));
    box.SetCurSel(0);
}

// False, and the first is chosen, when the box lacks it.
template <class Code>
bool Choose(CComboBox& box, Code code)
{
    const int place = box.FindItemData(static_cast<int>(code));
    box.SetCurSel(std::max(place, 0));
    return place >= 0;
}

template <class Code>
Code GetChoice(const CComboBox& box, Code none)
{
    return box.GetSafeHwnd() && box.GetCurSel() >= 0 ? static_cast<Code>(box.GetItemData(box.GetCurSel())) : none;
}

class CSideButton : public CButton, public IOnlyChooses
{
};
} // namespace orderform

// Those that its deal type has no use for get no window, and so answer nothing.
struct CMiniTradeBase::Controls {
    CComboBox account, tradeType, legSide, legSide2, credit, offset, condition, priceType;
    CEntryEdit symbol, symbol2, price, volume;
    CEdit broker;
    orderform::CSideButton buy, sell;
    CButton search, search2, priceDown, priceUp, volumeDown, volumeUp, inShares, send, toBucket, quota, allocate;
    CDateTimeCtrl endDate;
    CNoField ground; // has the keyboard behind a click beside the others
};

// Controls that stay together in a line, after their caption.
struct CMiniTradeBase::Cell {
    struct Part {
        CControl* control;
        Control id;
        ControlKind kind;
        int width;
        CString text;
    };
    CString caption;
    std::vector<Part> parts;
};

struct CMiniTradeBase::Places {
    std::vector<std::pair<CControl*, CRect>> controls;
    struct Caption {
        CString text;
        CRect rect;
        CEdit* field; // that it names; null: he types in none there
    };
    std::vector<Caption> captions;
    CRect quote;
    CRect trouble;
    int height = 0;
};
