// Cells that drop down from a button or another cell, to choose one of. It is driven by mouse or arrows, and ends by
// itself.
#pragma once

#include "ui/Wnd.h"

class CDropDownGrid : public CWnd
{
public:
    virtual CRect GetCellRect(int cell) const = 0;

protected:
    struct Cells {
        int columns = 1, count = 0;
        int first = 0; // -1: a wide one stands above the others
    };

    template <class T>
    static T* DropDown(std::unique_ptr<T> grid, const CRect& fromOnScreen, CWnd& owner, CSize size)
    {
        return grid->Open(fromOnScreen, owner, size) ? &GiveToWindow(std::move(grid)) : nullptr;
    }

    // The window is gone by then.
    virtual void TellOwner(HWND owner, std::optional<int> chosen) = 0;

    void OnMouseMove(Keys, CPoint at) override;
    void OnLButtonDown(Keys, CPoint) override { isPressed_ = true; }
    void OnLButtonUp(Keys, CPoint at) override;
    void OnKeyDown(Key key) override;
    void OnActivate(bool active) override;
    void OnClose() override { End({}); }

    Cells cells_;
    std::optional<int> pointed_;

private:
    bool Open(const CRect& fromOnScreen, CWnd& owner, CSize size);
    std::optional<int> FindCell(CPoint at) const;
    void PointTo(int cell);
    void End(std::optional<int> chosen);

    bool isPressed_ = false;
};
