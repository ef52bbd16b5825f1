// The customer picks or names a file anywhere on his machine. The dialog neither reads nor writes it.
#pragma once

#include "ui/Dialog.h"
#include "ui/Lists.h"

// In any letter case it stays as it is. The extension has its point.
CString AppendExtensionIfMissing(const CString& name, const CString& extension);

class CFileDialog : public CXTResizeDialog
{
public:
    enum class Purpose {
        Open, // the file is there
        Save, // it is not, or he has agreed to replace it
    };
    struct Options {
        Purpose purpose = Purpose::Open;
        CString title;  // empty: after the purpose
        CString filter; // "Text|*.txt;*.csv|Pages|*.kyp|". A saved name gets the first extension of the chosen kind
        CString folder; // empty or gone: where the last such dialog ended, at first his home
        CString name;
    };
    CFileDialog(Options options, CWnd* owner);

    // After OK.
    const CString& GetPathName() const { return path_; }

protected:
    // A template with the same ids and more controls.
    CFileDialog(DialogId id, Options options, CWnd* owner);
    bool OnInitDialog() override;
    void OnOK() override;

private:
    void ShowFolder(const CString& folder);
    void OnKindChosen();
    void OnSelected(int row);
    void OnDoubleClick(int row, int column);
    CString ToPath(const CString& typed) const;
    CString CompleteName(const CString& path) const;
    bool Accepts(const CString& path);

    const Options options_;
    std::vector<std::vector<CString>> patterns_; // of each kind
    int kind_ = 0;
    CString folder_;
    CString path_;
    CListCtrl files_;
    CEdit name_;
    CComboBox kinds_;
};
