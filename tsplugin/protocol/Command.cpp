/*
 * Holds the row that a reply's values pass through on their way into XML or a trade record, and
 * the lookups that a command makes in its call. A row is begun anew for each element, then filled
 * and changed, and at last written as attributes or copied member by member. At copies a text out
 * of the reply only when it is asked for, so Begin, Set and At have to agree on the flags of a
 * value.
 */
#include "protocol/Command.h"

#include "protocol/Converters.h"

#include <charconv>

const DUDParamRow* DUDCall::GetContextRow() const
{
    // A row number outside the context gives null, so callers have to test for it.
    const bool known = context && currentRow >= 0 && currentRow < static_cast<int>(context->size());
    return known ? &(*context)[static_cast<std::size_t>(currentRow)] : nullptr;
}

CString DUDCall::LotsToShares(const CString& stockId, const CString& lots) const
{
    constexpr int kUsualLot = 1000;
    // Without a table of lots a lot is 1000, so 2 lots become 2000 shares.
    return std::to_string(ToInt64(lots) * (lots_ ? lots_->GetLotSize(stockId) : kUsualLot));
}

TradeRecordList* DUDCall::GetRecords()
{
    DUDItemList* const items = result.GetItems();
    if (!items) return nullptr;
    if (items->blocks.empty()) return &items->records;
    // While the reply is read, its order blocks tell which one is meant; before it, the last.
    const auto last = items->blocks.size() - 1;
    const int block = result.GetBlockIndex();
    // An index beyond the blocks is cut to the last one.
    return &items->blocks[block < 0 ? last : std::min(static_cast<std::size_t>(block), last)].records;
}

const CString& DUDRow::At(const std::vector<Value>& values, int number)
{
    static const CString kEmpty;
    if (number < 0 || number >= static_cast<int>(values.size())) return kEmpty;
    const Value& value = values[static_cast<std::size_t>(number)];
    // The first reading copies the text, later ones return that copy or what Set put in its place.
    if (!value.isCopied) {
        value.text = value.inReply;
        value.isCopied = true;
    }
    return value.text;
}

void DUDRow::Set(int field, CString text)
{
    Value& value = Find(fields_, field);
    value.text = std::move(text);
    // Without this mark At would put the reply's text over the new one.
    value.isCopied = true;
    value.isSet = true;
}

void DUDRow::Begin(int newIndex)
{
    index = newIndex;
    record = nullptr;
    for (auto* values : {&fields_, &hidden_}) {
        for (Value& value : *values) {
            value.inReply = {};
            // The old text stays in memory, but with isCopied false At replaces it before
            // returning it.
            value.isCopied = value.isSet = false;
        }
    }
}

std::vector<CString> DUDRow::GetFields() const
{
    std::vector<CString> texts;
    for (std::size_t i = 0; i < fields_.size(); ++i) {
        if (!fields_[i].isSet) continue;
        // Unset fields before a set one become empty texts: with only 0 and 2 set there are three
        // texts.
        texts.resize(i + 1);
        texts[i] = fields_[i].Get();
    }
    return texts;
}

// Long replies have hundreds of thousands of values: room is made once for a row, and they are written into it.
void DUDRow::Write(CString& xml) const
{
    constexpr std::size_t kMostAround = 24; // F, a number and the quotes
    std::size_t most = 0;
    for (const Value& value : fields_)
        most += kMostAround + value.Get().size() * kLongestEntity;
    const std::size_t start = xml.size();
    // Room for the worst case, each character a longest entity; the last line cuts off what was
    // not used.
    xml.resize(start + most);

    char* end = xml.data() + start;
    for (std::size_t i = 0; i < fields_.size(); ++i) {
        if (!fields_[i].isSet) continue;
        *end++ = 'F';
        end = std::to_chars(end, end + kMostAround, i).ptr;
        *end++ = '=';
        *end++ = '\'';
        end = WriteEscaped(end, fields_[i].Get());
        *end++ = '\'';
        *end++ = ' ';
    }
    xml.resize(static_cast<std::size_t>(end - xml.data()));
}

void Fill(CTradeRecord& record, const MemberTable& members, const DUDRow& row)
{
    for (const auto& [member, place] : members)
        record.Set(member, row.Get(place));
}

void Fill(CTradeRecord& record, const MemberTable& members, const DUDParamRow& row)
{
    for (const auto& [member, place] : members)
        record.Set(member, At(row, place.number));
}

CString At(const DUDParamRow& row, int position)
{
    return position < static_cast<int>(row.size()) ? row[static_cast<std::size_t>(position)] : CString();
}

void Change(DUDParamRow& row, int position, CString (*convert)(const CString&))
{
    // A row too short for the position stays as it is and does not grow.
    if (position >= static_cast<int>(row.size())) return;
    CString& value = row[static_cast<std::size_t>(position)];
    value = convert(value);
}
