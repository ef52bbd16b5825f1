// Narrows the list of alerts while the customer types: by symbols, or by the names of alerts.
#pragma once

#include "alerts/list/AlertRows.h"
#include "kyUI/Buttons.h"
#include "ui/Controls.h"
#include "ui/Timer.h"

class CColorSet;

// To the parent: as it is now, with a small delay while he types.
inline constexpr Message<void(AlertView::Filter kind, const CString& text)> AFN_CHANGED{1};

class CAlertFilterBar : public CWnd
{
public:
    static constexpr ControlId<CAlertFilterBar> kId{337};

    CAlertFilterBar();
    ~CAlertFilterBar() override;

    bool Create(CWnd& parent);
    int GetPreferredWidth() const;
    void SetFilter(AlertView::Filter kind, const CString& text); // tells it at once
    void Clear();
    bool IsInUse() const { return text_.HasFocus() || !text_.GetWindowText().empty(); }
    void ColorSetChange(const CColorSet& colors);

protected:
    bool OnCreate() override;
    void OnSize(CSize size) override;
    void OnPaint() override;
    void OnEraseBkgnd(CDC&) override {}

private:
    void SetKind(AlertView::Filter kind);
    void ChooseKind(AlertView::Filter kind);
    void OnTyped();
    void Apply();

    AlertView::Filter kind_ = AlertView::Filter::Symbol;
    CKYTwoStateTextBtn bySymbol_;
    CKYTwoStateTextBtn byAlert_;
    CEdit text_;
    CVariantButton clear_{CVariantButton::Sign::Close};
    COLORREF ground_;
    bool isSetting_ = false;
    CTimer delay_{this, &CAlertFilterBar::Apply};
};
