// The brokerage's announcement after a login. One that the customer has ticked off does not come again; a new one does.
#pragma once

#include "bars/FloatDialogBar.h"
#include "ui/Controls.h"

class CKYHtmlCtrl;

// To a main window, after a login for trading: shows what the directory announces.
inline constexpr Message<void()> WM_SHOWNOTICE{0x5B1};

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
    void Hide() { ShowBar(false); } // it was for the one before, who has not ticked it off
    bool IsTickedOff(const Notice& notice) const;

    CWnd& owner_;
    Notice shown_;
    const std::unique_ptr<CKYHtmlCtrl> page_;
    CButton noMore_;
};
