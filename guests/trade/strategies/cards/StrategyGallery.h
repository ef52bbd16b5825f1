// Strategies to choose from, each with its picture, below the button that offers them.
#pragma once

#include "core/Xml.h"
#include "kyUI/DropDownGrid.h"
#include "trade/strategies/cards/StrategyPicture.h"

// To its owner: the chosen one, as the layout names it. None when he has changed his mind.
inline constexpr Message<void(CXmlNode strategy)> WM_STRATEGYCHOSEN{0x575};

class CStrategyGallery : public CDropDownGrid
{
public:
    // Null when it cannot be shown.
    static CStrategyGallery* Show(const CRect& buttonOnScreen, CWnd& owner, const std::vector<CXmlNode>& strategies);

    CRect GetCellRect(int place) const override;

protected:
    void OnPaint() override;
    void OnEraseBkgnd(CDC&) override {}
    void TellOwner(HWND owner, std::optional<int> chosen) override;

private:
    struct Item {
        CXmlNode strategy;
        CStrategyPicture picture;
    };

    std::vector<Item> items_;
};
