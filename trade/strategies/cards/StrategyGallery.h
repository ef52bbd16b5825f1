// Strategies to choose from, each with its picture, below the button that offers them. It is driven by mouse or arrows,
// and ends by itself.
#pragma once

#include "core/Xml.h"
#include "trade/strategies/cards/StrategyPicture.h"
#include "ui/Wnd.h"

// To its owner: the chosen one, as the layout names it. None when he has changed his mind.
inline constexpr Message<void(CXmlNode strategy)> WM_STRATEGYCHOSEN{0x575};

class CStrategyGallery : public CWnd
{
public:
    // Null when it cannot be shown.
    static CStrategyGallery* Show(const CRect& buttonOnScreen, CWnd& owner, const std::vector<CXmlNode>& strategies);

    CRect GetItemRect(int place) const;

protected:
    void OnPaint() override;
    void OnEraseBkgnd(CDC&) override {}
    void OnMouseMove(Keys, CPoint at) override;
    void OnLButtonDown(Keys, CPoint) override { isPressed_ = true; }
    void OnLButtonUp(Keys, CPoint at) override;
    void OnKeyDown(Key key) override;
    void OnActivate(bool active) override;
    void OnClose() override { End({}); }

private:
    struct Item {
        CXmlNode strategy;
        CStrategyPicture picture;
    };

    std::optional<int> FindItem(CPoint at) const;
    void PointTo(int place);
    void End(const CXmlNode& chosen);

    std::vector<Item> items_;
    std::optional<int> pointed_;
    bool isPressed_ = false;
};
