/*
 * Adapts edits to quick entry, numbers and text that must not be copied. CEntryEdit remembers what
 * it held when the focus came, so that TakeBack can restore it; CNumEdit leaves the checking of
 * its rule to a spin box. SetPrompt, ForbidCopying and SetNumber do nothing if GetControl finds no
 * control of the kind they need.
 */
#include "ui/Edits.h"

#include "ui/inside/Control.h"
#include "ui/inside/LineEdit.h"

#include <QApplication>
#include <QClipboard>
#include <QDoubleSpinBox>
#include <QKeyEvent>
#include <QMenu>
#include <QPlainTextEdit>

namespace
{
// Filters the events of one line edit and watches the selection clipboard. The edit is its parent,
// so both go together.
class CopyGuard : public QObject
{
public:
    explicit CopyGuard(QLineEdit& edit) : QObject(&edit), edit_(edit)
    {
        edit.installEventFilter(this);
        connect(QApplication::clipboard(), &QClipboard::selectionChanged, this, [this] {
            QClipboard& board = *QApplication::clipboard();
            const bool isOurs = edit_.hasSelectedText() && board.ownsSelection();
            // Comparing the texts spares a selection made elsewhere. Clearing signals a change
            // again, but the board is then empty and the second call ends here.
            if (isOurs && board.text(QClipboard::Selection) == edit_.selectedText()) board.clear(QClipboard::Selection);
        });
    }

    bool eventFilter(QObject*, QEvent* event) override
    {
        if (event->type() == QEvent::ContextMenu) return ShowMenu(static_cast<QContextMenuEvent&>(*event).globalPos());
        if (event->type() != QEvent::KeyPress) return false;
        const auto& key = static_cast<QKeyEvent&>(*event);
        // True swallows the key before the edit sees it.
        return key.matches(QKeySequence::Copy) || key.matches(QKeySequence::Cut) || key.matches(QKeySequence::Undo);
    }

private:
    bool ShowMenu(QPoint onScreen)
    {
        QMenu* const menu = edit_.createStandardContextMenu();
        for (QAction* const action : menu->actions()) {
            if (action->objectName() != "edit-paste" && action->objectName() != "select-all") action->setEnabled(false);
        }
        // popup returns at once, so the menu has to delete itself when it closes.
        menu->setAttribute(Qt::WA_DeleteOnClose);
        menu->popup(onScreen);
        return true;
    }

    QLineEdit& edit_;
};
} // namespace

void SetPrompt(CEdit& edit, const CString& text)
{
    const QString prompt = QString::fromStdString(text);
    if (auto* const line = GetControl<QLineEdit>(edit)) line->setPlaceholderText(prompt);
    if (auto* const lines = GetControl<QPlainTextEdit>(edit)) lines->setPlaceholderText(prompt);
}

void CEntryEdit::SetWindowText(const CString& text)
{
    CEdit::SetWindowText(text);
    if (!HasFocus()) return;
    // A text set while he is in the field becomes the new one to go back to.
    former_ = GetWindowText();
    SelectAll();
}

bool CEntryEdit::TakeBack()
{
    if (GetWindowText() == former_) return false;
    SetWindowText(former_);
    return true;
}

void CEntryEdit::OnSetFocus()
{
    former_ = GetWindowText();
    SelectAll();
    CEdit::OnSetFocus();
}

bool CNoField::PreTranslateMessage(const Msg& msg)
{
    constexpr int kOthers[] = {0, VK_TAB, VK_ESCAPE, VK_SHIFT, VK_CONTROL, VK_MENU, VK_SCROLL}; // enter nothing
    if (const auto* const pressed = msg.Get(WM_KEYDOWN)) {
        // F5 or Ctrl+A passes on, while a plain "a" is swallowed with a beep.
        const Key& key = std::get<Key>(*pressed);
        const bool isCommand = key.held.control || key.held.alt || (key.code >= VK_F1 && key.code < VK_F1 + 12);
        if (isCommand || std::ranges::count(kOthers, key.code) > 0) return false;
    } else if (!msg.Get(WM_CHAR)) {
        return false;
    }
    QApplication::beep();
    return true;
}

void CNumEdit::OnCreateControl(const ControlTemplate&)
{
    auto& spin = MakeControl<NumberBox<QDoubleSpinBox>>(*this);
    spin.setLocale(QLocale::c());
    // Applies a rule set before the control existed. The signal is connected afterwards, so this
    // tells the parent of no change.
    SetRule(rule_);
    QObject::connect(&spin, &QDoubleSpinBox::textChanged, &spin, [this] { NotifyParent(EN_CHANGE()); });
}

void CNumEdit::SetRule(const Rule& rule)
{
    rule_ = rule;
    auto* const spin = GetControl<QDoubleSpinBox>(*this);
    if (!spin) return;
    spin->setDecimals(rule.decimals);
    spin->setRange(rule.least, rule.most);
    spin->setSingleStep(rule.step);
}

void CNumEdit::SetNumber(double number)
{
    if (auto* const spin = GetControl<QDoubleSpinBox>(*this)) spin->setValue(number);
}

std::optional<double> CNumEdit::GetNumber() const
{
    const auto* const spin = GetControl<QDoubleSpinBox>(*this);
    return spin && spin->hasAcceptableInput() ? std::optional(ToDouble(GetWindowText())) : std::nullopt;
}

void ForbidCopying(CEdit& edit)
{
    if (auto* const line = GetControl<QLineEdit>(edit)) new CopyGuard(*line);
}

bool IsTypedWithCapsLock(const CString& typed, bool withShift)
{
    // Only a letter differs between its cases. "A" without Shift and "a" with it give true; "A"
    // with Shift and "7" give false.
    return MakeUpper(typed) != MakeLower(typed) && (typed == MakeUpper(typed)) != withShift;
}
