// Says something to the user and waits for his answer. From any thread: the windows' thread shows it.
#pragma once

#include "ui/Dialog.h"

// Buttons, picture and default button, added up.
inline constexpr unsigned MB_OK = 0;
inline constexpr unsigned MB_OKCANCEL = 1;
inline constexpr unsigned MB_YESNOCANCEL = 3;
inline constexpr unsigned MB_YESNO = 4;
inline constexpr unsigned MB_RETRYCANCEL = 5;
inline constexpr unsigned MB_ICONSTOP = 0x10;
inline constexpr unsigned MB_ICONQUESTION = 0x20;
inline constexpr unsigned MB_ICONEXCLAMATION = 0x30;
inline constexpr unsigned MB_ICONINFORMATION = 0x40;
inline constexpr unsigned MB_DEFBUTTON2 = 0x100;
inline constexpr unsigned MB_TOPMOST = 0x40000;

// The title is the program's. Closing the box is its most careful answer: Cancel, No or the only button.
DialogResult ShowMessage(CWnd* owner, const CString& text, unsigned kind = MB_OK);
DialogResult ShowMessage(CWnd* owner, const CString& text, const CString& title, unsigned kind);
