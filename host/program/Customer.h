#pragma once

#include "core/Text.h"

class CDialog;

// He is accepted, through this dialog. What another one has left open ends: it would show what was told to that one, or
// change this one's files.
void TakeCustomer(const CString& account, const CString& password, const CDialog* login = nullptr);
