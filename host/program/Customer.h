#pragma once

#include "core/Text.h"

class CDialog;

// He is accepted, through this dialog. What another one has left open would change his files now, so it ends.
void TakeCustomer(const CString& account, const CString& password, const CDialog* login = nullptr);
