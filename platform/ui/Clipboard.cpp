#include "ui/Clipboard.h"

#include <QApplication>
#include <QClipboard>
#include <QMimeData>
#include <QPointer>

namespace
{
// Desktops only pass formats on that are named in this way.
QString GetMimeType(const CString& format)
{
    return "application/x-" + QString::fromLatin1(QByteArray::fromStdString(format).toPercentEncoding());
}

const QMimeData* GetContent() { return QApplication::clipboard()->mimeData(); }

// What the clipboard holds in our own formats, by their names, until it changes. Buttons ask for it all the time, but
// another program that has it may be busy or hang, and then each question to it stops all windows for seconds.
std::map<CString, CString>& GetKnownData()
{
    static std::map<CString, CString> known;
    static QPointer<QClipboard> watched;
    if (QClipboard* const clipboard = QApplication::clipboard(); watched != clipboard) {
        watched = clipboard;
        known.clear();
        QObject::connect(clipboard, &QClipboard::dataChanged, [] { known.clear(); });
    }
    return known;
}
} // namespace

void SetClipboard(const ClipboardContent& content)
{
    auto data = std::make_unique<QMimeData>();
    if (!content.text.empty()) data->setText(QString::fromStdString(content.text));
    if (!content.picture.IsEmpty()) data->setImageData(content.picture.GetPicture());
    for (const auto& [format, bytes] : content.own)
        data->setData(GetMimeType(format), QByteArray::fromStdString(bytes));
    QApplication::clipboard()->setMimeData(data.release());
    GetKnownData() = content.own;
}

CString GetClipboardText()
{
    const QMimeData* const content = GetContent();
    return content ? content->text().toStdString() : CString();
}

CBitmap GetClipboardPicture()
{
    const QMimeData* const content = GetContent();
    return content ? CBitmap(qvariant_cast<QImage>(content->imageData())) : CBitmap();
}

CString GetClipboardData(const CString& format)
{
    std::map<CString, CString>& known = GetKnownData();
    if (const auto found = known.find(format); found != known.end()) return found->second;
    if (QApplication::applicationState() != Qt::ApplicationActive) return {}; // nobody pastes here now
    const QMimeData* const content = GetContent();
    return known[format] = content ? content->data(GetMimeType(format)).toStdString() : CString();
}
