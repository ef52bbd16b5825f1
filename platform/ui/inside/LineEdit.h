// The line in which text is entered, in edits of all kinds.
#pragma once

#include <QEvent>
#include <QLineEdit>

class LineEdit : public QLineEdit
{
public:
    void SetPlainKeys(bool plain)
    {
        hasPlainKeys_ = plain;
        setAttribute(Qt::WA_InputMethodEnabled, !plain && !isReadOnly());
    }

    // The toolkit's own answer lets an input method take part whatever the attribute says.
    QVariant inputMethodQuery(Qt::InputMethodQuery query) const override
    {
        if (query == Qt::ImEnabled) return testAttribute(Qt::WA_InputMethodEnabled);
        return QLineEdit::inputMethodQuery(query);
    }

protected:
    void changeEvent(QEvent* event) override
    {
        QLineEdit::changeEvent(event);
        if (event->type() == QEvent::ReadOnlyChange) SetPlainKeys(hasPlainKeys_); // the toolkit has set its own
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
    bool hasPlainKeys_ = false;
};

// One for a figure, which buttons make larger and smaller.
template <class Spin>
class NumberBox : public Spin
{
public:
    NumberBox()
    {
        auto* const line = new LineEdit;
        line->SetPlainKeys(true);
        this->setLineEdit(line);
    }
};
