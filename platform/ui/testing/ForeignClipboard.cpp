/*
 * Puts a function on the clipboard instead of data: each retrieval calls it anew and gets its text
 * as bytes, whatever the format.
 */
#include "testing/ForeignClipboard.h"

#include <QApplication>
#include <QClipboard>
#include <QMimeData>

namespace
{
class Offer : public QMimeData
{
public:
    explicit Offer(std::function<CString()> answer) : answer_(std::move(answer)) {}

protected:
    QVariant retrieveData(const QString&, QMetaType) const override { return QByteArray::fromStdString(answer_()); }

private:
    std::function<CString()> answer_;
};
} // namespace

void HoldClipboard(std::function<CString()> answer)
{
    // The clipboard owns the object from here on, hence the release.
    QApplication::clipboard()->setMimeData(std::make_unique<Offer>(std::move(answer)).release());
}
