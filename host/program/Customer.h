#pragma once

#include "core/Text.h"
#include "ui/Message.h"

class CDialog;

// To every window of the program: somebody else has logged in. Whatever shows what was told to the one before ends.
inline constexpr Message<void()> WM_ANOTHERCUSTOMER{0x78C};

// He is accepted, through this dialog. All others end: they would change this customer's files.
void TakeCustomer(const CString& account, const CString& password, const CDialog* login = nullptr);
