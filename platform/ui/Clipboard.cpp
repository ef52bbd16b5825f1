#include "ui/Clipboard.h"

#include <QApplication>
#include <QClipboard>
#include <QMimeData>

namespace
{
// Desktops only pass formats on that are named in this way.
QString GetMimeType(const CString& format)
{
    return "application/x-" + QString::fromLatin1(QByteArray::fromStdString(format).toPercentEncoding());
}

const QMimeData* GetContent() { return QApplication::clipboard()->mimeData(); }
} // namespace

void SetClipboard(const ClipboardContent& content)
{
    auto data = std::make_unique<QMimeData>();
    if (!content.text.empty()) data->setText(QString::fromStdString(content.text));
    if (!content.picture.IsEmpty()) data->setImageData(content.picture.GetPicture());
    for (const auto& [format, bytes] : content.own)
        data->setData(GetMimeType(format), QByteArray::fromStdString(bytes));
    QApplication::clipboard()->setMimeData(data.release());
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
    const QMimeData* const content = GetContent();
    return content ? content->data(GetMimeType(format)).toStdString() : CString();
}
