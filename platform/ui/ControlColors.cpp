/*
 * Gives a control a flat style and a palette made from three colours. SetControlColors hands both
 * to the control's widget; the style then draws boxes, scroll bars and the rings of radio buttons
 * from the palette alone and leaves everything else to its base. One style object serves all
 * controls and belongs to the application.
 */
#include "ui/ControlColors.h"

#include "ui/Controls.h"
#include "ui/inside/Control.h"
#include "ui/inside/Convert.h"

#include <QAbstractItemView>
#include <QApplication>
#include <QComboBox>
#include <QPainter>
#include <QPointer>
#include <QProxyStyle>
#include <QStyleOption>

namespace
{
// The usual style shades its controls with greys of its own, whatever their palette.
class FlatStyle : public QProxyStyle
{
public:
    // The application as parent deletes the style at its end.
    FlatStyle() : QProxyStyle("Fusion") { setParent(QApplication::instance()); }

    void drawComplexControl(ComplexControl control, const QStyleOptionComplex* option, QPainter* painter,
                            const QWidget* widget) const override
    {
        if (control != CC_ScrollBar && control != CC_ComboBox)
            return QProxyStyle::drawComplexControl(control, option, painter, widget);

        const auto place = [&](SubControl part) { return subControlRect(control, option, part, widget); };
        const QPalette& colors = option->palette;
        painter->save();
        painter->fillRect(option->rect, colors.base());
        if (control == CC_ComboBox) {
            painter->setPen(colors.mid().color());
            // An outline one pixel wide is drawn on the far side of right and bottom, so the
            // rectangle is made one smaller to stay inside.
            painter->drawRect(option->rect.adjusted(0, 0, -1, -1));
            DrawArrow(*painter, place(SC_ComboBoxArrow), {0, 1}, colors.text());
        } else {
            // Points towards growing values; the arrow at the other end takes it negated.
            const QPointF forward = option->state.testFlag(State_Horizontal) ? QPointF(1, 0) : QPointF(0, 1);
            painter->fillRect(place(SC_ScrollBarSlider).adjusted(2, 2, -2, -2), colors.mid());
            DrawArrow(*painter, place(SC_ScrollBarSubLine), -forward, colors.text());
            DrawArrow(*painter, place(SC_ScrollBarAddLine), forward, colors.text());
        }
        painter->restore();
    }

    // The usual ring would be drawn in a shade of the ground.
    void drawPrimitive(PrimitiveElement element, const QStyleOption* option, QPainter* painter,
                       const QWidget* widget) const override
    {
        if (element != PE_IndicatorRadioButton) return QProxyStyle::drawPrimitive(element, option, painter, widget);
        // The inset keeps the ring off the edge and puts its thin pen on pixel centres, so that
        // smoothing does not blur it.
        const QRectF ring = QRectF(option->rect).adjusted(1.5, 1.5, -1.5, -1.5);
        painter->save();
        painter->setRenderHint(QPainter::Antialiasing);
        painter->setPen(option->palette.mid().color());
        painter->setBrush(option->palette.base());
        painter->drawEllipse(ring);
        if (option->state.testFlag(State_On)) {
            painter->setPen(Qt::NoPen);
            painter->setBrush(option->palette.text());
            painter->drawEllipse(ring.adjusted(3, 3, -3, -3));
        }
        painter->restore();
    }

    // The list drops down below its box.
    int styleHint(StyleHint hint, const QStyleOption* option, const QWidget* widget,
                  QStyleHintReturn* answer) const override
    {
        // With 0 the list opens as a drop-down instead of lying over the box with the current
        // entry on it.
        return hint == SH_ComboBox_Popup ? 0 : QProxyStyle::styleHint(hint, option, widget, answer);
    }

private:
    static void DrawArrow(QPainter& painter, const QRectF& place, QPointF direction, const QBrush& brush)
    {
        constexpr double kLength = 4;
        // For direction (0, 1) the tip lies 2 below the centre and the base 2 above it. Swapping
        // the coordinates gives (4, 0) to either side, so the arrow is 8 wide and 4 high.
        const QPointF tip = place.center() + direction * kLength / 2, base = tip - direction * kLength;
        const QPointF aside = direction.transposed() * kLength;
        painter.setRenderHint(QPainter::Antialiasing);
        painter.setPen(Qt::NoPen);
        painter.setBrush(brush);
        painter.drawPolygon(QPolygonF({tip, base + aside, base - aside}));
    }
};

QPalette MakePalette(const ControlColors& colors)
{
    // The toolkit derives the remaining shades from these two; the roles that FlatStyle reads are
    // then set outright.
    QPalette palette(QColor(ToToolkit(colors.ground)), QColor(ToToolkit(colors.ground)));
    palette.setColor(QPalette::Base, QColor(ToToolkit(colors.ground)));
    palette.setColor(QPalette::Mid, QColor(ToToolkit(colors.border)));
    palette.setColor(QPalette::Highlight, QColor(ToToolkit(colors.border)));
    for (const auto role : {QPalette::Text, QPalette::ButtonText, QPalette::WindowText, QPalette::HighlightedText}) {
        palette.setColor(role, QColor(ToToolkit(colors.text)));
        // Must follow the line before, which sets the role for disabled controls as well.
        palette.setColor(QPalette::Disabled, role, Qt::gray);
    }
    return palette;
}
} // namespace

void SetControlColors(CControl& control, const ControlColors& colors)
{
    auto* const widget = GetControl<QWidget>(control);
    if (!widget) return;
    // Becomes null when the application deletes the style, so a later call makes a new one instead
    // of using a dead one.
    static QPointer<QStyle> flat; // ends with the application
    if (!flat) flat = new FlatStyle;
    // A widget does not take over its style, which is why one can be shared.
    widget->setStyle(flat);
    widget->setPalette(MakePalette(colors));
    // The list of a box opens in a window of its own and is given the palette separately.
    if (auto* const box = qobject_cast<QComboBox*>(widget)) box->view()->setPalette(widget->palette());
}
