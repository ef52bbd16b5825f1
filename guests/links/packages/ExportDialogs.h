// Which pages and which watch lists go into a package, and where that is written. They write nothing themselves.
#pragma once

#include "pages/FileDlg.h"
#include "ui/Lists.h"

class CExportPageDlg : public CFolderDlg
{
public:
    explicit CExportPageDlg(CWnd* owner);

    // After OK. Of a folder, all page files in it.
    const std::vector<CString>& GetFiles() const { return files_; }

protected:
    void OnOpen() override;
    void OnListChanged() override;
    void OnOK() override;

private:
    std::vector<CString> files_;
};

class CExportSymbolListDlg : public CPageDlg
{
public:
    explicit CExportSymbolListDlg(CWnd* owner);
    ~CExportSymbolListDlg() override;

    const CString& GetPath() const { return path_; } // after OK, as the next one
    const std::vector<CString>& GetLists() const { return chosen_; }

protected:
    void OnOpen() override;
    void OnOK() override;

private:
    void CheckAll(bool checked);
    void OnChecked(int, bool) { UpdateOkButton(); }
    std::vector<CString> ReadChosen() const;
    void UpdateOkButton() { GetOkButton().EnableWindow(!ReadChosen().empty()); }

    CListCtrl list_;
    std::vector<CString> ids_; // of the rows
    std::vector<CString> chosen_;
    CString path_;
};
