/*
 * Paints text boxes and has their text edited in a modal dialog. EditComment keeps a draft in
 * draft_ while the dialog runs, and each change replaces it and invalidates the chart. DrawItem
 * then leaves out the stored comment under edit and paints the typed one in the call that carries
 * no item. Painting goes through DrawFigure, which breaks the text into rows with LayOutComment.
 * Complete stores a new comment only if EditComment returns one.
 */
#include "chart/tools/CommentTool.h"

#include "chart/tools/CommentEditDlg.h"
#include "chart/tools/Figures.h"
#include "kyUtil/DialogGuard.h"
#include "resources/colors/Schemes.h"
#include "ui/DC.h"
#include "ui/Screen.h"

namespace
{
// In bytes, of the whole characters that fit.
std::size_t CountFitting(std::string_view line, const CFont& font, int width)
{
    // In UTF-8 the later bytes of a character have the form 10xxxxxx. They are taken together with
    // the first byte, so a break cannot split a character.
    const auto isContinuation = [](char byte) { return (byte & 0xC0) == 0x80; };
    std::size_t fitting = 0;
    while (fitting < line.size()) {
        std::size_t next = fitting + 1;
        while (next < line.size() && isContinuation(line[next]))
            ++next;
        width -= GetTextExtent(font, line.substr(fitting, next - fitting)).cx;
        // A character that uses up the width exactly still fits; the first that exceeds it is not
        // counted.
        if (width < 0) break;
        fitting = next;
    }
    return fitting;
}
} // namespace

CFont GetCommentFont(const ToolDataItem& comment)
{
    constexpr int kPointsPerInch = 72;
    // A negative style would have its upper bits set, and -1 would switch on all three looks. It
    // is taken as plain.
    const int style = std::max(comment.textStyle, 0);
    // A negative height asks Windows for the height of the characters without the leading. At 96
    // dots per inch, size 12 gives -12 * 96 / 72 = -16.
    return CFont({.height = -std::clamp(comment.textSize, 1, 200) * kDotsPerInch / kPointsPerInch,
                  .weight = style & kBoldComment ? FW_BOLD : FW_NORMAL,
                  .italic = (style & kItalicComment) != 0,
                  .underline = (style & kUnderlinedComment) != 0});
}

std::vector<CString> LayOutComment(const CString& text, const CFont& font, CSize box)
{
    // Whole rows only: a box 50 high with rows of 16 has room for 3. The lower bound of 1 prevents
    // a division by zero.
    const int room = box.cy / std::max(GetTextMetrics(font).height, 1);
    std::vector<CString> lines;
    for (const CString& paragraph : Split(text, "\n")) {
        std::string_view rest = paragraph;
        if (rest.ends_with('\r')) rest.remove_suffix(1);
        // The body runs once even for an empty paragraph, so that a blank line takes up a row.
        do {
            const std::size_t fitting = CountFitting(rest, font, box.cx);
            // Ends the whole layout, not just this paragraph. Without the test for zero fitting
            // bytes, a box narrower than one character would never shorten the rest.
            if (std::ssize(lines) >= room || (fitting == 0 && !rest.empty())) return lines;
            lines.emplace_back(rest.substr(0, fitting));
            rest.remove_prefix(fitting);
        } while (!rest.empty());
    }
    return lines;
}

Figure CCommentTool::MakeFigure(const Placement& placed) const
{
    return MakeRectangle(placed.at[0], placed.at[1], placed.room);
}

void CCommentTool::DrawFigure(CDC& dc, const Placement& placed) const
{
    const ToolDataItem& comment = placed.item;
    const CRect box = Span(placed.at[0], placed.at[1]);
    // Rows are laid out in the visible part of the box, so a box cut by the edge of its room
    // breaks its lines earlier.
    CRect row = Intersect(box, placed.room);
    const CFont font = GetCommentFont(comment);
    const unsigned align = comment.alignment == 1 ? DT_CENTER : comment.alignment == 2 ? DT_RIGHT : DT_LEFT;
    const CDCFontSelector selected(dc, font);
    const CColorText ink(dc, COLORREF{std::uint32_t(comment.textColor)});
    const CBkMode transparent(dc, TRANSPARENT);
    for (const CString& line : LayOutComment(comment.text, font, row.Size())) {
        dc.DrawText(line, row, align | DT_SINGLELINE | DT_NOPREFIX);
        row.top += GetTextMetrics(font).height;
    }
}

void CCommentTool::DrawItem(CWnd& window, CDC& dc, const ToolDataItem* item, int subChart)
{
    const CToolPaneBase& chart = AsChart(window);
    const bool isEdited = draft_ && draft_->chart == chart.GetSafeHwnd() && draft_->symbol == GetDrawingsSymbol(chart);
    // The stored version under edit falls through and is not painted, or it would lie beneath the
    // typed one.
    if (item && !(isEdited && *item == draft_->stored)) return CDrawingTool::DrawItem(window, dc, item, subChart);
    if (item || !isEdited || !chart.ShowsDrawing(subChart, draft_->typed)) return;
    const auto placed = Place(chart, draft_->typed, subChart);
    if (!placed) return;
    DrawFigure(dc, *placed);
    const Figure frame{placed->room, {MakeBox(placed->at[0], placed->at[1])}};
    frame.Draw(dc, {PS_SOLID, 1, GetColor(chart, color::CommentFrame)}, {}, dc.GetCurrentFont());
}

std::optional<ToolDataItem> CCommentTool::EditComment(CToolPaneBase& chart, const ToolDataItem& comment)
{
    CSingleDBChecker guard;
    if (!guard.Check(&chart)) return {};
    const HWND window = chart.GetSafeHwnd();
    // Keeps the window handle, not the chart, because the chart may be destroyed while the dialog
    // is open. It is looked up again before each use.
    const auto show = [this, window](std::optional<Draft> draft) {
        draft_ = std::move(draft);
        if (CWnd* const living = FromHandle(window)) living->Invalidate();
    };
    const Draft first{window, GetDrawingsSymbol(chart), comment, comment};
    show(first);
    CCommentEditDlg dialog(chart, comment, [&](const ToolDataItem& typed) {
        show(Draft{window, first.symbol, first.stored, typed});
    });
    const bool isConfirmed = dialog.DoModal() == DialogResult::Ok;
    // Cleared on either answer, so that the chart paints its stored drawings again.
    show({});
    return isConfirmed && FromHandle(window) ? std::optional(dialog.GetComment()) : std::nullopt;
}

void CCommentTool::Complete(CToolPaneBase& chart, ToolDataItem item)
{
    // Read before the dialog opens, for the chart may show another symbol when it closes. Without
    // a result the chart is not touched again, as it may be gone.
    const CString symbol = GetDrawingsSymbol(chart);
    item.textStyle = 0;
    item.alignment = 0;
    if (auto written = EditComment(chart, item)) StoreDrawing(chart, {.symbol = symbol, .to = std::move(written)});
}
