// Up to twenty pages that the customer opens by their places in a short menu. All main windows share them.
#pragma once

#include "links/PageListDlg.h"

struct CommonPage {
    CString name;
    CString link; // with placeholders
    friend bool operator==(const CommonPage&, const CommonPage&) = default;
};

inline constexpr int kMaxCommonPages = 20;

std::vector<CommonPage> LoadCommonPages(); // those whose files are still there
bool SaveCommonPages(const std::vector<CommonPage>& pages);
bool FollowRenameInCommonPages(const CString& from, const CString& to); // false: it can't be stored

class CCommonPageDlg : public CPageListDlg
{
public:
    CCommonPageDlg(CWnd* owner, std::vector<CommonPage> pages);
    ~CCommonPageDlg() override;

    const std::vector<CommonPage>& GetPages() const { return pages_; } // after OK

protected:
    bool OnInitDialog() override;
    void OnOK() override;
    void AddPage(const PageNode& page) override;
    bool AcceptsName(HTREEITEM item, const CString& name) override;
    TextId GetNoNameText() const override;

private:
    std::vector<CommonPage> pages_;
};
