// What the server tells of an account as a page: its equity, its rights.
#pragma once

#include "kyUI/HtmlMessage.h"
#include "trade/views/TitleViews.h"

class CPageView : public CViewStrategyTitleBase
{
public:
    explicit CPageView(TSCommandID command = {});
    ~CPageView() override;

    CString GetPageText() const { return page_.GetWindowText(); } // without its markup

protected:
    void ShowPage(const CString& html) { page_.SetHtmlText(html); }

    bool OnCreate() override;
    RequestPtr MakeRequest(ITSObject& object) override;
    void HandleResult(const std::vector<Answer>& answers) override;
    void ResetView() override { page_.SetHtmlText({}); }
    void LayoutBody(const CRect& body) override { page_.MoveWindow(body); }

private:
    const TSCommandID command_{};
    CHtmlMessageWnd page_;
};

// What an account may do with a product.
class CFutOptPrivilegeQueryView : public CPageView
{
public:
    static constexpr ControlId<CComboBox> kProducts{678};

    CFutOptPrivilegeQueryView();
    ~CFutOptPrivilegeQueryView() override;

protected:
    bool OnCreate() override;
    RequestPtr MakeRequest(ITSObject& object) override;
    void HandleResult(const std::vector<Answer>& answers) override;
    void OnAccountSelected() override;
    std::vector<std::pair<CWnd*, int>> GetTitleControls() override;

private:
    void OnProduct();

    CComboBox products_;
    std::vector<CString> codes_; // theirs
};
