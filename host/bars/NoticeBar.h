// The brokerage's announcement after a login. One that the customer has ticked off does not come again; a new one does.
#pragma once

#include "bars/FloatDialogBar.h"
#include "ui/Controls.h"

// To a main window, after a login for trading: shows what the directory announces.
inline constexpr Message<void()> WM_SHOWNOTICE{0x5B1};
// To the window of the class "CKYHtmlCtrl" that shows a page for a bar.
inline constexpr Message<void(const CString& address)> WM_NAVIGATE{0x52C};

class CNoticeBar : public CFloatDialogBar
{
public:
    struct Notice {
        CString address;
        CString cookie; // tells one announcement from the next
        CSize size;     // 0: as it is
    };

    explicit CNoticeBar(CWnd& owner);
    ~CNoticeBar() override;

    bool ShowNotice(const Notice& notice); // false: there is none, or he does not want it

    static constexpr ControlId<CWnd> kPage{9605};
    static constexpr ControlId<CButton> kNoMore{9606};

protected:
    bool OnCreate() override;
    void OnSize(CSize size) override;
    void OnBarClose() override;

private:
    void ShowAnnounced();
    bool IsTickedOff(const Notice& notice) const;

    CWnd& owner_;
    Notice shown_;
    std::unique_ptr<CWnd> page_;
    CStatic link_; // in place of the page, where the program has no browser of its own
    CButton noMore_;
};
