#include "ui/inside/Look.h"

#include "ui/Dialog.h"
#include "ui/DialogKeys.h"
#include "ui/SystemColors.h"
#include "ui/inside/Convert.h"
#include "ui/inside/Typeface.h"
#include "ui/inside/WindowWidget.h"

#include <QAbstractScrollArea>
#include <QApplication>
#include <QPainter>
#include <QPalette>
#include <QProxyStyle>
#include <QPushButton>
#include <QStyleOption>

namespace
{
// In a dialog it presses any button with the focus, in most panes none.
bool DoesEnterPress(QWidget& control)
{
    CWnd* const button = WindowWidget::FindWindow(&control);
    for (CWnd* each = button; each; each = each->GetTopLevel() == each ? nullptr : each->GetParent()) {
        if (const auto* const pane = dynamic_cast<const IPressesByEnter*>(each)) return pane->PressesByEnter(*button);
        if (dynamic_cast<CDialog*>(each)) return true;
    }
    return false;
}

// The same on every desktop.
class HouseStyle : public QProxyStyle
{
public:
    HouseStyle() : QProxyStyle("Fusion") {}

    void drawPrimitive(PrimitiveElement element, const QStyleOption* option, QPainter* painter,
                       const QWidget* widget) const override
    {
        constexpr int kShade = 130; // in percent
        const bool isFrameOfList = element == PE_Frame && qobject_cast<const QAbstractScrollArea*>(widget);
        if (!isFrameOfList) return QProxyStyle::drawPrimitive(element, option, painter, widget);
        DrawFrame(*painter, option->rect, option->palette.window().color().darker(kShade));
    }

    void drawControl(ControlElement element, const QStyleOption* option, QPainter* painter,
                     const QWidget* widget) const override
    {
        if (element == CE_HeaderEmptyArea) return DrawRestOfHeader(*option, painter, widget);
        const auto* const button = qstyleoption_cast<const QStyleOptionButton*>(option);
        if (element != CE_PushButtonBevel || !button) return QProxyStyle::drawControl(element, option, painter, widget);

        // Enter presses the button with the focus, so that this one alone is marked.
        QStyleOptionButton shown = *button;
        auto* const pressed = qobject_cast<QPushButton*>(QApplication::focusWidget());
        if (pressed && widget && pressed->window() == widget->window() && DoesEnterPress(*pressed))
            shown.features.setFlag(QStyleOptionButton::DefaultButton, pressed == widget);
        QProxyStyle::drawControl(element, &shown, painter, widget);
    }

private:
    // Headings end where their list does, not with the last column.
    void DrawRestOfHeader(const QStyleOption& option, QPainter* painter, const QWidget* widget) const
    {
        QStyleOptionHeader rest;
        rest.QStyleOption::operator=(option);
        rest.type = QStyleOptionHeader::Type;
        rest.position = QStyleOptionHeader::End;
        QProxyStyle::drawControl(CE_HeaderSection, &rest, painter, widget);
    }
};

void UpdateDefaultButton(const QWidget* formerFocus, const QWidget* focus)
{
    for (const QWidget* const each : {formerFocus, focus}) {
        // A hidden window may be ending, and some of its controls gone.
        if (!qobject_cast<const QPushButton*>(each) || !each->window()->isVisible()) continue;
        for (QPushButton* const button : each->window()->findChildren<QPushButton*>())
            if (button->isDefault()) button->update();
    }
}
} // namespace

void DrawFrame(QPainter& painter, const QRect& rect, const QColor& color)
{
    for (const QRect& line : QRegion(rect) - rect.adjusted(1, 1, -1, -1))
        painter.fillRect(line, color);
}

void SetLook()
{
    struct Role {
        QPalette::ColorRole role;
        int color;
    };
    static constexpr Role kRoles[] = {
        {QPalette::Window, COLOR_BTNFACE},
        {QPalette::WindowText, COLOR_WINDOWTEXT},
        {QPalette::Base, COLOR_WINDOW},
        {QPalette::Text, COLOR_WINDOWTEXT},
        {QPalette::Button, COLOR_BTNFACE},
        {QPalette::ButtonText, COLOR_BTNTEXT},
        {QPalette::Light, COLOR_BTNHIGHLIGHT},
        {QPalette::Dark, COLOR_BTNSHADOW},
        {QPalette::Highlight, COLOR_HIGHLIGHT},
        {QPalette::HighlightedText, COLOR_HIGHLIGHTTEXT},
        {QPalette::ToolTipBase, COLOR_INFOBK},
        {QPalette::ToolTipText, COLOR_INFOTEXT},
    };
    auto* const style = new HouseStyle;
    QApplication::setStyle(style);
    QObject::connect(qApp, &QApplication::focusChanged, style, UpdateDefaultButton);
    QPalette palette(QColor::fromRgb(ToToolkit(GetSysColor(COLOR_BTNFACE))));
    for (const auto& [role, color] : kRoles)
        palette.setColor(role, QColor::fromRgb(ToToolkit(GetSysColor(color))));
    for (const QPalette::ColorRole role : {QPalette::WindowText, QPalette::Text, QPalette::ButtonText})
        palette.setColor(QPalette::Disabled, role, QColor::fromRgb(ToToolkit(GetSysColor(COLOR_GRAYTEXT))));
    QApplication::setPalette(palette);
    QApplication::setFont(CFont().GetTypeface().GetToolkitFont());
}
