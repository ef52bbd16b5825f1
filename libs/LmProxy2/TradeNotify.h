// What windows with orders, fills and holdings must know.
#pragma once

#include "LmProxy2/TradeCodes.h"
#include "core/Text.h"
#include "ui/Message.h"

struct LmTradeNotify {
    enum class Kind {
        Connection = 0, // reports may have been missed, or a new day began: ask for everything
        Report = 1,     // of something that is no order
        Lists = 2,      // orders and fills of the account, or of one product there, may have changed
        Order = 5,      // this one has
    };
    Kind kind = Kind::Connection;
    CString service;
    AccountKind accountKind = AccountKind::None;
    CString account;       // empty: all of the kind
    CString number;        // of a report: its first two characters
    bool asksOnly = false; // for the lists, once more: it stands for no report

    // Of an order.
    Lm_TT TT = Lm_TT::None;
    CString symbol;
    CString symbol2;
    CString OID;
    CString orderNo;
    bool hasFill = false;
    bool hasNewPrice = false;
};
inline constexpr Message<void(LmTradeNotify)> WM_LMPOSTED{0x496};
inline constexpr Message<void(const LmTradeNotify& notify)> WM_LMNEWS{0x496}; // from window to window
