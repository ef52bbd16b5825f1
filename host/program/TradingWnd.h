// The frame manager makes a hidden window of the class "CMgrLm2", if the program has one. That window logs the customer
// in to trade and tells him of his orders. It is asked first for every command, and gets these messages beside
// WM_ORDERRESULTS, WM_NEWPASSWORD (services/Front.h) and the WM_INITCOMMANDSPOPUP of all menus.
#pragma once

#include "KYSProxy/KYSTypes.h"

inline constexpr Message<void(ConnectState state)> WM_CONNECTIONSTATE{0x5AE}; // after the main windows have shown it
inline constexpr Message<void()> WM_NEWMAINFRAME{0x5AF};
inline constexpr Message<CString()> WM_TRADINGLOSSES{0x5B5}; // see DescribeLosses
inline constexpr Message<void()> WM_WEBSESSION{0x5B6};       // a web page has given the values for a login

// What he would lose if he logged out, turned to another user or ended the program now: lines above the question
// whether he wants to. Empty: nothing.
CString DescribeLosses();
using LossTeller = std::function<CString()>;
// Asks that question below them, and once more when by his answer he would lose what he has not read of.
bool ConfirmLeaving(CWnd* owner, const CString& question, unsigned kind, const LossTeller& describe = DescribeLosses);
// The same, but who loses nothing is not asked.
bool ConfirmLosses(CWnd* owner, const CString& question, const LossTeller& describe = DescribeLosses);
