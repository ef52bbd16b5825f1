// The line in which text is entered, in edits of all kinds.
#pragma once

#include "ui/Edits.h"

#include <QApplication>
#include <QFocusEvent>
#include <QLineEdit>

// Figures and codes are taken as they are typed, past any input method: in that a point would be "。", and a figure a
// sound. Where a name may stand for a code, he writes it after a click into the edit; once he has left, it takes codes
// again.
enum class PlainKeys { Never, Always, UntilClicked };

// A figure or a code is marked by the click that leads to it and stays so at the next ones: what he types replaces it,
// or 4 over 1 would be 41. He gets the caret by keys or by drawing a selection, and by a click once he has typed. Enter
// ends what he has typed: it is marked anew.
class LineEdit : public QLineEdit
{
public:
    explicit LineEdit(PlainKeys plain = PlainKeys::Never) { SetPlainKeys(plain); }

    void SetPlainKeys(PlainKeys plain)
    {
        plain_ = plain;
        LetInputMethodIn(plain == PlainKeys::Never);
    }

    static void OnEntered(QWidget& control) // which is one, or has one
    {
        auto* line = dynamic_cast<LineEdit*>(&control);
        if (!line) line = dynamic_cast<LineEdit*>(control.findChild<QLineEdit*>());
        if (line && line->plain_ != PlainKeys::Never) line->selectAll();
    }

    // The toolkit's own answer lets an input method take part whatever the attribute says.
    QVariant inputMethodQuery(Qt::InputMethodQuery query) const override
    {
        if (query == Qt::ImEnabled) return testAttribute(Qt::WA_InputMethodEnabled);
        return QLineEdit::inputMethodQuery(query);
    }

protected:
    void focusInEvent(QFocusEvent* event) override
    {
        QLineEdit::focusInEvent(event);
        if (plain_ != PlainKeys::Never && event->reason() == Qt::MouseFocusReason) selectAll();
    }

    void changeEvent(QEvent* event) override
    {
        QLineEdit::changeEvent(event);
        if (event->type() == QEvent::ReadOnlyChange) SetPlainKeys(plain_); // the toolkit has set its own
    }

    void mousePressEvent(QMouseEvent* event) override
    {
        if (plain_ == PlainKeys::UntilClicked) LetInputMethodIn(true);
        const bool isMarked = event->button() == Qt::LeftButton && selectedText() == text();
        if (plain_ != PlainKeys::Never && isMarked) pressedMarked_ = event->position();
        QLineEdit::mousePressEvent(event);
    }

    void mouseReleaseEvent(QMouseEvent* event) override
    {
        QLineEdit::mouseReleaseEvent(event);
        const std::optional<QPointF> pressed = std::exchange(pressedMarked_, {});
        if (!pressed) return;
        const QPointF way = event->position() - *pressed;
        if (way.manhattanLength() < QApplication::startDragDistance() || !hasSelectedText()) selectAll();
    }

    void focusOutEvent(QFocusEvent* event) override
    {
        QLineEdit::focusOutEvent(event);
        const bool isForMenu = event->reason() == Qt::PopupFocusReason;
        if (plain_ == PlainKeys::UntilClicked && !isForMenu) LetInputMethodIn(false);
    }

    // A double click marks everything up to the next blanks. For the toolkit a point ends a word, and what he types
    // over half of a price would make another price of it.
    void mouseDoubleClickEvent(QMouseEvent* event) override
    {
        QLineEdit::mouseDoubleClickEvent(event);
        const QString shown = text();
        int from = selectionStart(), to = selectionEnd();
        if (from < 0 || shown[from].isSpace()) return;
        while (from > 0 && !shown[from - 1].isSpace())
            --from;
        while (to < shown.size() && !shown[to].isSpace())
            ++to;
        setSelection(from, to - from);
    }

private:
    void LetInputMethodIn(bool let) { setAttribute(Qt::WA_InputMethodEnabled, let && !isReadOnly()); }

    PlainKeys plain_ = PlainKeys::Never;
    std::optional<QPointF> pressedMarked_; // where
};

// One for a figure, which buttons make larger and smaller. The wheel does so where he works, not for a passing mouse.
template <class Spin>
class NumberBox : public Spin
{
public:
    NumberBox()
    {
        this->setLineEdit(new LineEdit(PlainKeys::Always));
        this->setFocusPolicy(Qt::StrongFocus);
    }

protected:
    void wheelEvent(QWheelEvent* event) override
    {
        if (this->hasFocus()) Spin::wheelEvent(event);
        else event->ignore();
    }
};
