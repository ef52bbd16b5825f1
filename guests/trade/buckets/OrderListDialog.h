// The files of order lists, as he chooses them.
#pragma once

#include "kyCommon/FileDialog.h"

bool IsOrderTable(const CString& path); // by its name: it is one of a spreadsheet
CString ChooseOrderListFile(CWnd& owner, CFileDialog::Purpose purpose, const CString& folder, bool withTables = false);
bool WriteOrderListFile(CWnd* owner, const CString& path, const CString& contents); // he is told why not
