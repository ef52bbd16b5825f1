/*
 * Stores entries as rows of 32-bit cells, with a column for each field that has turned up.
 * AddEntry grows newest_ by a row; once that holds 128 entries, the next one moves them to a block
 * that copies of the series can share. Add and Append make the columns first, then the row,
 * because a new column rebuilds the whole series. The getters look up column and row, and answer
 * with a missing value where there is none.
 */
#include "RvProxy/Ticks.h"

#include <cstring>

namespace
{
void SetMissing(std::int32_t* cell, FieldType type)
{
    if (type == FieldType::Real) std::memcpy(cell, &kNoReal, sizeof kNoReal);
    else *cell = kNoInt;
}
} // namespace

const Ticks::Column* Ticks::FindColumn(int field) const
{
    for (const Column& column : columns_) {
        if (column.field == field) return &column;
    }
    return nullptr;
}

// A field that the series did not have yet: the entries before it miss it.
const Ticks::Column& Ticks::TakeColumn(int field, FieldType type)
{
    // A field keeps the type it came with first, so Add and Append compare types before they
    // write.
    if (const Column* column = FindColumn(field)) return *column;

    // Rows have one fixed width, so a new column means writing all entries anew. It goes last,
    // which leaves the old places valid, and texts_ is taken over unchanged, so text cells still
    // point right. Pointers to columns or entries from before are void afterwards.
    const Ticks old = std::move(*this);
    *this = {};
    columns_ = old.columns_;
    texts_ = old.texts_;
    columns_.push_back({static_cast<std::uint16_t>(field), type, static_cast<std::uint8_t>(old.width_)});
    width_ = old.width_ + (type == FieldType::Real ? 2 : 1);
    for (int i = 0; i < old.count_; ++i)
        std::copy_n(old.GetEntry(i), old.width_, AddEntry());
    return columns_.back();
}

const std::int32_t* Ticks::GetEntry(int entry) const
{
    // With 300 entries two blocks are full: entry 130 is row 2 of block 1, and entry 260 is row 4
    // of newest_.
    const int block = entry / kBlock;
    const std::int32_t* start = block < std::ssize(full_) ? full_[block].get() : newest_.data();
    return start + entry % kBlock * width_;
}

// A new entry that misses everything.
std::int32_t* Ticks::AddEntry()
{
    // Closing waits for the entry after the 128th, so newest_ holds the last entry whenever there
    // is one; AppendAt relies on that.
    if (count_ > 0 && count_ % kBlock == 0) CloseBlock();
    ++count_;
    newest_.resize(newest_.size() + width_);
    std::int32_t* entry = newest_.data() + newest_.size() - width_;
    for (const Column& column : columns_)
        SetMissing(entry + column.place, column.type);
    return entry;
}

void Ticks::CloseBlock()
{
    const auto block = std::make_shared<std::int32_t[]>(newest_.size());
    std::ranges::copy(newest_, block.get());
    full_.push_back(block);
    newest_.clear();
}

int Ticks::KeepText(std::string_view text)
{
    const auto known = std::ranges::find(texts_, text);
    if (known != texts_.end()) return static_cast<int>(known - texts_.begin());
    texts_.emplace_back(text);
    return static_cast<int>(std::ssize(texts_)) - 1;
}

void Ticks::Add(std::initializer_list<FieldValue> entry)
{
    for (const FieldValue& value : entry)
        TakeColumn(value.field, value.type);
    std::int32_t* cells = AddEntry();
    for (const FieldValue& value : entry) {
        const Column& column = *FindColumn(value.field);
        if (column.type != value.type) continue;
        std::int32_t* cell = cells + column.place;
        switch (value.type) {
        case FieldType::Int: *cell = value.integer; break;
        case FieldType::Real: std::memcpy(cell, &value.real, sizeof value.real); break;
        case FieldType::Text: *cell = KeepText(value.text); break;
        }
    }
}

void Ticks::Append(const Ticks& more, int from)
{
    // An empty series becomes a copy, which shares the full blocks instead of writing them again.
    if (count_ == 0 && from == 0) *this = more;
    else Append(more, from, more.count_);
}

void Ticks::Append(const Ticks& more, int from, int to)
{
    for (const Column& column : more.columns_)
        TakeColumn(column.field, column.type);
    for (int i = from; i < to; ++i) {
        const std::int32_t* source = more.GetEntry(i);
        std::int32_t* target = AddEntry();
        for (const Column& column : more.columns_) {
            const Column& own = *FindColumn(column.field);
            if (own.type != column.type) continue;
            // A text's place counts in its own series alone, so the text is looked up there and
            // kept anew here.
            if (column.type == FieldType::Text && source[column.place] != kNoInt)
                target[own.place] = KeepText(more.texts_[source[column.place]]);
            else std::copy_n(source + column.place, column.type == FieldType::Real ? 2 : 1, target + own.place);
        }
    }
}

void Ticks::AppendAt(int time, const Ticks& more, int entry)
{
    Append(more, entry, entry + 1);
    const int place = TakeColumn(field::Time, FieldType::Int).place;
    // Size and width are read after TakeColumn, which may have rebuilt both.
    newest_[newest_.size() - width_ + place] = time;
}

void Ticks::Clear()
{
    // columns_ and width_ stay, so the next entries need no rebuild for fields already known.
    full_.clear();
    newest_.clear();
    texts_.clear();
    count_ = 0;
}

int Ticks::GetInt(int entry, int field) const
{
    const Column* column = FindColumn(field);
    if (!column || column->type != FieldType::Int || entry < 0 || entry >= count_) return kNoInt;
    return GetEntry(entry)[column->place];
}

double Ticks::GetReal(int entry, int field) const
{
    double value = kNoReal;
    const Column* column = FindColumn(field);
    if (column && column->type == FieldType::Real && entry >= 0 && entry < count_)
        std::memcpy(&value, GetEntry(entry) + column->place, sizeof value);
    return value;
}

const CString& Ticks::GetText(int entry, int field) const
{
    static const CString none;
    const Column* column = FindColumn(field);
    if (!column || column->type != FieldType::Text || entry < 0 || entry >= count_) return none;
    const int place = GetEntry(entry)[column->place];
    return place == kNoInt ? none : texts_[place];
}
