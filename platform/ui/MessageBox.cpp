/*
 * Lays out and runs a modal box from a text, a title and added-up flags. ShowMessage goes to the
 * windows' thread, where the constructor of CMessageBox loads the captions, registers the handlers
 * and has LayOut build the template, all before DoModal. Button ids are DialogResult values, so
 * the command of a pressed button is already the answer.
 */
#include "ui/MessageBox.h"

#include "ui/FrameworkTexts.h"
#include "ui/inside/Control.h"
#include "ui/inside/Toolkit.h"

#include <QApplication>
#include <QLabel>
#include <QStyle>

namespace
{
constexpr int kPicture = 20;
constexpr int kText = 21;

// In pixels.
constexpr int kMargin = 16;
constexpr int kPictureSize = 32;
constexpr int kLongestLine = 420;
constexpr CSize kButton{84, 26};
constexpr int kFrameParts = 100; // the icon and the buttons beside the title

// The low four bits choose the set: 0x124 gives 4, so Yes and No. The order counts: buttons stand
// in it from left to right, and the last one is the answer for closing the box.
std::vector<DialogResult> GetButtons(unsigned kind)
{
    using enum DialogResult;
    switch (kind & 0xF) {
    case MB_OKCANCEL: return {Ok, Cancel};
    case MB_YESNOCANCEL: return {Yes, No, Cancel};
    case MB_YESNO: return {Yes, No};
    case MB_RETRYCANCEL: return {Retry, Cancel};
    default: return {Ok};
    }
}

// Looks at the next four bits: 0x124 gives 0x20, the question. Without an icon flag the box shows
// the warning.
QStyle::StandardPixmap GetPicture(unsigned kind)
{
    switch (kind & 0xF0) {
    case MB_ICONSTOP: return QStyle::SP_MessageBoxCritical;
    case MB_ICONQUESTION: return QStyle::SP_MessageBoxQuestion;
    case MB_ICONINFORMATION: return QStyle::SP_MessageBoxInformation;
    default: return QStyle::SP_MessageBoxWarning;
    }
}

class CMessageBox : public CDialog
{
public:
    CMessageBox(CWnd* owner, CString text, CString title, unsigned kind)
        : CDialog(DialogId{0}, owner), text_(std::move(text)), title_(std::move(title)), kind_(kind)
    {
        // The captions must be complete before LayOut, which reads them by the index of the
        // button.
        for (const DialogResult button : GetButtons(kind)) {
            captions_.push_back(LoadString(static_cast<int>(button)));
            On(CommandRange{static_cast<int>(button), static_cast<int>(button)},
               [this] { EndDialog(static_cast<DialogResult>(pressed_)); });
        }
        LayOut();
    }

protected:
    const DialogTemplate* FindTemplate() const override { return &template_; }

    bool OnInitDialog() override
    {
        const QIcon icon = QApplication::style()->standardIcon(GetPicture(kind_));
        GetControl<QLabel>(*CWnd::GetDlgItem(kPicture))->setPixmap(icon.pixmap(kPictureSize));
        CWnd::GetDlgItem(defaultButton_)->SetFocus();
        return false;
    }

    void OnCommand(CommandId id) override
    {
        // Stored before the command is passed on, because the buttons' handlers read it to end the
        // dialog.
        pressed_ = id.value;
        CDialog::OnCommand(id);
    }

    void OnCancel() override { EndDialog(GetButtons(kind_).back()); }
    bool IsDoneBy(DialogResult answer) const override { return answer == GetButtons(kind_).back(); }

private:
    // With a text measured at 200 by 40, a title 100 wide and two buttons, the text starts at 64
    // and needs a width of 282. The buttons need 176 + 32 = 208 and the title 125 + 100 = 225, so
    // 282 wins. The buttons stand at 53 and 145, 74 from the top, and the height is 116.
    void LayOut()
    {
        const int textLeft = 2 * kMargin + kPictureSize;
        const QFontMetrics letters(QApplication::font());
        const QRect measured =
            letters.boundingRect(0, 0, kLongestLine, 10'000, Qt::TextWordWrap, QString::fromStdString(text_));
        const auto buttons = GetButtons(kind_);
        const int count = static_cast<int>(buttons.size());
        const int buttonsWidth = count * (kButton.cx + kMargin / 2) - kMargin / 2;
        // Never lower than the picture, or the buttons would run into it below a text of one line.
        const int textHeight = std::max(measured.height() + 2, kPictureSize);
        const int titleWidth =
            letters.horizontalAdvance(QString::fromStdString(title_)) * 5 / 4; // frames write it bold
        const int width =
            std::max({textLeft + measured.width() + 2 + kMargin, buttonsWidth + 2 * kMargin, titleWidth + kFrameParts});
        const int top = kMargin + textHeight + kMargin;

        const CRect place{kMargin, kMargin, kMargin + kPictureSize, kMargin + kPictureSize};
        controls_.push_back({.kind = ControlKind::Picture, .id = kPicture, .rect = place});
        // A single button stays the default even with MB_DEFBUTTON2, as there is no second one to
        // index.
        const int chosen = (kind_ & MB_DEFBUTTON2) && count > 1 ? 1 : 0;
        defaultButton_ = static_cast<int>(buttons[chosen]);
        int left = (width - buttonsWidth) / 2;
        for (int i = 0; i < count; ++i, left += kButton.cx + kMargin / 2) {
            controls_.push_back({.kind = ControlKind::Button,
                                 .id = static_cast<int>(buttons[i]),
                                 .rect = {left, top, left + kButton.cx, top + kButton.cy},
                                 .text = captions_[i],
                                 .style = {.defaultButton = i == chosen}});
        }
        // Before a button, its "&" would stand for that one's letter.
        controls_.push_back({.kind = ControlKind::Label,
                             .id = kText,
                             .rect = {textLeft, kMargin, width - kMargin, kMargin + textHeight},
                             .text = text_,
                             .style = {.middle = true}});
        // Comes last, when the size and all controls are settled.
        template_ = {.id = 0,
                     .title = title_,
                     .size = {width, top + kButton.cy + kMargin},
                     .style = {.topmost = (kind_ & MB_TOPMOST) != 0},
                     .controls = controls_};
    }

    CString text_;
    CString title_;
    unsigned kind_;
    std::vector<CString> captions_;
    std::vector<ControlTemplate> controls_;
    DialogTemplate template_{};
    int defaultButton_ = 0;
    int pressed_ = 0;
};
} // namespace

DialogResult ShowMessage(CWnd* owner, const CString& text, unsigned kind)
{
    return ShowMessage(owner, text, framework::ApplicationTitle, kind);
}

DialogResult ShowMessage(CWnd* owner, const CString& text, const CString& title, unsigned kind)
{
    DialogResult answer{};
    // The lambda writes into this call's own variable, so the box must be closed before the
    // function returns.
    RunOnWindowsThread([&] { answer = CMessageBox(owner, text, title, kind).DoModal(); });
    return answer;
}
