/*
 * Keeps a symbol's values sparsely, so that missing ones cost almost nothing. Integers lie packed
 * in field order and are found by counting presence bits, while reals and texts are sorted pairs
 * found by binary search. Setters keep these orders, on which each lookup and the default equality
 * rely.
 */
#include "RvProxy/Fields.h"

#include <bit>

namespace
{
constexpr auto kByField = [](const auto& value, int field) { return value.first < field; };

template <class Value>
const Value* Find(const std::vector<std::pair<int, Value>>& values, int field)
{
    const auto at = std::lower_bound(values.begin(), values.end(), field, kByField);
    return at != values.end() && at->first == field ? &at->second : nullptr;
}

template <class Value, class New>
void Put(std::vector<std::pair<int, Value>>& values, int field, const New& value)
{
    // The lower bound is also the place for a missing field, so inserting there keeps the order.
    const auto at = std::lower_bound(values.begin(), values.end(), field, kByField);
    if (at != values.end() && at->first == field) at->second = value;
    else values.emplace(at, field, Value(value));
}
} // namespace

Fields::Fields(std::initializer_list<FieldValue> values)
{
    for (const FieldValue& value : values)
        Set(value);
}

int Fields::PlaceOf(int field) const
{
    // Counts the integers before this field, which must lie within the bitmap. With 3, 66 and 78
    // present, 78 is bit 14 of word 1: one integer in word 0 plus bit 2 gives place 2.
    const std::uint64_t lower = present_[field / 64] & ((std::uint64_t{1} << field % 64) - 1);
    return before_[field / 64] + std::popcount(lower);
}

void Fields::SetInt(int field, int value)
{
    if (field < 0 || field >= kEnd) return;
    const int place = PlaceOf(field);
    if (HasInt(field)) {
        integers_[place] = value;
        return;
    }
    integers_.insert(integers_.begin() + place, value);
    // Bit, integer and the counts of later words must change together, or other fields would read
    // their neighbours' values.
    present_[field / 64] |= std::uint64_t{1} << field % 64;
    for (int word = field / 64 + 1; word < kWords; ++word)
        ++before_[word];
}

void Fields::Set(const FieldValue& value)
{
    switch (value.type) {
    case FieldType::Int: return SetInt(value.field, value.integer);
    case FieldType::Real: return Put(reals_, value.field, value.real);
    case FieldType::Text: return Put(texts_, value.field, value.text);
    }
}

template <class Take>
void Fields::ForEachInt(Take take) const
{
    auto value = integers_.begin();
    for (int word = 0; word < kWords; ++word) {
        // Each round drops the lowest set bit, in step with the packed integers; the callback must
        // not insert into the object being walked.
        for (std::uint64_t left = present_[word]; left; left &= left - 1)
            take(word * 64 + std::countr_zero(left), *value++);
    }
}

void Fields::Set(const Fields& newer)
{
    newer.ForEachInt([this](int field, int value) { SetInt(field, value); });
    for (const auto& [field, real] : newer.reals_)
        Put(reals_, field, real);
    for (const auto& [field, text] : newer.texts_)
        Put(texts_, field, text);
}

bool Fields::SetNews(const Fields& newer, const Fields& known)
{
    bool isNews = false;
    newer.ForEachInt([&](int field, int value) {
        // The known value counts only where there is none here: with 58100 here and 58000 known,
        // an incoming 58000 is news.
        if (HasInt(field) ? GetInt(field) == value : known.HasInt(field) && known.GetInt(field) == value) return;
        SetInt(field, value);
        isNews = true;
    });
    const auto take = [&](auto& own, const auto& others, const auto& old) {
        for (const auto& [field, value] : others) {
            const auto* current = Find(own, field);
            if (!current) current = Find(old, field);
            if (current && *current == value) continue;
            Put(own, field, value);
            isNews = true;
        }
    };
    take(reals_, newer.reals_, known.reals_);
    take(texts_, newer.texts_, known.texts_);
    return isNews;
}

void Fields::Clear()
{
    present_ = {};
    before_ = {};
    integers_.clear();
    reals_.clear();
    texts_.clear();
}

int Fields::GetInt(int field) const { return HasInt(field) ? integers_[PlaceOf(field)] : kNoInt; }

double Fields::GetReal(int field) const
{
    const double* value = Find(reals_, field);
    return value ? *value : kNoReal;
}

const CString& Fields::GetText(int field) const
{
    // Gives the returned reference something lasting to refer to when the text is missing.
    static const CString none;
    const CString* value = Find(texts_, field);
    return value ? *value : none;
}

bool Fields::Has(int field) const { return HasInt(field) || Find(reals_, field) || Find(texts_, field); }
