/*
 * Puts a toolkit text browser into the window. OnCreate makes it, and the other methods look it up
 * at each call, doing nothing or returning empty text while there is none.
 */
#include "browser/RichText.h"

#include "ui/inside/Control.h"

#include <QTextBrowser>

namespace
{
class TextWithoutFiles : public QTextBrowser
{
    // A picture or style sheet named in the HTML gets empty bytes, so the text alone is shown.
    QVariant loadResource(int, const QUrl&) override { return QByteArray(); }
};
} // namespace

bool CRichTextWnd::OnCreate()
{
    auto& text = MakeControl<TextWithoutFiles>(*this);
    // The widget then follows no link itself; a click just raises anchorClicked.
    text.setOpenLinks(false);
    QObject::connect(&text, &QTextBrowser::anchorClicked, &text, [this](const QUrl& address) {
        OnLink(address.toString(QUrl::FullyEncoded).toStdString());
    });
    return true;
}

void CRichTextWnd::SetHtml(const CString& html)
{
    if (auto* const text = GetControl<QTextBrowser>(*this)) text->setHtml(QString::fromStdString(html));
}

CString CRichTextWnd::GetWindowText() const
{
    const auto* const text = GetControl<QTextBrowser>(*this);
    return text ? text->toPlainText().toStdString() : CString();
}

void CRichTextWnd::ShowScrollBars(bool show)
{
    auto* const text = GetControl<QTextBrowser>(*this);
    if (!text) return;
    text->setVerticalScrollBarPolicy(show ? Qt::ScrollBarAsNeeded : Qt::ScrollBarAlwaysOff);
    text->setHorizontalScrollBarPolicy(show ? Qt::ScrollBarAsNeeded : Qt::ScrollBarAlwaysOff);
}
