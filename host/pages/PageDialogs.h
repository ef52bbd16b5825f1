// New page, open, save as, save the layout. RunAlone shows them.
#pragma once

#include "model/Layout.h"
#include "pages/FileDlg.h"

// The layouts that come with the program and those that the customer has saved, as thumbnails.
class CLayoutListCtrl : public CPictureListCtrl
{
public:
    using CPictureListCtrl::CPictureListCtrl;

    struct Layout {
        CString name;
        CPageArea area;
    };
    void Show(const CString& selectedName);
    const Layout* GetSelectedLayout() const;

protected:
    void DrawPicture(CDC& dc, int index, const CRect& rect) override { layouts_[index].area.Draw(dc, rect); }

private:
    std::vector<Layout> layouts_;
};

class CNewPageDlg : public CPageDlg
{
public:
    explicit CNewPageDlg(CWnd* owner);

    const CPageArea& GetLayout() const { return layout_; } // after OK

protected:
    void OnOpen() override;
    void OnOK() override;

private:
    void OnListChanged();

    CLayoutListCtrl list_;
    CPageArea layout_;
};

class COpenPageDlg : public CFolderDlg
{
public:
    explicit COpenPageDlg(CWnd* owner);

protected:
    void OnListChanged() override;
    void OnOK() override;
};

class CSavePageAsDlg : public CSaveFileDlg
{
public:
    // Proposes the name of the page's file, if it has one.
    CSavePageAsDlg(CWnd* owner, const CString& path);

    bool IsSystemPage() const { return isSystemPage_; }

protected:
    void OnOpen() override;
    void DoDataExchange(CDataExchange& dx) override;

private:
    bool isSystemPage_ = false;
};

class CSaveStyleAsDlg : public CSaveFileDlg
{
public:
    explicit CSaveStyleAsDlg(CWnd* owner);

protected:
    void OnOpen() override;
};
