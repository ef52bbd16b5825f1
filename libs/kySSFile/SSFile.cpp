/*
 * Keeps a package of keyed values in memory and turns it into one file and back. Opening to create
 * starts empty, without looking at a file that is already there; any other mode loads the whole
 * file first and refuses to write afterwards. Write and CreateKey change only the map, and Close
 * lays it out and replaces the file. A package that is dropped without Close leaves the file as it
 * was.
 */
#include "kySSFile/SSFile.h"

#include "core/File.h"

#include <map>

// The file: a mark, then for each value the sizes of key and value and their bytes. Sizes are 4 bytes, lowest first.
namespace
{
constexpr std::string_view kMark = "KYSSFILE1\n";

// Keeps the low 32 bits: 300 becomes the bytes 2C 01 00 00.
void AppendSize(CString& bytes, std::size_t size)
{
    for (int shift = 0; shift < 32; shift += 8)
        bytes += static_cast<char>(size >> shift);
}

// Takes bytes from the front; false when there are fewer.
bool Take(std::string_view& bytes, std::size_t size, std::string_view& taken)
{
    if (bytes.size() < size) return false;
    taken = bytes.substr(0, size);
    bytes.remove_prefix(size);
    return true;
}

bool TakeSize(std::string_view& bytes, std::size_t& size)
{
    std::string_view taken;
    if (!Take(bytes, 4, taken)) return false;
    size = 0;
    // From the highest byte down, so that 2C 01 00 00 gives 300 again. Without the cast a byte
    // above 7F could count as negative and spoil the bits above it.
    for (int place = 3; place >= 0; --place)
        size = size << 8 | static_cast<unsigned char>(taken[static_cast<std::size_t>(place)]);
    return true;
}

class CStore : public ISSFile
{
public:
    CStore(CString path, bool writing) : path_(std::move(path)), writing_(writing) {}

    bool Load()
    {
        CString contents;
        if (!ReadFile(path_, contents) || !contents.starts_with(kMark)) return false;
        std::string_view rest = contents;
        rest.remove_prefix(kMark.size());
        while (!rest.empty()) {
            std::size_t keySize = 0, valueSize = 0;
            std::string_view key, value;
            // The file may end only between two values. A rest that is too short for its sizes or
            // its bytes makes the whole package a damaged one.
            if (!TakeSize(rest, keySize) || !TakeSize(rest, valueSize)) return false;
            if (!Take(rest, keySize, key) || !Take(rest, valueSize, value)) return false;
            // Of two equal keys the first one stays.
            values_.emplace(key, value);
        }
        return true;
    }

    bool HasKey(const CString& key) const override { return values_.contains(key); }
    void CreateKey(const CString& key) override { Write(key, {}); }

    bool Write(const CString& key, std::string_view bytes) override
    {
        if (writing_) values_.insert_or_assign(key, bytes);
        return writing_;
    }

    int GetSize(const CString& key) const override
    {
        const auto value = values_.find(key);
        return value == values_.end() ? -1 : static_cast<int>(value->second.size());
    }

    bool Read(const CString& key, CString& bytes) const override
    {
        const auto value = values_.find(key);
        if (value == values_.end()) return false;
        bytes = value->second;
        return true;
    }

    bool Close() override
    {
        // Writing ends with the first call, whatever comes of it: later calls, and those on a
        // package that was read, write nothing and return true.
        if (!std::exchange(writing_, false)) return true;
        CString contents(kMark);
        for (const auto& [key, value] : values_) {
            AppendSize(contents, key.size());
            AppendSize(contents, value.size());
            contents += key;
            contents += value;
        }
        return ReplaceFile(path_, contents);
    }

private:
    CString path_;
    bool writing_;
    std::map<CString, CString> values_;
};
} // namespace

bool ssFileOpen(const CString& path, const CString&, int, int mode, std::shared_ptr<ISSFile>& store)
{
    const auto opened = std::make_shared<CStore>(path, mode == kSSFileCreate);
    if (mode != kSSFileCreate && !opened->Load()) return false;
    store = opened;
    return true;
}
