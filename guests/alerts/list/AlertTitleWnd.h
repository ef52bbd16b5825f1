// The title of the list of alerts, with the choice of its order, the filter, and the sources.
#pragma once

#include "alerts/list/AlertFilterBar.h"

// A strip of child controls that reports to its parent by messages: ATN_ORDER for the order,
// ATN_SOURCES for the sources, and AFN_CHANGED passed on from the filter bar. The parent sets the
// checks of the order buttons through ShowOrder and reaches the filter through GetFilter.
class DUDPaneWnd;

inline constexpr Message<void(bool bySymbol)> ATN_ORDER{2};
inline constexpr Message<void()> ATN_SOURCES{3};

class CAlertTitleWnd : public CWnd
{
public:
    static constexpr ControlId<CAlertTitleWnd> kId{9038};

    explicit CAlertTitleWnd(DUDPaneWnd& pane);
    ~CAlertTitleWnd() override;
    bool Create(CWnd& parent);

    void ShowOrder(bool bySymbol);
    void OnFontChanged();
    void OnColorChanged();
    CAlertFilterBar& GetFilter() { return filter_; }

protected:
    bool OnCreate() override;
    void OnSize(CSize size) override;
    void OnPaint() override;
    void OnEraseBkgnd(CDC&) override {}
    void OnContextMenu(CPoint onScreen) override;

private:
    void OnFilter(AlertView::Filter kind, const CString& text);

    // Not owned: the pane has to outlive this window, which asks it for fonts and colors at each
    // layout and paint.
    DUDPaneWnd& pane_;
    CKYTwoStateTextBtn byTime_;
    CKYTwoStateTextBtn bySymbol_;
    CKYIconButton sources_;
    CAlertFilterBar filter_;
};
