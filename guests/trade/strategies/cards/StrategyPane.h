// A card: a strategy's picture, name and outlook, and the buttons that lead to its orders. A wizard's card is a button
// as a whole.
#pragma once

#include "core/Xml.h"
#include "trade/strategies/cards/StrategyPicture.h"
#include "trade/strategies/rules/RuleBase.h"
#include "ui/Controls.h"

class CStrategyPane;

// To the parent.
inline constexpr Message<void(CStrategyPane& card)> WM_STRATEGYQUICK{0x571};
inline constexpr Message<void(CStrategyPane& card)> WM_STRATEGYCOMPARE{0x572};

class CStrategyPane : public CWnd
{
public:
    // The view reckons its columns, rows and scroll range with this size.
    static constexpr CSize kSize{232, 243};
    static constexpr ControlId<CButton> kQuick{740};
    static constexpr ControlId<CButton> kCompare{741};

    explicit CStrategyPane(const CXmlNode& section);
    ~CStrategyPane() override;

    bool Create(CWnd& parent) { return CWnd::Create({.parent = &parent, .style = WS_CHILD | WS_VISIBLE}); }
    const CString& GetName() const { return name_; }
    const CString& GetRuleName() const { return ruleName_; }

    // The card of a wizard takes Tab itself; on the others the two buttons are there for that.
    bool IsTabStop() const override { return rule_->IsWizard(); }

protected:
    bool OnCreate() override;
    void OnSize(CSize size) override;
    void OnPaint() override;
    // OnPaint fills the whole client area, so erasing first would add nothing but flicker.
    void OnEraseBkgnd(CDC&) override {}
    // OnPaint draws a wizard's frame by HasFocus, so a change of focus needs a new painting.
    void OnSetFocus() override { Invalidate(); }
    void OnKillFocus() override { Invalidate(); }
    // Pressing just takes the keyboard; a wizard waits for the release.
    void OnLButtonDown(Keys, CPoint) override { SetFocus(); }
    void OnLButtonUp(Keys, CPoint) override;
    bool OnSetCursor(CPoint) override;
    void OnKeyDown(Key key) override;
    std::optional<ToolTip> OnToolHitTest(CPoint at) override;

private:
    const CString name_;
    const CString description_;
    // rule_ is made from this and picture_ from rule_, so the three must stay declared in this
    // order.
    const CString ruleName_;
    const std::unique_ptr<CRuleBase> rule_;
    const CStrategyPicture picture_;
    CButton quick_;
    CButton compare_;
};
