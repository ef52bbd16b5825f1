/*
 * Keeps the drawings of all symbols in one text and has those of one symbol decoded at a time.
 * SetSymbol cuts out the symbol's section and decodes it; SetItems encodes the new items and puts
 * them back in the same place, leaving the other sections alone. The separators nest: "[" begins a
 * section, "|" parts drawings, ":" fields, ";" anchors, and "#" or "?" the values within. A field
 * that is missing or has the wrong number of values keeps its defaults.
 */
#include "model/ToolData.h"

#include "core/Cipher.h"

namespace
{
struct Section {
    std::size_t start;
    std::size_t body;
    std::size_t end;
};

// In "[A]1|2[B]3" the section of B has start 6, body 9 and end 10.
std::optional<Section> FindSection(const CString& text, const CString& symbol)
{
    const CString head = "[" + symbol + "]";
    const std::size_t start = text.find(head);
    if (start == CString::npos) return {};
    const std::size_t body = start + head.size();
    // Without a further section find gives npos, the greatest size_t, and min turns it into the
    // length of the text.
    return Section{start, body, std::min(text.find('[', body), text.size())};
}

// An opening price takes the place of the bar's index, with a minus.
CString EncodePoint(const ChartToolRef& point)
{
    return Format("%d#%d#%f#%d", point.date, point.time, point.price, point.opening > 0 ? -point.opening : point.bar);
}

void DecodePoint(const CString& text, ChartToolRef& point)
{
    const std::vector<CString> values = Split(text, "#");
    // Three values come without the bar's index. Any other count leaves the anchor as it was.
    if (values.size() != 3 && values.size() != 4) return;
    point = {.date = ToInt(values[0]), .time = ToInt(values[1]), .price = ToDouble(values[2])};
    if (values.size() == 4) {
        const int bar = ToInt(values[3]);
        // A stored -250 gives bar -1 and opening 250; a stored 37 gives bar 37 and leaves opening
        // at 0.
        point.bar = std::max(bar, -1);
        if (bar < -1) point.opening = -bar;
    } else if (point.price != 0 && point.date != 0) point.bar = -1; // not reckoned yet
}

void DecodeComment(const CString& text, ToolDataItem& item)
{
    const std::vector<CString> values = Split(text, "?");
    if (values.size() != 5 || !FromBase64(values[3], item.text)) return;
    item.textStyle = ToInt(values[0]);
    item.alignment = ToInt(values[1]);
    item.textColor = ToInt(values[2]);
    item.textSize = ToInt(values[4]);
}

void DecodePen(const CString& text, ToolDataItem& item)
{
    const std::vector<CString> values = Split(text, "#");
    if (values.size() != 4) return;
    item.penStyle = ToInt(values[0]);
    item.penWidth = ToInt(values[1]);
    item.fillColor = ToInt(values[2]);
    item.lineColor = ToInt(values[3]);
}
} // namespace

CString EncodeToolDataItem(const ToolDataItem& item)
{
    std::vector<CString> points;
    // All three anchors are written, used or not, so that each is read back at its own index.
    for (const ChartToolRef& anchor : item.anchors)
        points.push_back(EncodePoint(anchor));
    // The comment's words are stored as Base64, whose characters include none of the separators,
    // so he may type "|" or "[" in them.
    const CString look =
        item.kind == kCommentTool
            ? Format(
                  "%d?%d?%d?%s?%d", item.textStyle, item.alignment, item.textColor, ToBase64(item.text), item.textSize)
            : Format("%d#%d#%d#%d", item.penStyle, item.penWidth, item.fillColor, item.lineColor);
    return Format("%d:%s:%d:%d:%s:%d:%s",
                  item.kind,
                  item.subChart,
                  item.frequency,
                  item.allSubCharts,
                  Join(points, ";"),
                  item.reserved,
                  look);
}

ToolDataItem DecodeToolDataItem(const CString& text)
{
    ToolDataItem item;
    const std::vector<CString> fields = Split(text, ":");
    if (fields.size() > 0) item.kind = ToInt(fields[0]);
    if (fields.size() > 1) item.subChart = fields[1];
    if (fields.size() > 2) item.frequency = ToInt(fields[2]);
    if (fields.size() > 3) item.allSubCharts = ToInt(fields[3]) != 0;
    if (fields.size() > 4) {
        const std::vector<CString> points = Split(fields[4], ";");
        for (std::size_t index = 0; index < std::min(points.size(), item.anchors.size()); ++index)
            DecodePoint(points[index], item.anchors[index]);
    }
    if (fields.size() > 5) item.reserved = ToInt(fields[5]);
    if (fields.size() > 6) {
        // The kind, decoded first, tells which of the two forms the last field has.
        if (item.kind == kCommentTool) DecodeComment(fields[6], item);
        else DecodePen(fields[6], item);
    }
    return item;
}

// "[A]1|2[B]3" gives "[A]1", "[A]2" and "[B]3".
std::vector<CString> SplitDrawings(const CString& text)
{
    std::vector<CString> drawings;
    for (const CString& section : Split(text, "[")) {
        const std::size_t body = section.find(']') + 1;
        // A piece without "]" has npos, and npos + 1 wraps to 0.
        if (body == 0) continue;
        for (const CString& drawing : Split(section.substr(body), "|"))
            drawings.push_back("[" + section.substr(0, body) + drawing);
    }
    return drawings;
}

CString JoinDrawings(const std::vector<CString>& drawings)
{
    CString text;
    for (const CString& drawing : drawings) {
        // Each drawing must begin with its symbol in brackets: for "[A]1" body is 3, and the
        // symbol is the one character from 1.
        const std::size_t body = drawing.find(']') + 1;
        const auto section = FindSection(text, drawing.substr(1, body - 2));
        // Goes to the end of its symbol's section, so "[A]1", "[B]3", "[A]2" become "[A]1|2[B]3".
        if (section) text.insert(section->end, "|" + drawing.substr(body));
        else text += drawing;
    }
    return text;
}

void CToolData::SetSymbol(const CString& symbol)
{
    symbol_ = symbol;
    items_.clear();
    const auto section = FindSection(text_, symbol);
    if (symbol.empty() || !section) return;
    for (const CString& item : Split(text_.substr(section->body, section->end - section->body), "|"))
        items_.push_back(DecodeToolDataItem(item));
}

void CToolData::SetItems(std::vector<ToolDataItem> items)
{
    if (symbol_.empty()) return;
    items_ = std::move(items);
    std::vector<CString> encoded;
    for (const ToolDataItem& item : items_)
        encoded.push_back(EncodeToolDataItem(item));
    // With no drawings left the section goes together with its symbol.
    const CString changed = encoded.empty() ? "" : "[" + symbol_ + "]" + Join(encoded, "|");
    const auto section = FindSection(text_, symbol_);
    if (section) text_.replace(section->start, section->end - section->start, changed);
    else text_ += changed;
}

void CToolData::ChangeAll(const std::function<void(ToolDataItem&)>& change)
{
    const CString shown = symbol_;
    // The sections are those at the start, since SetItems rewrites text_ within the loop.
    for (const CString& section : Split(CString(text_), "[")) {
        SetSymbol(Left(section, Find(section, "]")));
        std::vector<ToolDataItem> items = items_;
        std::ranges::for_each(items, change);
        // A section that the change left alone is not encoded again and keeps its text to the
        // letter.
        if (items != items_) SetItems(std::move(items));
    }
    SetSymbol(shown);
}
