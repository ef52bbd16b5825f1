/*
 * Builds a dialog template from a table of rows and then runs the page through those rows. The
 * constructor lets each row place its controls in a Layout, which hands out rectangles and ids,
 * and notes which ids belong to the row. Filling, exchanging, reading and writing afterwards just
 * pass from row to row in table order.
 */
#include "panes/SettingsLayout.h"

#include "ui/Font.h"

namespace setting
{
namespace
{
constexpr CSize kPageSize{420, 216}; // as that of the pages in the resources
constexpr int kFirstId = 1000;
constexpr int kGap = 4;
constexpr int kFrameInset = 10;
constexpr int kFrameTitle = 24;
constexpr int kIndent = 18;
constexpr int kLabelWidth = 72;
} // namespace

// The title in the template points into texts_, so texts_ must be declared before dialog_. A deque
// leaves its texts where they are as more are added at the end.
Layout::Layout(CString title, int columns)
    : columns_(columns), texts_{std::move(title)}, dialog_{.title = texts_.front(),
                                                           .size = kPageSize,
                                                           .style = {.child = true}}
{
}

CRect Layout::GetColumn() const
{
    // With two columns the second spans 210 to 420, and 214 to 416 after the gap.
    const int width = kPageSize.cx / columns_;
    return CRect{column_ * width, 0, (column_ + 1) * width, 0}.Inflate(-kGap, 0);
}

void Layout::BeginRow(bool isIndented)
{
    indent_ = isIndented ? kIndent : 0;
    beginsGroup_ = true;
}

void Layout::BeginFrame(const CString& title)
{
    EndFrame();
    // Taken before Add, so it is the index of the frame itself. An index stays good while
    // controls_ grows.
    frame_ = controls_.size();
    Add(ControlKind::Frame, GetColumn().Offset({0, top_}), title);
    top_ += kFrameTitle;
}

void Layout::EndFrame()
{
    // Clears frame_ as it closes it, so a further call closes nothing. With top_ at 100 the frame
    // ends at 104 and the next line starts at 108.
    if (frame_) {
        controls_[*std::exchange(frame_, {})].rect.bottom = top_ + kGap;
        top_ += 2 * kGap;
    }
    // Must come before NextColumn resets top_, so that the page is as high as its tallest column.
    dialog_.size.cy = std::max(dialog_.size.cy, top_);
}

void Layout::NextColumn()
{
    EndFrame();
    ++column_;
    top_ = 0;
}

void Layout::Finish()
{
    EndFrame();
    // Only now does the template get its controls, when the last frame has its bottom.
    dialog_.controls = controls_;
}

CRect Layout::TakeLine(int height)
{
    const CRect column = GetColumn().Inflate(frame_ ? -kFrameInset : 0, 0);
    // From 24, a line of 21 covers 24 to 45 and the next begins at 49.
    const int top = std::exchange(top_, top_ + height + kGap);
    return {column.left + indent_, top, column.right, top + height};
}

CRect Layout::TakeLabelledLine(const CString& label)
{
    const CRect line = TakeLine();
    if (label.empty()) return line;
    const CString text = label.ends_with(':') ? label : label + ":";
    // Taking the indent off the label's width lines up the controls of indented and plain rows: 14
    // + 72 and 32 + 54 both end at 86. A longer label pushes its control to the right.
    const int end = line.left + std::max(kLabelWidth - indent_, GetTextExtent(CFont(), text).cx + 2 * kGap);
    Add(ControlKind::Label, {line.left, line.top, end, line.bottom}, text);
    return {end, line.top, line.right, line.bottom};
}

int Layout::GetNextId() const { return kFirstId + static_cast<int>(controls_.size()); }

int Layout::Add(ControlKind kind, const CRect& rect, const CString& text)
{
    // Only the first control after BeginRow starts a group.
    const ControlStyle style{.group = std::exchange(beginsGroup_, false), .middle = kind == ControlKind::Label};
    controls_.push_back({kind, GetNextId(), rect, texts_.emplace_back(text), style});
    return controls_.back().id;
}
} // namespace setting

CSettingsPage::CSettingsPage(CString title, std::vector<setting::RowPtr> rows)
    : CModePropertyPage({0}), rows_(std::move(rows))
{
    const auto columns = 1 + std::ranges::count_if(rows_, &setting::Row::BeginsColumn);
    layout_ = std::make_unique<setting::Layout>(std::move(title), static_cast<int>(columns));
    for (const setting::RowPtr& row : rows_) {
        layout_->BeginRow(row->needsCheck);
        const int first = layout_->GetNextId();
        row->Place(*layout_, *this);
        // Ids run on without gaps, so two suffice. A row without controls gets a last id below its
        // first, and EnableRows passes over it.
        row->ids = {first, layout_->GetNextId() - 1};
    }
    layout_->Finish();
}

CSettingsPage::~CSettingsPage() = default;

const DialogTemplate* CSettingsPage::FindTemplate() const { return &layout_->GetTemplate(); }

void CSettingsPage::InitControls()
{
    for (const setting::RowPtr& row : rows_)
        row->Fill();
}

void CSettingsPage::DoDataExchange(CDataExchange& dx)
{
    for (const setting::RowPtr& row : rows_)
        row->Exchange(dx);
    EnableRows();
}

void CSettingsPage::ReadFrom(const CModeData& settings)
{
    for (const setting::RowPtr& row : rows_)
        row->Read(settings);
}

void CSettingsPage::WriteTo(CModeData& settings)
{
    for (const setting::RowPtr& row : rows_)
        row->Write(settings);
}

void CSettingsPage::OnCommand(CommandId id)
{
    EnableRows();
    CModePropertyPage::OnCommand(id);
}

bool CSettingsPage::WindowProc(const Msg& msg)
{
    if (msg.Get(CBN_SELCHANGE)) {
        // Every row hears of the choice and must tell by the id whether it is its own.
        for (const setting::RowPtr& row : rows_)
            row->OnChosen(msg.control);
    }
    return CModePropertyPage::WindowProc(msg);
}

void CSettingsPage::EnableRows()
{
    // Rows before the first check box stay enabled. A row without a check keeps the state of the
    // one above, and a dependent row never changes it, even if it is a check box itself.
    bool isChecked = true;
    for (const setting::RowPtr& row : rows_) {
        if (!row->needsCheck) {
            isChecked = row->GetCheck().value_or(isChecked);
            continue;
        }
        for (int id = row->ids.first; id <= row->ids.last; ++id)
            CWnd::GetDlgItem(id)->EnableWindow(isChecked);
    }
}
