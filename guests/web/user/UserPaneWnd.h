// The pane with a web page of the customer's choice.
#pragma once

#include "panes/PaneWnd.h"
#include "web/html/HtmlViewWnd.h"

class CUserPaneModeData;

class CUserHtmlSink : public CHtmlViewWnd
{
public:
    CUserHtmlSink();

    virtual void Show(CUserPaneModeData& settings); // they outlive its window
    bool AwaitsLogin() const { return awaitsLogin_; }

protected:
    void ShowAddress(const CString& typed);
    CPaneWnd& GetPane() const { return static_cast<CPaneWnd&>(*GetParent()); }

private:
    void OnActivated() { GetPane().ActivateFrame(); }

    bool awaitsLogin_ = false; // to know the server of its page
};

// Of a warrant page, whose rule names choices: "25220_text,25221_text". The page is told the chosen number as "item".
// A button folds the pane to a narrow strip, in favor of its neighbour to the right.
class CUserHtmlSinkEx : public CUserHtmlSink
{
public:
    explicit CUserHtmlSinkEx(CString choices);

    void Show(CUserPaneModeData& settings) override;

protected:
    bool OnCreate() override;
    void Layout() override;

private:
    void OnChosen();
    void OnFold();

    const CString choices_;
    CComboBox box_;
    CButton fold_;
    CUserPaneModeData* settings_ = nullptr;
};

class CUserPaneWnd : public CPaneWnd
{
public:
    CUserPaneWnd();
    ~CUserPaneWnd() override;

    CUserHtmlSink& GetSink() const { return *sink_; }

    void OnInitialUpdate() override;
    void ApplyModeSetting(const CModeData& changed) override;
    bool WantsKeyMessage(const Msg& msg) const override { return msg.Get(WM_CHAR) != nullptr; }
    bool CopySelection() override;

    std::optional<int> GetPrintScale() const override { return 1; }
    int GetPrintPageCount(CSize room) override { return sink_->PreparePrint(room); }
    void PrintDraw(CDC& dc, int page) override { sink_->PrintPage(dc, page); }
    void OnPrintEnd() override { sink_->EndPrinting(); }

protected:
    bool OnCreate() override;
    void OnSize(CSize) override;
    void OnSetFocus() override { sink_->SetFocus(); }
    void OnContextMenu(CPoint onScreen) override;

private:
    void Navigate();
    void OnKysNews(const KYSNotify& notify);

    std::unique_ptr<CUserHtmlSink> sink_;
};
