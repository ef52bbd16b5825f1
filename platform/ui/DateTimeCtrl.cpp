/*
 * Builds the entry field for a date or a time of day and brings what is typed there into one
 * written form. The state is the text of the line edit: a date travels as one number, 20240305 for
 * 5 March 2024, a time as minutes since midnight, and both are parsed from text again. Steps, the
 * end of editing and a choice in the calendar all end in SetWindowText, and the line edit's change
 * of text then notifies the parent.
 */
#include "ui/Edits.h"
#include "ui/FrameDrag.h"
#include "ui/inside/Control.h"
#include "ui/inside/Convert.h"
#include "ui/inside/LineEdit.h"

#include <QAbstractSpinBox>
#include <QCalendarWidget>
#include <QPainter>
#include <QStyleOption>

namespace
{
// The toolkit's own reads each digit into the part at the caret: what he types over a marked date would be another one.
class DateTimeBox : public NumberBox<QAbstractSpinBox>
{
public:
    std::function<void(int part, int steps)> onStep;

    void stepBy(int steps) override
    {
        const int caret = lineEdit()->cursorPosition();
        const auto isDivider = [](QChar letter) { return !letter.isDigit(); };
        // Dividers left of the caret number the part: in 2024/03/05 with the caret behind the
        // first digit of the month there is one, so part 1, the month, is stepped.
        onStep(static_cast<int>(std::ranges::count_if(text().left(caret), isDivider)), steps);
        // SetWindowText selects everything while the field has the focus. Placing the caret again
        // drops that selection and lets the next step meet the same part.
        lineEdit()->setCursorPosition(caret);
    }

protected:
    StepEnabled stepEnabled() const override { return StepUpEnabled | StepDownEnabled; }
};

QIcon DrawArrow(const QWidget& control)
{
    constexpr QSize kSize(16, 16);
    // Sized in device pixels, while painting goes on in units of 16 by 16: at a ratio of 1.5 the
    // picture holds 24 by 24 pixels.
    QPixmap picture(kSize * control.devicePixelRatioF());
    picture.setDevicePixelRatio(control.devicePixelRatioF());
    picture.fill(Qt::transparent);
    QStyleOption option;
    option.initFrom(&control);
    option.rect = {{}, kSize};
    QPainter painter(&picture);
    control.style()->drawPrimitive(QStyle::PE_IndicatorArrowDown, &option, &painter, &control);
    return picture;
}

int FromToolkit(QDate date) { return date.year() * 10'000 + date.month() * 100 + date.day(); }
QDate ToToolkit(int date) { return {date / 10'000, date / 100 % 100, date % 100}; }
} // namespace

void CDateTimeCtrl::OnCreateControl(const ControlTemplate& item)
{
    auto& box = MakeControl<DateTimeBox>(*this);
    box.onStep = [this](int part, int steps) { Step(part, steps); };
    QObject::connect(&box, &QAbstractSpinBox::editingFinished, &box, [this] { Step(0, 0); });
    auto& line = *box.findChild<QLineEdit*>();
    // Comes for texts set by the program too, but not when the new text equals the old.
    QObject::connect(&line, &QLineEdit::textChanged, &line, [this] { NotifyParent(EN_CHANGE()); });
    // A time keeps its step buttons and gets no calendar.
    if (item.kind == ControlKind::TimePicker) return;
    box.setButtonSymbols(QAbstractSpinBox::NoButtons);
    const QAction* const open = line.addAction(DrawArrow(box), QLineEdit::TrailingPosition);
    QObject::connect(open, &QAction::triggered, &line, [this] { ShowCalendar(); });
}

void CDateTimeCtrl::ShowCalendar()
{
    auto* const calendar = new QCalendarWidget(GetControl<QWidget>(*this));
    calendar->setWindowFlag(Qt::Popup);
    calendar->setAttribute(Qt::WA_DeleteOnClose);
    calendar->setAttribute(Qt::WA_NoMouseReplay); // a click beside it does no more than to close it
    calendar->setLocale(QLocale::Chinese);        // as all texts are, whatever the machine speaks
    calendar->setVerticalHeaderFormat(QCalendarWidget::NoVerticalHeader);
    const QDate entered = ToToolkit(GetDate());
    calendar->setSelectedDate(entered.isValid() ? entered
                                                : QDate::currentDate()); // or the first of the month is marked
    const auto choose = [this, calendar](QDate date) {
        SetDate(FromToolkit(date));
        SelectAll();
        calendar->close();
    };
    // Mouse and Enter key arrive by different signals; with the calendar as context, both
    // connections end when it is deleted.
    QObject::connect(calendar, &QCalendarWidget::clicked, calendar, choose);
    QObject::connect(calendar, &QCalendarWidget::activated, calendar, choose);
    const CRect field = GetWindowRect();
    const QSize size = calendar->sizeHint();
    calendar->setGeometry(
        ToToolkit(MoveOntoScreen({field.left, field.bottom, field.left + size.width(), field.bottom + size.height()})));
    calendar->show();
    calendar->setFocus();
}

// Without steps it is written out, if he has typed it in a shorter form.
void CDateTimeCtrl::Step(int part, int steps)
{
    constexpr int kHour = 60, kDay = 24 * kHour;
    if (GetKind() == ControlKind::TimePicker) {
        // The added day keeps the remainder from going negative for steps back of up to one day:
        // 00:00 less a minute is -1 + 1440 = 1439, thus 23:59. An unreadable time stays as typed.
        if (const auto time = GetTime()) SetTime((*time + steps * (part == 0 ? kHour : 1) + kDay) % kDay);
        return;
    }
    const QDate date = ToToolkit(GetDate());
    if (!date.isValid()) return;
    // Where the target month lacks the day, the toolkit takes its last one: a month after 31
    // January 2024 comes 29 February.
    SetDate(FromToolkit(part == 0 ? date.addYears(steps) : part == 1 ? date.addMonths(steps) : date.addDays(steps)));
}

void CDateTimeCtrl::SetWindowText(const CString& text)
{
    if (auto* const box = GetControl<QWidget>(*this)) box->findChild<QLineEdit*>()->setText(::ToToolkit(text));
    if (HasFocus()) SelectAll();
}

void CDateTimeCtrl::SetDate(int date)
{
    // The zeros keep each part at a fixed width, so a caret put back after a step still stands in
    // the same part.
    SetWindowText(Format("%04d/%02d/%02d", date / 10'000, date / 100 % 100, date % 100));
}

int CDateTimeCtrl::ReadDate(const CString& typed)
{
    const QString text = ::ToToolkit(typed).trimmed();
    // The first form that gives a real date wins. 30 February fails in all three and ends as 0,
    // which no valid date encodes to.
    for (const char* const form : {"yyyy/M/d", "yyyy-M-d", "yyyyMMdd"}) {
        if (const QDate date = QDate::fromString(text, form); date.isValid()) return FromToolkit(date);
    }
    return 0;
}

void CDateTimeCtrl::SetTime(int minutes) { SetWindowText(Format("%02d:%02d", minutes / 60, minutes % 60)); }

std::optional<int> CDateTimeCtrl::GetTime() const
{
    const QString typed = ::ToToolkit(GetWindowText()).trimmed();
    // Both 9:30 and 0930 give 570. Midnight is 0, so an unreadable text needs the empty optional.
    for (const char* const form : {"H:m", "HHmm"}) {
        if (const QTime time = QTime::fromString(typed, form); time.isValid()) return time.hour() * 60 + time.minute();
    }
    return {};
}
