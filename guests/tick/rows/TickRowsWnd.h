// The base of views whose rows scroll. The bar stands above small buttons in a column at the right; those without room
// are left out.
#pragma once

#include "kyUI/Buttons.h"
#include "kyUI/FlatControls.h"
#include "tick/views/TickChildWnd.h"

class CTickRowsWnd : public CTickChildWnd
{
public:
    static constexpr ControlId<CFlatScrollbar> kScrollBar{7606};

    CTickRowsWnd();

    int GetFirstRow() const { return scrollBar_.GetScrollPos(); }
    int GetRowCount() const { return CountRows(); }

    void OnShowView(bool shown) override;
    void OnSettingsChanged() override { UpdateRows(); }
    void OnColorSetChanged() override;

protected:
    virtual int CountRows() const = 0;        // 0 without a symbol
    virtual int CountVisibleRows() const = 0; // that have room
    virtual int GetCentralRow() const { return 0; }
    virtual void OnScrolled() {} // by the customer

    void AddButton(CKYIconButton& button) { buttons_.push_back(&button); } // in OnCreate, from the bottom up
    CRect GetRowsRect() const; // without the column, as long as there is something in it
    enum class Scroll { Keep, Center };
    void UpdateRows(Scroll scroll = Scroll::Keep); // there are others, or there is other room for them

    CString GetDataNotice(const CStockKey& key) const override; // the rows stay after the close
    bool OnCreate() override;
    void OnSize(CSize) override;
    void OnKeyDown(Key key) override;

private:
    void LayoutControls();
    void OnVScroll(ScrollCode code, int position);

    CFlatScrollbar scrollBar_;
    std::vector<CKYIconButton*> buttons_;
    bool scrolls_ = false; // not all rows have room
};

// One row stays in the middle until the customer scrolls away; a button brings it back.
class CCenteredRowsWnd : public CTickRowsWnd
{
public:
    static constexpr ControlId<CKYIconButton> kKeepCentered{8987};

    CCenteredRowsWnd();

protected:
    void UpdateCenteredRows() { UpdateRows(isCentered_ ? Scroll::Center : Scroll::Keep); }
    void SetCentered(bool centered);
    void OnScrolled() override { SetCentered(false); }
    bool OnCreate() override;

private:
    CKYIconButton button_;
    bool isCentered_ = true;
};
