// What a main window asks its guests' parts, and they it. All are sent.
#pragma once

#include "core/Ids.h"
#include "ui/Message.h"

#include <functional>

// The status bar explains a command. Whoever has made it puts its words into the text.
inline constexpr Message<void(CommandId command, CString& text)> WM_EXPLAINCOMMAND{0x6D1};
// The title tells the state of the quotes. Whoever has another line to the brokerage adds its state.
inline constexpr Message<void(CString& title)> WM_COMPLETETITLE{0x6D7};
// What this window otherwise stores at the logout is wanted now.
inline constexpr Message<void()> WM_STORESETTINGS{0x6D6};
// Each minute, to every window on all levels: whatever a crash would cost him is stored. What can't be, as on a full
// disk, makes it false.
inline constexpr Message<void(bool& isStored)> WM_STOREMEANWHILE{0x6DB};
// Escape takes away what he has called up over or beside the page. True: there was something.
inline constexpr Message<bool()> WM_PUTAWAY{0x6D8};
// Another program may show its own page instead of one that the configuration names so. True: it does.
inline constexpr Message<bool(const CString& page)> WM_OPENELSEWHERE{0x6D9};
// Another program may show the running day of a symbol, of which the customer gets finished days alone here. What does
// so when it is called, or nothing.
inline constexpr Message<std::function<void()>(const CString& symbol)> WM_FINDDAYELSEWHERE{0x6DA};
// What is stored for this window was changed by others: show it.
inline constexpr Message<void()> WM_RELOADSETTINGS{0x6D2};
