// What the two files of the order form share.
#pragma once

#include "LmProxy2/TSObject.h"
#include "kyTrade/OrderForm.h"

// Those that its deal type has no use for get no window, and so answer nothing.
struct CMiniTradeBase::Controls {
    CComboBox account, tradeType, legSide, legSide2, credit, offset, condition, priceType;
    CEdit symbol, symbol2, price, volume, broker;
    CButton search, search2, buy, sell, priceDown, priceUp, volumeDown, volumeUp, inShares, send, toBucket, quota;
    CDateTimeCtrl endDate;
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
    std::vector<std::pair<CString, CRect>> captions;
    CRect quote;
    CRect trouble;
    int height = 0;
};
