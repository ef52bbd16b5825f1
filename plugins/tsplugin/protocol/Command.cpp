#include "protocol/Command.h"

#include "protocol/Converters.h"

const DUDParamRow* DUDCall::GetAuxRow() const
{
    const bool known = context && currentRow >= 0 && currentRow < static_cast<int>(context->size());
    return known ? &(*context)[static_cast<std::size_t>(currentRow)] : nullptr;
}

CString DUDCall::LotsToShares(const CString& stockId, const CString& lots) const
{
    constexpr int kUsualLot = 1000;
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
    return &items->blocks[block < 0 ? last : std::min(static_cast<std::size_t>(block), last)].records;
}

void DUDRow::Set(int field, std::string_view value)
{
    char* const copy = static_cast<char*>(setTexts_.allocate(value.size() + 1, 1));
    values_.at(Place('F', field).slot) = {copy, CopyText(copy, value)};
    fieldCount_ = std::max(fieldCount_, field + 1);
}

void DUDRow::Begin(int newIndex, const FieldTable& table, std::span<const char* const> values)
{
    index = newIndex;
    record = nullptr;
    setTexts_.release();
    std::fill_n(values_.begin(), fieldCount_, std::string_view());
    fieldCount_ = table.GetFieldCount();
    auto value = values.begin();
    for (const auto& [name, place] : table)
        values_[place.slot] = *value++;
}

std::vector<CString> DUDRow::GetFields() const { return {values_.begin(), values_.begin() + fieldCount_}; }

void DUDRow::Write(CString& xml) const { AppendFields(xml, std::span(values_.data(), fieldCount_)); }

void Fill(CTradeRecord& record, const MemberTable& members, const DUDRow& row)
{
    for (const auto& [member, place] : members)
        record.Set(member, row.values_[place.slot]);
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

void Change(DUDParamRow& row, int position, CString (*convert)(std::string_view))
{
    if (position >= static_cast<int>(row.size())) return;
    CString& value = row[static_cast<std::size_t>(position)];
    value = convert(value);
}
