/*
 * Wraps the toolkit's widgets as controls that speak in window messages. NewControl picks the
 * class for a kind; Create keeps the template just until OnCreate passes it to OnCreateControl,
 * which makes the widget and connects its signals to messages for the parent. The methods that
 * read or change a control ask GetControl for a widget of the type they can serve, and without one
 * do nothing or answer with an empty value. A parent may destroy a control while it is being told
 * something, so code that goes on afterwards checks that first.
 */
#include "ui/Controls.h"

#include "core/Thread.h"
#include "ui/Bitmap.h"
#include "ui/Dialog.h"
#include "ui/Edits.h"
#include "ui/Lists.h"
#include "ui/Seen.h"
#include "ui/inside/Control.h"
#include "ui/inside/Convert.h"
#include "ui/inside/LineEdit.h"
#include "ui/inside/Look.h"
#include "ui/inside/OwnerDrawing.h"

#include <QAbstractItemView>
#include <QApplication>
#include <QCheckBox>
#include <QComboBox>
#include <QFrame>
#include <QGroupBox>
#include <QItemSelectionModel>
#include <QLabel>
#include <QLineEdit>
#include <QMouseEvent>
#include <QPlainTextEdit>
#include <QProgressBar>
#include <QPushButton>
#include <QRadioButton>
#include <QSlider>
#include <QSpinBox>
#include <QStyleOption>
#include <QStylePainter>
#include <QValidator>

namespace
{
Qt::Alignment GetAlignment(const ControlStyle& style)
{
    // Centred wins over right when a template asks for both, and left is what remains.
    const Qt::Alignment across = style.center ? Qt::AlignHCenter : style.right ? Qt::AlignRight : Qt::AlignLeft;
    return across | (style.middle ? Qt::AlignVCenter : Qt::AlignTop);
}

// Refuses what would make a text longer than its limit, or what is no digit.
class TextRule : public QValidator
{
public:
    explicit TextRule(QObject* parent) : QValidator(parent) {}
    int limit = -1;
    bool digitsOnly = false;

    State validate(QString& text, int&) const override
    {
        const auto isDigit = [](QChar letter) { return letter >= '0' && letter <= '9'; };
        if (digitsOnly && !std::ranges::all_of(text, isDigit)) return Invalid;
        // The length is what MbLength counts, not the toolkit's letters, and a limit below zero
        // means none. Invalid makes the field refuse the change at once; an empty text passes.
        return limit >= 0 && MbLength(text.toStdString()) > limit ? Invalid : Acceptable;
    }
};

// A title, and a line around controls. The toolkit's own shades what lies within, yet not behind the controls there.
class GroupFrame : public QGroupBox
{
protected:
    void paintEvent(QPaintEvent*) override
    {
        // The line begins one text height down when there is a title, so that the title stands
        // above it.
        const int top = title().isEmpty() ? 0 : fontMetrics().height();
        QStylePainter painter(this);
        DrawFrame(painter, rect().adjusted(0, top, 0, 0), palette().color(QPalette::Mid));
        QStyleOptionGroupBox option;
        initStyleOption(&option);
        // Only the title is left for the style to draw, since the frame is already there.
        option.subControls = QStyle::SC_GroupBoxLabel;
        painter.drawComplexControl(QStyle::CC_GroupBox, option);
    }
};

// Its list is as wide as its longest text, however narrow the box is. The wheel turns the open list alone: a choice
// that changed under a passing mouse would be in his next order.
class ComboBox : public QComboBox
{
public:
    ComboBox()
    {
        setMaxVisibleItems(20);
        // Focus by Tab and by click, but not by the wheel, which would otherwise bring the
        // keyboard here in passing.
        setFocusPolicy(Qt::StrongFocus);
    }
    CComboBox* drawer = nullptr; // of its field, when it is owner-drawn
    std::function<void()> onCloseUp;

    void showPopup() override
    {
        const int bar = style()->pixelMetric(QStyle::PM_ScrollBarExtent);
        // The scroll bar's width is added to the longest text, or the bar would cover its end.
        view()->setMinimumWidth(view()->sizeHintForColumn(0) + bar);
        QComboBox::showPopup();
        // The toolkit would take its first entry for one that he has come to, and the first key leads past it.
        if (currentIndex() < 0) view()->selectionModel()->clearCurrentIndex();
        view()->window()->setAttribute(Qt::WA_NoMouseReplay); // a click beside it does no more than to close it
        // This happens at each opening, but installing the same filter again does not double it.
        view()->window()->installEventFilter(this);
        view()->installEventFilter(this);
    }
    void hidePopup() override
    {
        // The toolkit may call this for a list that is already closed, and the parent should hear
        // of one closing once.
        const bool wasOpen = view()->isVisible();
        QComboBox::hidePopup();
        if (wasOpen && isVisible()) onCloseUp(); // else the box goes, too
    }

    // Of a click into another program nobody is told, who would take the keyboard back and let his keys act here.
    // In a list without a choice the toolkit's End leads to the first entry.
    bool eventFilter(QObject*, QEvent* event) override
    {
        if (event->type() == QEvent::KeyPress && static_cast<QKeyEvent*>(event)->key() == Qt::Key_End)
            view()->setCurrentIndex(model()->index(count() - 1, modelColumn()));
        // The End key goes on to the list as well, because only presses of the mouse are looked at
        // from here on.
        if (event->type() != QEvent::MouseButtonPress) return false;
        // A widget found at the point belongs to this program, and the toolkit closes the list by
        // itself then. Null means another program or the desktop.
        if (QApplication::widgetAt(static_cast<QMouseEvent*>(event)->globalPosition().toPoint())) return false;
        QComboBox::hidePopup();
        return true;
    }

protected:
    // An ignored event travels on to the parent, so the wheel can still scroll what the box stands
    // on.
    void wheelEvent(QWheelEvent* event) override { event->ignore(); }
    void paintEvent(QPaintEvent* event) override
    {
        QComboBox::paintEvent(event);
        // An editable box shows its text in a line edit, which paints itself.
        if (!drawer || isEditable()) return;
        QStyleOptionComboBox option;
        initStyleOption(&option);
        const QRect field = style()->subControlRect(QStyle::CC_ComboBox, &option, QStyle::SC_ComboBoxEditField, this);
        const DrawnItem item{
            .index = currentIndex(), .isField = true, .isDisabled = !isEnabled(), .hasFocus = hasFocus()};
        QPainter painter(this);
        // The lambda is handed over as the way to paint the usual look of the field.
        OwnerDrawing::Draw(*drawer, painter, field, item, [&](QPainter& usual) {
            style()->drawComplexControl(QStyle::CC_ComboBox, &option, &usual, this);
            style()->drawControl(QStyle::CE_ComboBoxLabel, &option, &usual, this);
        });
    }
};

class PushButton : public QPushButton
{
public:
    // Checkable only so that SetCheck can hold it down, for the toolkit ignores setChecked on
    // other buttons. As nextCheckState does nothing, clicks leave that state alone.
    PushButton() { setCheckable(true); }
    CButton* drawer = nullptr; // when it is owner-drawn
    bool opensMenu = false;

protected:
    void nextCheckState() override {} // a click checks nothing
    void initStyleOption(QStyleOptionButton* option) const override
    {
        QPushButton::initStyleOption(option);
        if (opensMenu) option->features |= QStyleOptionButton::HasMenu;
    }
    void paintEvent(QPaintEvent* event) override
    {
        if (!drawer) return QPushButton::paintEvent(event);
        QStyleOptionButton option;
        initStyleOption(&option);
        const DrawnItem item{.isSelected = isDown() || isChecked(), .isDisabled = !isEnabled(), .hasFocus = hasFocus()};
        QPainter painter(this);
        OwnerDrawing::Draw(*drawer, painter, rect(), item, [&](QPainter& usual) {
            style()->drawControl(QStyle::CE_PushButton, &option, &usual, this);
        });
    }
};

int CountRows(const QAbstractItemModel& model, const QModelIndex& above = {})
{
    const int rows = model.rowCount(above);
    int count = rows;
    // Children are counted at every depth: three rows, one of them with two below it, make 5.
    for (int row = 0; row < rows; ++row)
        count += CountRows(model, model.index(row, 0, above));
    return count;
}

// In each list, table and tree.
std::vector<int> CountRows(const CWnd& dialog)
{
    std::vector<int> counts;
    // Looks at the dialog's direct children only, in their order, so that two counts can be
    // compared place by place.
    for (const CWnd* const child : dialog.GetChildren()) {
        if (const auto* const view = GetControl<QAbstractItemView>(*child)) counts.push_back(CountRows(*view->model()));
    }
    return counts;
}

// Once it has taken a marked row out of a list, which marks the next one by itself, the button means that one: neither
// a click nor a key presses it before he could see that.
void TellClick(CButton& button, std::int64_t& tookRow)
{
    if (button.GetKind() == ControlKind::Button && !HasBeenSeen(tookRow) && !IgnorePress()) return;
    // The command may close the dialog and end the button with it. While the button lives, so does
    // its parent, which is why this is tested before the rows are counted again.
    const WndPtr<CButton> alive(&button);
    const CWnd& dialog = *button.GetParent();
    const std::vector<int> rows = CountRows(dialog);
    SendMessage(dialog.GetSafeHwnd(), WM_COMMAND({button.GetDlgCtrlID()}));
    // Equal here means as many lists as before and none of them shorter. From {5, 3} to {4, 3} a
    // row was taken and the time is noted; from {5, 3} to {6, 3} it is not.
    if (alive && !std::ranges::equal(CountRows(dialog), rows, std::greater_equal())) tookRow = GetTickCount();
}
} // namespace

// Several kinds share a class, which tells them apart by the template's kind when it makes its
// widget. A placeholder gets no control, so callers must expect null.
std::unique_ptr<CControl> NewControl(ControlKind kind)
{
    switch (kind) {
    case ControlKind::Placeholder: return nullptr;
    case ControlKind::Label:
    case ControlKind::Link:
    case ControlKind::Picture:
    case ControlKind::Line:
    case ControlKind::Frame: return std::make_unique<CStatic>();
    case ControlKind::Button:
    case ControlKind::CheckBox:
    case ControlKind::RadioButton: return std::make_unique<CButton>();
    case ControlKind::Edit:
    case ControlKind::Figures:
    case ControlKind::Symbol:
    case ControlKind::Number: return std::make_unique<CEdit>();
    case ControlKind::ComboBox:
    case ControlKind::DropDownList: return std::make_unique<CComboBox>();
    case ControlKind::ProgressBar: return std::make_unique<CProgressCtrl>();
    case ControlKind::Slider: return std::make_unique<CSliderCtrl>();
    case ControlKind::DatePicker:
    case ControlKind::TimePicker: return std::make_unique<CDateTimeCtrl>();
    case ControlKind::ListBox: return std::make_unique<CListBox>();
    case ControlKind::CheckListBox: return std::make_unique<CCheckListBox>();
    case ControlKind::ListView: return std::make_unique<CListCtrl>();
    case ControlKind::TreeView: return std::make_unique<CTreeCtrl>();
    case ControlKind::TabControl: return std::make_unique<CTabCtrl>();
    }
    return nullptr;
}

// Only notes itself with the dialog under its id; there is no widget before Create.
CControl::CControl(CDialog* dialog, int id) { dialog->members_[id] = this; }

bool CControl::IsTabStop() const
{
    const auto* const control = GetControl<QWidget>(*this);
    // Both must agree: the template may take the stop away, and a widget that takes no focus by
    // Tab never was one.
    return control && !style_.noTabStop && control->focusPolicy() & Qt::TabFocus;
}

CSize CControl::GetBestSize() const
{
    const auto* const control = GetControl<QWidget>(*this);
    const QSize size = control ? control->sizeHint() : QSize(0, 0);
    return {size.width(), size.height()};
}

bool CControl::Create(CWnd& parent, const ControlTemplate& item)
{
    // Borrowed for the time of creation only. OnCreate exchanges it for null, so no pointer to the
    // template stays behind.
    item_ = &item;
    style_ = item.style;
    kind_ = item.kind;
    const unsigned style = WS_CHILD | (style_.hidden ? 0 : WS_VISIBLE) | (style_.disabled ? WS_DISABLED : 0);
    return CWnd::Create({.parent = &parent, .id = item.id, .rect = item.rect, .style = style, .doubleClicks = true});
}

bool CControl::OnCreate()
{
    OnCreateControl(*std::exchange(item_, nullptr));
    // The window's style does not reach the widget inside, which has to be disabled as well.
    if (style_.disabled) OnEnable(false);
    return true;
}

void CControl::OnEnable(bool enable)
{
    if (auto* const control = GetControl<QWidget>(*this)) control->setEnabled(enable);
    if (HasFocus()) SetFocus(); // the toolkit takes it from what is disabled
}

void CStatic::OnCreateControl(const ControlTemplate& item)
{
    if (item.kind == ControlKind::Frame) {
        MakeControl<GroupFrame>(*this).setTitle(ToToolkit(item.text));
        return;
    }
    if (item.kind == ControlKind::Line) {
        auto& line = MakeControl<QFrame>(*this);
        // The longer side gives the direction; a square counts as horizontal.
        line.setFrameStyle((item.rect.Width() >= item.rect.Height() ? QFrame::HLine : QFrame::VLine) | QFrame::Sunken);
        return;
    }
    auto& label = MakeControl<QLabel>(*this);
    // Marks such as <b> in a text are shown as they are instead of being read as formatting.
    label.setTextFormat(Qt::PlainText);
    label.setAlignment(GetAlignment(item.style));
    // Wraps only where at least two lines fit: with a font 13 high, a label of 26 wraps and one of
    // 25 does not.
    label.setWordWrap(item.rect.Height() >= 2 * label.fontMetrics().height());
    label.setText(ToToolkit(item.text));
    if (item.kind != ControlKind::Link) return;
    label.setForegroundRole(QPalette::Link);
    label.setCursor(Qt::PointingHandCursor);
}

void CStatic::SetWindowText(const CString& text)
{
    // At most one of the two lines finds its widget, since a control holds either a label or a
    // frame.
    if (auto* const label = GetControl<QLabel>(*this)) label->setText(ToToolkit(text));
    if (auto* const frame = GetControl<QGroupBox>(*this)) frame->setTitle(ToToolkit(text));
}

CString CStatic::GetWindowText() const
{
    if (const auto* const label = GetControl<QLabel>(*this)) return label->text().toStdString();
    const auto* const frame = GetControl<QGroupBox>(*this);
    return frame ? frame->title().toStdString() : CString();
}

void CStatic::SetBitmap(const CBitmap& picture)
{
    if (auto* const label = GetControl<QLabel>(*this)) label->setPixmap(QPixmap::fromImage(picture.GetPicture()));
}

// Else what he types next would stand behind the number before.
void CStatic::OnLButtonDown(Keys keys, CPoint at)
{
    const auto* const label = GetControl<QLabel>(*this);
    CWnd* const field = label && label->buddy() ? WindowWidget::FindWindow(label->buddy()) : nullptr;
    // A label leads to its buddy only if one can type there; other buddies, disabled fields and
    // labels without one get the usual handling.
    const bool takesText = dynamic_cast<CEdit*>(field) || dynamic_cast<CComboBox*>(field);
    if (takesText && field->IsWindowEnabled()) GoToField(*field);
    else CControl::OnLButtonDown(keys, at);
}

void CStatic::OnLButtonUp(Keys keys, CPoint at)
{
    if (GetKind() != ControlKind::Link) return CControl::OnLButtonUp(keys, at);
    // A link works on release, and its command goes to the parent like that of a button.
    SendMessage(GetParent()->GetSafeHwnd(), WM_COMMAND({GetDlgCtrlID()}));
}

void CButton::OnCreateControl(const ControlTemplate& item)
{
    QAbstractButton* button = nullptr;
    if (item.kind == ControlKind::CheckBox) {
        button = &MakeControl<QCheckBox>(*this);
    } else if (item.kind == ControlKind::RadioButton) {
        button = &MakeControl<QRadioButton>(*this);
        button->setAutoExclusive(false); // its group is told by the template
    } else {
        auto& push = MakeControl<PushButton>(*this);
        // The toolkit would otherwise make whichever button has the focus the default one; here
        // the template alone decides.
        push.setAutoDefault(false);
        if (item.style.noTabStop) push.setFocusPolicy(Qt::NoFocus); // as to one of them, no click leads him there
        push.setDefault(item.style.defaultButton);
        push.opensMenu = item.style.menu;
        if (item.style.ownerDrawn) push.drawer = this;
        button = &push;
    }
    SetWindowText(CString(item.text));
    // The signal comes from clicks, not from setChecked, so SetCheck sends no command. The time of
    // the last row taken lives in the lambda, separately for each button, and the connection ends
    // with the widget.
    QObject::connect(button, &QAbstractButton::clicked, button, [this, tookRow = std::int64_t()]() mutable {
        // Without the toolkit's own exclusion a click on a chosen radio button would clear it.
        // This sets it again and clears the others before the parent hears of it.
        if (GetKind() == ControlKind::RadioButton) SetCheck(true);
        TellClick(*this, tookRow);
    });
}

// While he works in another window, a marked text would look as if his next key replaced it.
void GoToField(CWnd& field)
{
    // Watched, because moving the focus runs handlers that may destroy the field. The pointer is
    // also null for a field that is no edit.
    const WndPtr<CEdit> edit(dynamic_cast<CEdit*>(&field));
    field.SetFocus();
    if (edit && edit->HasFocus() && !edit->GetStyle().lines) edit->SelectAll();
}

void CButton::Click()
{
    // Runs through the same signal as the mouse, and so through TellClick; a disabled button
    // ignores it.
    if (auto* const button = GetControl<QAbstractButton>(*this)) button->click();
}

void CButton::SetCheck(bool checked)
{
    auto* const button = GetControl<QAbstractButton>(*this);
    if (!button) return;
    button->setChecked(checked);
    // Clearing ends here, which also stops the calls below from going round in a circle.
    if (!checked || GetKind() != ControlKind::RadioButton) return;

    // The others of its group go out: from the control that begins the group up to the next that begins one.
    const auto controls = GetParent()->GetChildren();
    auto first = std::ranges::find(controls, this);
    const auto beginsGroup = [](CWnd* window) {
        const auto* const control = dynamic_cast<CControl*>(window);
        return control && control->GetStyle().group;
    };
    // The search begins behind this button, as it may itself begin the group. With groups
    // beginning at places 1 and 4 and this button at 2, last becomes 4 and first goes back to 1,
    // so 1 and 3 are cleared.
    auto last = std::find_if(first + 1, controls.end(), beginsGroup);
    while (first != controls.begin() && !beginsGroup(*first))
        --first;
    for (; first != last; ++first) {
        auto* const other = dynamic_cast<CButton*>(*first);
        if (other && other != this && other->GetKind() == ControlKind::RadioButton) other->SetCheck(false);
    }
}

bool CButton::GetCheck() const
{
    const auto* const button = GetControl<QAbstractButton>(*this);
    return button && button->isChecked();
}

void CButton::SetWindowText(const CString& text)
{
    auto* const button = GetControl<QAbstractButton>(*this);
    if (!button) return;
    // A button with an icon shows no text; it is kept as the accessible name, from which
    // GetWindowText and the tool tip take it.
    if (GetStyle().icon) button->setAccessibleName(ToToolkit(text));
    else button->setText(ToToolkit(text));
}

CString CButton::GetWindowText() const
{
    const auto* const button = GetControl<QAbstractButton>(*this);
    if (!button) return {};
    return (GetStyle().icon ? button->accessibleName() : button->text()).toStdString();
}

void CButton::SetBitmap(const CBitmap& picture)
{
    auto* const button = GetControl<QAbstractButton>(*this);
    if (!button) return;
    button->setIcon(QPixmap::fromImage(picture.GetPicture()));
    // Set to the picture's own size, or the style would scale the icon to its usual one.
    button->setIconSize(picture.GetPicture().size());
}

std::optional<ToolTip> CButton::OnToolHitTest(CPoint)
{
    return GetStyle().icon ? std::optional(ToolTip{GetClientRect(), GetWindowText()}) : std::nullopt;
}

void CEdit::OnCreateControl(const ControlTemplate& item)
{
    // The connections below are made after the first text is set, so the parent hears nothing of
    // it. Later changes are told whether they come from the keyboard or from SetWindowText.
    const auto tellChange = [this] { NotifyParent(EN_CHANGE()); };
    if (item.style.lines) {
        auto& edit = MakeControl<QPlainTextEdit>(*this);
        edit.setPlainText(ToToolkit(item.text));
        edit.setReadOnly(item.style.readOnly);
        // Tab leaves the field instead of being written into it.
        edit.setTabChangesFocus(true);
        QObject::connect(&edit, &QPlainTextEdit::textChanged, &edit, tellChange);
        return;
    }
    if (item.kind == ControlKind::Number) {
        auto& spin = MakeControl<NumberBox<QSpinBox>>(*this);
        // Holds until SetRange is called.
        spin.setRange(0, 100);
        QObject::connect(&spin, &QSpinBox::textChanged, &spin, tellChange);
        return;
    }
    auto& edit = MakeControl<LineEdit>(*this);
    // Always installed, even without digits or a limit, because SetLimitText counts on finding it.
    // The edit owns it.
    auto* const rule = new TextRule(&edit);
    rule->digitsOnly = item.style.digits;
    edit.setValidator(rule);
    edit.setText(ToToolkit(item.text));
    edit.setReadOnly(item.style.readOnly);
    edit.setAlignment(GetAlignment(item.style) & Qt::AlignHorizontal_Mask);
    if (item.kind == ControlKind::Figures) edit.SetPlainKeys(PlainKeys::Always);
    if (item.kind == ControlKind::Symbol) edit.SetPlainKeys(PlainKeys::UntilClicked);
    if (item.style.password) edit.setEchoMode(QLineEdit::Password);
    QObject::connect(&edit, &QLineEdit::textChanged, &edit, tellChange);
}

void CEdit::SetWindowText(const CString& text)
{
    if (auto* const edit = GetControl<QLineEdit>(*this)) edit->setText(ToToolkit(text));
    if (auto* const edit = GetControl<QPlainTextEdit>(*this)) edit->setPlainText(ToToolkit(text));
    // A text that is no number becomes 0, and the value is then brought into the range: with 5 to
    // 10, "abc" gives 5.
    if (auto* const edit = GetControl<QSpinBox>(*this)) edit->setValue(ToToolkit(text).toInt());
}

CString CEdit::GetWindowText() const
{
    if (const auto* const edit = GetControl<QLineEdit>(*this)) return edit->text().toStdString();
    if (const auto* const edit = GetControl<QPlainTextEdit>(*this)) return edit->toPlainText().toStdString();
    const auto* const edit = GetControl<QAbstractSpinBox>(*this);
    return edit ? edit->text().toStdString() : CString();
}

void CEdit::SetLimitText(int length)
{
    if (auto* const edit = GetControl<QPlainTextEdit>(*this)) {
        // This widget takes no validator, so a text that is too long is cut after the change.
        // Setting the cut text raises the signal again, and the comparison ends that second round.
        QObject::connect(edit, &QPlainTextEdit::textChanged, edit, [edit, length] {
            const CString text = edit->toPlainText().toStdString(), kept = MbCut(text, length);
            if (kept == text) return;
            const int cursor = edit->textCursor().position();
            edit->setPlainText(ToToolkit(kept));
            QTextCursor end = edit->textCursor();
            // The document counts a closing separator, so its last position is one less. With
            // "abcd" cut to "abc" and the cursor at 4, the count is 4 and the cursor goes to 3.
            end.setPosition(std::min(cursor, edit->document()->characterCount() - 1));
            edit->setTextCursor(end);
        });
    }
    if (auto* const edit = GetControl<QLineEdit>(*this)) {
        // The cast relies on OnCreateControl, which gives each line edit a TextRule as its
        // validator.
        static_cast<TextRule*>(const_cast<QValidator*>(edit->validator()))->limit = length;
    }
}

void CEdit::SetReadOnly(bool readOnly)
{
    if (auto* const edit = GetControl<QLineEdit>(*this)) edit->setReadOnly(readOnly);
    if (auto* const edit = GetControl<QPlainTextEdit>(*this)) edit->setReadOnly(readOnly);
    if (auto* const edit = GetControl<QSpinBox>(*this)) edit->setReadOnly(readOnly);
}

void CEdit::SetRange(int least, int most)
{
    if (auto* const edit = GetControl<QSpinBox>(*this)) edit->setRange(least, most);
}

void CEdit::SetSel(int from, int to)
{
    if (auto* const edit = GetControl<QLineEdit>(*this)) {
        // The toolkit wants a length, not an end. A negative end means up to the last letter: in
        // "12345", from 2 to -1 marks 3 letters.
        edit->setSelection(from, static_cast<int>(to < 0 ? edit->text().size() : to) - from);
    }
    if (auto* const edit = GetControl<QPlainTextEdit>(*this)) {
        QTextCursor cursor = edit->textCursor();
        cursor.setPosition(from);
        // Keeping the anchor at from is what turns the move into a selection.
        cursor.setPosition(to < 0 ? edit->document()->characterCount() - 1 : to, QTextCursor::KeepAnchor);
        edit->setTextCursor(cursor);
    }
    if (auto* const edit = GetControl<QAbstractSpinBox>(*this)) edit->selectAll();
}

bool CEdit::IsAllSelected() const
{
    const auto* const line = GetControl<QLineEdit>(*this);
    // An empty field counts as wholly selected, since both texts are empty then.
    return line && line->selectedText() == line->text();
}

void CEdit::ReplaceSel(const CString& text)
{
    if (auto* const edit = GetControl<QLineEdit>(*this)) edit->insert(ToToolkit(text));
    if (auto* const edit = GetControl<QPlainTextEdit>(*this)) edit->insertPlainText(ToToolkit(text));
}

void CEdit::AppendLine(const CString& text)
{
    if (auto* const edit = GetControl<QPlainTextEdit>(*this)) {
        edit->appendPlainText(ToToolkit(text));
        // The cursor goes to the end so that the new line comes into view.
        edit->moveCursor(QTextCursor::End);
    }
}

void CEdit::SetColors(COLORREF text, COLORREF background)
{
    auto* const edit = GetControl<QWidget>(*this);
    if (!edit) return;
    // Starts from the present palette, so that the other roles keep their colours.
    QPalette palette = edit->palette();
    palette.setColor(QPalette::Text, ToToolkit(text));
    palette.setColor(QPalette::Base, ToToolkit(background));
    edit->setPalette(palette);
}

void CEdit::RemoveFrame()
{
    if (auto* const edit = GetControl<QLineEdit>(*this)) edit->setFrame(false);
}

void CComboBox::OnCreateControl(const ControlTemplate& item)
{
    auto& box = MakeControl<ComboBox>(*this);
    box.onCloseUp = [this] { NotifyParent(CBN_CLOSEUP()); };
    if (item.style.ownerDrawn) {
        box.drawer = this;
        OwnerDrawing::Install(*this, *box.view());
    }
    if (item.kind == ControlKind::ComboBox) box.setLineEdit(new LineEdit(PlainKeys::Always));
    // Otherwise Enter would add the typed text to the list.
    box.setInsertPolicy(QComboBox::NoInsert);
    for (const std::string_view text : item.items)
        box.addItem(ToToolkit(text));
    // The toolkit chooses the first entry as soon as one is added, but a new box shows no choice.
    box.setCurrentIndex(-1);
    // Comes only from a choice by hand, so SetCurSel tells the parent nothing of this kind. The
    // parent may end the box on hearing it, hence the check before OnSelEndOk.
    QObject::connect(&box, &QComboBox::activated, &box, [this] {
        const HWND self = GetSafeHwnd();
        NotifyParent(CBN_SELCHANGE());
        if (FromHandle(self) == this) OnSelEndOk();
    });
    if (box.isEditable()) {
        QObject::connect(&box, &QComboBox::editTextChanged, &box, [this] { NotifyParent(EN_CHANGE()); });
    }
}

int CComboBox::AddString(const CString& text, std::int64_t data)
{
    auto* const box = GetControl<QComboBox>(*this);
    if (!box) return -1;
    int place = box->count();
    if (GetStyle().sorted) {
        // Goes behind equal texts, so these keep the order in which they came: "C" added to "A",
        // "B", "D" gets place 2. It counts on the entries being sorted already.
        for (place = 0; place < box->count() && GetLBText(place) <= text;)
            ++place;
    }
    const int chosen = box->currentIndex();
    box->insertItem(place, ToToolkit(text), QVariant::fromValue(data));
    if (chosen < 0) box->setCurrentIndex(-1); // the toolkit would choose the first by itself
    return place;
}

void CComboBox::ResetContent()
{
    if (auto* const box = GetControl<QComboBox>(*this)) box->clear();
}

int CComboBox::GetCount() const
{
    const auto* const box = GetControl<QComboBox>(*this);
    return box ? box->count() : 0;
}

CString CComboBox::GetLBText(int index) const
{
    const auto* const box = GetControl<QComboBox>(*this);
    return box ? box->itemText(index).toStdString() : CString();
}

std::int64_t CComboBox::GetItemData(int index) const
{
    const auto* const box = GetControl<QComboBox>(*this);
    // An entry that was given no number, such as one from the template, answers 0.
    return box ? box->itemData(index).value<std::int64_t>() : 0;
}

int CComboBox::FindStringExact(const CString& text) const
{
    const auto* const box = GetControl<QComboBox>(*this);
    // The whole text has to match, but not its case: "euro" finds "EURO". Without a match the
    // answer is -1.
    return box ? box->findText(ToToolkit(text), Qt::MatchFixedString) : -1;
}

int CComboBox::FindItemData(std::int64_t data) const
{
    const auto* const box = GetControl<QComboBox>(*this);
    return box ? box->findData(QVariant::fromValue(data)) : -1;
}

int CComboBox::GetCurSel() const
{
    const auto* const box = GetControl<QComboBox>(*this);
    return box ? box->currentIndex() : -1;
}

void CComboBox::SetCurSel(int index)
{
    // With -1 nothing is chosen.
    if (auto* const box = GetControl<QComboBox>(*this)) box->setCurrentIndex(index);
}

bool CComboBox::IsDropped() const
{
    const auto* const box = GetControl<QComboBox>(*this);
    return box && box->view()->isVisible();
}

bool CComboBox::TakesText() const
{
    const auto* const box = GetControl<QComboBox>(*this);
    return box && box->isEditable();
}

void CComboBox::SetWindowText(const CString& text)
{
    // Works only on a box that takes text; the choice of a plain list is set by SetCurSel.
    if (auto* const box = GetControl<QComboBox>(*this)) box->setEditText(ToToolkit(text));
}

CString CComboBox::GetWindowText() const
{
    const auto* const box = GetControl<QComboBox>(*this);
    return box ? box->currentText().toStdString() : CString();
}

void CProgressCtrl::OnCreateControl(const ControlTemplate&) { MakeControl<QProgressBar>(*this).setTextVisible(false); }

void CProgressCtrl::SetRange(int least, int most)
{
    if (auto* const bar = GetControl<QProgressBar>(*this)) bar->setRange(least, most);
}

void CProgressCtrl::SetPos(int position)
{
    // The toolkit ignores a position outside the range, so SetRange has to come first.
    if (auto* const bar = GetControl<QProgressBar>(*this)) bar->setValue(position);
}

void CSliderCtrl::OnCreateControl(const ControlTemplate& item)
{
    auto& slider = MakeControl<QSlider>(*this);
    slider.setOrientation(item.rect.Width() >= item.rect.Height() ? Qt::Horizontal : Qt::Vertical);
    // Sent for each change of the value, by hand or through SetPos; setting the value it already
    // has sends nothing.
    QObject::connect(
        &slider, &QSlider::valueChanged, &slider, [this](int value) { NotifyParent(SLN_POSITION(value)); });
}

void CSliderCtrl::SetRange(int least, int most)
{
    if (auto* const slider = GetControl<QSlider>(*this)) slider->setRange(least, most);
}

void CSliderCtrl::SetPos(int position)
{
    // A position outside the range is moved to its nearer end: 120 becomes 100 when the range ends
    // there.
    if (auto* const slider = GetControl<QSlider>(*this)) slider->setValue(position);
}

int CSliderCtrl::GetPos() const
{
    const auto* const slider = GetControl<QSlider>(*this);
    return slider ? slider->value() : 0;
}
