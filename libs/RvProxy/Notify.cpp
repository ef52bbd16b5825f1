#include "RvProxy/Notify.h"

#include <cstring>

namespace
{
template <class Value>
Value Read(const std::byte* bytes, int place)
{
    Value value = 0;
    if (place >= 0 && place + int{sizeof value} <= RvNotify::kSize) std::memcpy(&value, bytes + place, sizeof value);
    return value;
}

template <class Value>
void Write(std::byte* bytes, int place, Value value)
{
    if (place >= 0 && place + int{sizeof value} <= RvNotify::kSize) std::memcpy(bytes + place, &value, sizeof value);
}
} // namespace

int RvNotify::GetShort(int place) const { return Read<std::int16_t>(bytes_.data(), place); }
int RvNotify::GetInt(int place) const { return Read<std::int32_t>(bytes_.data(), place); }

std::string_view RvNotify::GetText(int place) const
{
    if (place < 0 || place >= kSize) return {};
    const char* text = reinterpret_cast<const char*>(bytes_.data()) + place;
    return {text, strnlen(text, kSize - place)};
}

RvNotify& RvNotify::SetShort(int place, int value)
{
    Write(bytes_.data(), place, static_cast<std::int16_t>(value));
    return *this;
}

RvNotify& RvNotify::SetInt(int place, int value)
{
    Write(bytes_.data(), place, static_cast<std::int32_t>(value));
    return *this;
}

RvNotify& RvNotify::SetText(int place, int size, std::string_view text)
{
    if (place < 0 || size <= 0 || place + size > kSize) return *this;
    const auto length = std::min<std::size_t>(text.size(), size - 1);
    std::memcpy(bytes_.data() + place, text.data(), length);
    bytes_[place + length] = {};
    return *this;
}

std::vector<int> RvNotify::GetKinds() const
{
    if (code == RvCode::SymbolTickListChange) return {GetShort(20)};
    std::vector<int> kinds;
    for (int i = 0; i < std::min(GetInt(20), kMostKinds); ++i)
        kinds.push_back(GetShort(24 + 2 * i));
    return kinds;
}

bool RvNotify::ConcernsKind(int kind) const
{
    if (code == RvCode::SymbolTickListChange) return GetShort(20) == kind;
    const int count = std::min(GetInt(20), kMostKinds);
    for (int i = 0; i < count; ++i) {
        if (GetShort(24 + 2 * i) == kind) return true;
    }
    return count <= 0;
}

int RvNotify::GetNewsDate() const { return ToInt(GetText(5)); }
