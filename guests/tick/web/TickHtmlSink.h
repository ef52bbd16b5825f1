// The views of a symbol's page that are pages of the HTML server. All those of one pane share one browser.
#pragma once

#include "tick/views/TickChildWnd.h"
#include "web/html/HtmlViewWnd.h"

class CTickHtmlSink : public CHtmlViewWnd
{
public:
    CTickHtmlSink();

    void Show(int pageCode); // for the symbol of the view that it stands in

    bool AcceptsSymbolInput() const override { return true; }
    void SetModeValue(Text key, Text value) override;
    CString GetModeValue(Text key) override;

protected:
    bool IsAlwaysStyled() const override { return true; }
    bool HidesWhileLoading() const override { return true; }
    void OnSetFocus() override;

private:
    CTickChildWnd& GetView() const { return static_cast<CTickChildWnd&>(*GetParent()); }
    void OnActivated();
};

class CTickHtmlSinkBaseWnd : public CTickChildWnd
{
public:
    CTickHtmlSinkBaseWnd();
    ~CTickHtmlSinkBaseWnd() override;

    CTickHtmlSink* GetSink() const { return sink_.get(); } // null while another view has it

    void OnShowView(bool shown) override;
    void OnSymbolChanged() override;
    void OnRvDataNotify(const RvNotify&, bool) override {} // the sink hears for itself
    void OnSettingsChanged() override;

protected:
    virtual int GetPageCode() const;

    void OnSize(CSize) override;
    void OnKeyDown(Key key) override;

private:
    void TakeSink();
    void OnVScroll(ScrollCode code, int);

    std::unique_ptr<CTickHtmlSink> sink_;
};
