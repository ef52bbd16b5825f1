#include "GzipKit2/GzipKit2.h"

#include <zlib.h>

#include <algorithm>
#include <cstdint>
#include <cstring>
#include <stdexcept>
#include <utility>

namespace
{
constexpr int kGzip = 15 + 16; // largest window, gzip header
constexpr std::size_t kMaxSize = 64 << 20;

Bytef* Bytes(std::string_view text) { return reinterpret_cast<Bytef*>(const_cast<char*>(text.data())); }

// What the packed bytes say of it at their end.
std::size_t GetTextSize(std::string_view packed)
{
    std::uint32_t size = 0;
    if (packed.size() >= sizeof(size)) std::memcpy(&size, packed.data() + packed.size() - sizeof(size), sizeof(size));
    return size;
}
} // namespace

bool GzipKit2A(std::string_view packed, CString& text)
{
    z_stream stream{};
    if (inflateInit2(&stream, kGzip) != Z_OK) return false;
    stream.next_in = Bytes(packed);
    stream.avail_in = static_cast<uInt>(packed.size());

    CString result(std::clamp<std::size_t>(GetTextSize(packed), 4096, kMaxSize), '\0');
    int state = Z_OK;
    while (true) {
        stream.next_out = Bytes(result) + stream.total_out;
        stream.avail_out = static_cast<uInt>(result.size() - stream.total_out);
        state = inflate(&stream, Z_NO_FLUSH);
        if (state != Z_OK || stream.avail_out > 0 || result.size() == kMaxSize) break;
        result.resize(std::min(result.size() * 2, kMaxSize));
    }
    result.resize(stream.total_out);
    inflateEnd(&stream);
    if (state != Z_STREAM_END) return false;
    text = std::move(result);
    return true;
}

CString A2Gzip(std::string_view text, Packing packing)
{
    const int level = packing == Packing::Small ? Z_DEFAULT_COMPRESSION : Z_NO_COMPRESSION;
    z_stream stream{};
    if (deflateInit2(&stream, level, Z_DEFLATED, kGzip, 8, Z_DEFAULT_STRATEGY) != Z_OK)
        throw std::runtime_error("no memory to pack a text");
    CString packed(deflateBound(&stream, text.size()), '\0');
    stream.next_in = Bytes(text);
    stream.avail_in = static_cast<uInt>(text.size());
    stream.next_out = Bytes(packed);
    stream.avail_out = static_cast<uInt>(packed.size());
    deflate(&stream, Z_FINISH);
    packed.resize(stream.total_out);
    deflateEnd(&stream);
    return packed;
}
