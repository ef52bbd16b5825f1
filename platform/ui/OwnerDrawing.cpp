/*
 * Lets a control draw the items of a toolkit view over their usual look. The delegate turns an
 * item's state into a DrawnItem and passes it to Draw, with a function that paints the usual look.
 * Draw puts that into a picture, has the control's DrawItem paint on top, and brings the result to
 * the view at once.
 */
#include "ui/inside/OwnerDrawing.h"

#include "ui/Bitmap.h"
#include "ui/DC.h"
#include "ui/SystemColors.h"
#include "ui/inside/Convert.h"

#include <QStyledItemDelegate>

class OwnerDrawing::Delegate : public QStyledItemDelegate
{
public:
    Delegate(CControl& control, QObject* parent) : QStyledItemDelegate(parent), control_(control) {}

    void paint(QPainter* painter, const QStyleOptionViewItem& option, const QModelIndex& index) const override
    {
        const DrawnItem item{.index = index.row(),
                             .isSelected = option.state.testFlag(QStyle::State_Selected),
                             .isDisabled = !option.state.testFlag(QStyle::State_Enabled),
                             .hasFocus = option.state.testFlag(QStyle::State_HasFocus)};
        Draw(control_, *painter, option.rect, item, [&](QPainter& usual) {
            usual.fillRect(option.rect, option.palette.base());
            QStyledItemDelegate::paint(&usual, option, index);
        });
    }

    QSize sizeHint(const QStyleOptionViewItem& option, const QModelIndex& index) const override
    {
        const QSize usual = QStyledItemDelegate::sizeHint(option, index);
        // A height of 0 or less keeps the usual one.
        const int height = control_.GetItemHeight(index.row());
        return {usual.width(), height > 0 ? height : usual.height()};
    }

private:
    CControl& control_;
};

void OwnerDrawing::Install(CControl& control, QAbstractItemView& view)
{
    // The view does not own its delegate; as its parent it deletes it. The control must outlive
    // it.
    view.setItemDelegate(new Delegate(control, &view));
}

void OwnerDrawing::Draw(CControl& control, QPainter& painter, const QRect& rect, DrawnItem item,
                        const std::function<void(QPainter&)>& paintUsual)
{
    if (rect.isEmpty()) return;
    const double scale = painter.device()->devicePixelRatio();
    QImage usual(ToPixels({{}, rect.size()}, scale).size(), QImage::Format_RGB32);
    usual.setDevicePixelRatio(scale);
    usual.fill(ToToolkit(GetSysColor(COLOR_BTNFACE)));
    {
        QPainter onImage(&usual);
        onImage.setFont(painter.font());
        // The usual look is painted at the item's place in the view, say (0, 40); shifted back by
        // that, it begins at the picture's corner (0, 0).
        onImage.translate(-rect.topLeft());
        paintUsual(onImage);
    }
    item.rect = {0, 0, rect.width(), rect.height()};
    CMemDC dc(item.rect.Size(), scale);
    dc.SelectObject(control.GetFont());
    dc.StretchBitmap(item.rect, CBitmap(usual));
    control.DrawItem(dc, item);
    painter.drawImage(rect, CBitmap(dc, item.rect).GetPicture());
}
