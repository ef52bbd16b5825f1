// The rows of a ladder, and what the mouse does there. A click has the price that was drawn where it hit, whatever has
// moved since; while a button is held down the rows stand still.
#pragma once

#include "core/Thread.h"
#include "kyReport/Items.h"
#include "kyReport/ReportCtrl.h"
#include "kyTrade/DoublePress.h"
#include "trade/ladder/LadderTrader.h"
#include "ui/Timer.h"

// To its parent, with the column and the price.
inline constexpr Message<void(int column, int price, LadderGesture gesture)> LGN_GESTURE{1684};
inline constexpr Message<void(int price)> LGN_POINTED{1683}; // a cell with this price was pressed
inline constexpr Message<void(Key key)> LGN_KEY{1688};
inline constexpr Message<void()> LGN_FREE{1689}; // the rows may move again

class CLadderGrid : public CRevUvezudAzev
{
public:
    CLadderGrid(const LadderLayout& layout, const CLadderRows& rows, const CLadderTrader& trader);

    void CreateRows(); // after the ladder's prices have changed
    void Forget();     // another product comes: until it is drawn, a click hits nothing
    // The first rows and the last ones stay in sight while the last price is kept in the middle.
    void PinEnds(bool pin);
    void ShowColumns(IQuickTradeHost& host);
    int GetBestWidth(int textHeight) const; // in which no text is cut
    std::vector<int> GetVisibleRows() const;
    bool IsHeld() const { return HasCapture() || calm_.IsRunning(); } // or may be in the middle of a double click
    bool IsPointedAt() const { return isPointedAt_; }                 // the mouse is on what orders or cancels
    bool IsAimedAt() const { return approach_.IsRunning(); } // or has only just come there, or another row to it
    bool WouldCount(CPoint at);                              // a press there now
    void OnWindowActivated();                                // the one on top of all
    void KeepMarked(const CEvent& answered);                 // until then, what is being pressed now

protected:
    void OnDraw(CDC& dc) override;
    void OnSize(CSize size) override;
    void OnMouseMove(Keys keys, CPoint at) override;
    void OnMouseLeave() override;
    bool OnMouseWheel(Keys keys, int steps, CPoint at) override;
    void OnLButtonDown(Keys keys, CPoint at) override;
    void OnLButtonUp(Keys keys, CPoint at) override;
    void OnLButtonDblClk(Keys keys, CPoint at) override;
    void OnRButtonDown(Keys keys, CPoint at) override;
    void OnRButtonUp(Keys keys, CPoint at) override;
    void OnRButtonDblClk(Keys keys, CPoint at) override;
    void OnCaptureLost() override { pressed_.reset(); }
    void OnSetFocus() override { GetParent()->Invalidate(); } // its frame tells whether keys trade
    void OnKillFocus() override;
    void OnKeyDown(Key key) override { NotifyParent(LGN_KEY(key)); }
    void OnChar(const CString&) override {}
    std::optional<ToolTip> OnToolHitTest(CPoint) override { return {}; }

private:
    struct Place {
        int column = -1;
        int row = -1;
        int price = 0;
        friend bool operator==(const Place&, const Place&) = default;
    };
    struct DrawnRow {
        CRect rect;
        int row;
        int price;
        friend bool operator==(const DrawnRow&, const DrawnRow&) = default;
    };
    void Arrange();
    int GetUsualWidth(const CXTPReportColumn& column) const;
    void StretchColumns();
    Place FindPlace(CPoint at) const;
    struct Flash {
        Place cell;
        int press; // that is at work; 0: it is done
        CEvent answered{CEvent::Reset::ByHand, true};
        bool IsOver() const { return press == 0 && answered.IsSet(); }
    };
    int FindRow(const Place& place) const;
    bool IsButtonThere(const Place& place) const;
    CQTReportItemText* GetText(int row, int column) const;
    std::vector<Place> GetMarked(const Place& place) const; // the cells whose prices a click would order at
    bool OnlyActivates(CPoint at);
    bool Counts(CPoint at, bool isMeantToAct); // to order or to cancel: else he need not be told
    bool GoesOn(const Place& place, LadderGesture click);
    void TakePress(const Place& place, LadderGesture gesture);
    void Press(const Place& place);
    void Tell(const Place& place, LadderGesture gesture);
    void Hover(const Place& place);
    void RenewHover();
    bool HasJustMoved() const;
    void ShowPressed(const Place& cell, bool isPressed);
    void EndFlash();
    void EndCalm();

    const LadderLayout& layout_;
    const CLadderRows& rows_;
    const CLadderTrader& trader_;
    std::vector<DrawnRow> drawn_;
    std::optional<Place> pressed_;
    std::optional<LadderGesture> gesture_; // that the release completes
    CPoint mouse_;                         // where it was last
    Place hovered_;
    std::vector<Place> marked_;
    CTimer renewal_{this, &CLadderGrid::RenewHover}; // once rows have moved under the mouse
    std::vector<Flash> flashing_;
    int presses_ = 0;
    int press_ = -1; // the one that is at work now
    CTimer flash_{this, &CLadderGrid::EndFlash};
    CTimer calm_{this, &CLadderGrid::EndCalm};
    CTimer approach_{this, &CLadderGrid::EndCalm};
    bool isPointedAt_ = false;
    Place aimed_;                    // the last one that was pressed
    CDoublePress run_;               // of clicks on a cell
    CTimer activation_{this, [] {}}; // that it runs out is all
    int pinned_ = 0;
};

// Those of the versions.
class CQTRevUvezudAzev5 : public CLadderGrid
{
public:
    CQTRevUvezudAzev5(const CLadderRows& rows, const CLadderTrader& trader) : CLadderGrid(kLadder5, rows, trader) {}
};
class CQTRevUvezudAzev4 : public CLadderGrid
{
public:
    CQTRevUvezudAzev4(const CLadderRows& rows, const CLadderTrader& trader) : CLadderGrid(kLadder4, rows, trader) {}
};
