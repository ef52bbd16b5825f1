/*
 * Gathers the queues of buyers and sellers of a symbol into blocks of text lines and draws them in
 * two columns. ListOrderQueues picks the source by symbol type: price levels with their queued
 * brokers, or plain lists of brokers. Either way the result has the same shape, so CountLines and
 * DrawOrderQueues need not know where it came from. Both walk the blocks pairwise, giving each
 * pair the height of its longer side, and must keep doing so alike for scrolling by lines to fit.
 */
#include "tick/orders/OrderQueues.h"

#include "RvProxy/DataSets.h"
#include "draw/ColorSet.h"
#include "draw/Formats.h"
#include "kyGraphic/DrawFunc.h"
#include "kyStock/StockKey.h"
#include "resources/texts/Dayviews.h"
#include "tick/brokers/BidAskDepthData.h"
#include "tick/brokers/BrokerTradeEntry.h"
#include "tick/views/Cells.h"
#include "tick/views/TickChildWnd.h"
#include "ui/DC.h"

#include <algorithm>

namespace
{
std::vector<QueueBlock> ListBrokers(const CTickChildWnd& view, const CStockKey& key,
                                    const std::vector<CBrokerTradeEntry>& entries)
{
    const COLORREF ink = view.GetColor(color::Text);
    std::vector<QueueBlock> blocks;
    for (const CBrokerTradeEntry& entry : entries) {
        const COLORREF priceInk = GetTradeColor(view.GetColorSet(), key, entry.price);
        const QueueLine price{entry.GetPriceText(key), entry.GetVolumeText(key), priceInk};
        // A bond gives two lines, the name and then price with volume. Others give three: the id
        // with the volume, and the two extra texts.
        if (key.GetSymbolType() == kTypeBond) blocks.push_back({{entry.name, "", ink}, price});
        else
            blocks.push_back(
                {{entry.id, entry.GetVolumeText(key), ink}, {entry.extra1, "", ink}, {entry.extra2, "", ink}});
    }
    return blocks;
}

OrderQueues ListDepth(const CTickChildWnd& view, const CStockKey& key)
{
    using Side = CBidAskDepthData::Side;
    const COLORREF ink = view.GetColor(color::Text), titleInk = view.GetColor(color::QuoteLabel);
    const CStockKey::Table brokers = CStockKey::GetInfoData(infoset::HongKongBrokers);
    CBidAskDepthData depth;
    depth.Load(key, tick::Brokers);
    OrderQueues queues;
    for (const Side side : {Side::Bid, Side::Ask}) {
        for (const CBidAskDepthLevel& level : depth.GetLevels(side)) {
            // Two lines head each level, so five queued brokers make a block of seven lines. An
            // unknown number leaves its place blank instead of being formatted.
            QueueBlock block = {
                {key.GetPriceString(level.price),
                 level.number == kNoInt ? CString() : FormatFieldValue(key, field::FiveBidVolume, level.number),
                 GetTradeColor(view.GetColorSet(), key, level.price)},
                {text::BrokerNumberColumn, text::BrokerNameColumn, titleInk}};
            for (const int broker : level.queue) {
                const CString number = FormatBrokerNumber(broker);
                block.push_back({number, FindBrokerName(*brokers, number), ink});
            }
            queues.sides[side].push_back(std::move(block));
        }
    }
    return queues;
}

// A block past the end has length 0, which lets callers walk both sides up to the longer one.
int GetLength(const std::vector<QueueBlock>& blocks, std::size_t block)
{
    return block < blocks.size() ? static_cast<int>(blocks[block].size()) : 0;
}
} // namespace

// Each pair counts as much as its longer block: 3 lines beside 7 make 7, and a further block of 4
// with nothing beside it brings the total to 11.
int OrderQueues::CountLines() const
{
    int lines = 0;
    for (std::size_t block = 0; block < std::max(sides[0].size(), sides[1].size()); ++block)
        lines += std::max(GetLength(sides[0], block), GetLength(sides[1], block));
    return lines;
}

OrderQueues ListOrderQueues(const CTickChildWnd& view, const CStockKey& key)
{
    if (key.GetSymbolType() == kTypeOtherStock) return ListDepth(view, key);
    const BrokerLists lists = LoadBrokerLists(key);
    return {{ListBrokers(view, key, lists.buyers), ListBrokers(view, key, lists.sellers)}};
}

// Neighbours stand on different grounds.
void DrawOrderQueues(CDC& dc, const CTickChildWnd& view, const CRect& area, const OrderQueues& queues, int firstLine)
{
    constexpr int kMargin = 3;
    const int height = view.GetRowHeight(), middle = area.left + area.Width() / 2;
    const CFontRef& words = view.GetModeFont(FontKind::Text);
    // Scrolling moves the start above the area: with rows of 20 pixels and a first line of 5,
    // drawing begins 100 pixels higher.
    int top = area.top - firstLine * height;
    for (std::size_t block = 0; block < std::max(queues.sides[0].size(), queues.sides[1].size()); ++block) {
        const int lines = std::max(GetLength(queues.sides[0], block), GetLength(queues.sides[1], block));
        const int bottom = top + lines * height;
        // Blocks wholly outside the area are not painted, but their height still counts below.
        for (std::size_t side = 0; side < 2 && bottom > area.top && top < area.bottom; ++side) {
            if (GetLength(queues.sides[side], block) == 0) continue;
            // The ground is cut to the area, while the text lines start from the uncut top, so a
            // block scrolled halfway keeps its lines in place.
            const CRect box{side == 0 ? area.left : middle + 1,
                            std::max(top, area.top),
                            side == 0 ? middle : area.right,
                            std::min(bottom, area.bottom)};
            // Makes a chequered pattern: block 0 has look 0 on the left and 1 on the right, and
            // block 1 the reverse.
            const std::size_t look = (side + block) % 2;
            dc.FillSolidRect(box, view.GetColor(color::FirstBlockGround + look));
            CDrawFunc::DrawChartBorder(dc, box, view.GetColor(color::FirstBlockBorder + look));
            CRect line{box.left + kMargin, top, box.right - kMargin, top + height};
            for (const QueueLine& each : queues.sides[side][block]) {
                const int right = words.GetTextExtent(each.right).cx + kMargin;
                // If both texts do not fit, the right one is dropped and the left one gets the
                // full width. In a line of 100 pixels, 70 and 35 with the margin of 3 need 108, so
                // only the left is drawn.
                const bool hasBoth = words.GetTextExtent(each.left).cx + right <= line.Width();
                const CRect left{line.left, line.top, hasBoth ? line.right - right : line.right, line.bottom};
                // A line cut by the edge of the area is left out whole, so no text runs over the
                // border.
                if (line.top >= area.top && line.bottom <= area.bottom) {
                    DrawCellText(dc, words, each.left, left, each.ink);
                    if (hasBoth) DrawCellText(dc, words, each.right, line, view.GetColor(color::Text), DT_RIGHT);
                }
                line = line.Offset({0, height});
            }
        }
        // Both sides go on from the same height, even if one block was shorter, so that the pairs
        // stay level.
        top = bottom;
    }
}
