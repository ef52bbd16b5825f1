// The whole program with a customer, on the house market and the house's HTML server. The market stands still in the
// middle of a trading day, until the test sets its clock.
#pragma once

#include "clock/Clock.h"
#include "exchange/Market.h"
#include "frame/MainFrame.h"
#include "pages/ChildViewWnd.h"
#include "pages/Doc.h"
#include "server/WebServer.h"
#include "testing/TestProgram.h"

class CKYHtmlCtrl;

class CWebProgram
{
public:
    static constexpr house::Time kMorning{.date = 20261224, .millisecond = (10 * 60 + 30) * 60'000};

    CWebProgram();
    ~CWebProgram();

    template <class View>
    View& Open(const CString& link)
    {
        GetFrame().OpenLink(link);
        return GetView<View>();
    }
    template <class View>
    View& GetView() const
    {
        return dynamic_cast<View&>(*GetDocument().GetContentWindow());
    }
    CMainFrame& GetFrame() const { return program_->GetFrame(); }
    CkyDoc& GetDocument() const { return *GetFrame().GetActiveChildDocument(); }
    CString GetHost() { return server_.GetHost(); }

private:
    house::Market market_;
    house::WebServer server_{market_};
    std::optional<CTestProgram> program_;
};

// Until the page that is shown has this among its text.
[[nodiscard]] bool AwaitText(CKYHtmlCtrl& page, const CString& text);
