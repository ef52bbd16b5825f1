#include "pages/PaneClipboard.h"

#include "kyCommon/ErrorState.h"
#include "model/Page.h"
#include "resources/texts/Pages.h"
#include "ui/Clipboard.h"

namespace
{
// The text follows its length, which has one byte, two or four, the lowest first. A form that is too short for it has
// all bits set.
constexpr std::array kLengthSizes = {1, 2, 4};

std::uint64_t GetAllBits(int bytes) { return (std::uint64_t{1} << 8 * bytes) - 1; }

CString Pack(const CString& text)
{
    CString packed;
    for (const int size : kLengthSizes) {
        const std::uint64_t length = std::min<std::uint64_t>(text.size(), GetAllBits(size));
        for (int byte = 0; byte < size; ++byte)
            packed += static_cast<char>(length >> 8 * byte);
        if (length < GetAllBits(size)) break;
    }
    return packed + text;
}

// Empty when it is cut short.
std::string_view Unpack(std::string_view packed)
{
    for (const int size : kLengthSizes) {
        if (std::ssize(packed) < size) break;
        std::uint64_t length = 0;
        for (int byte = 0; byte < size; ++byte)
            length |= std::uint64_t{static_cast<unsigned char>(packed[byte])} << 8 * byte;
        packed.remove_prefix(size);
        if (length < GetAllBits(size)) return length <= packed.size() ? packed.substr(0, length) : "";
    }
    return {};
}
} // namespace

bool IsPaneOnClipboard() { return !GetClipboardData(kPaneClipboardFormat).empty(); }

bool CopyPaneToClipboard(const PagePane& place)
{
    CAttrSet root(MakeXml("Page"), CAttrSet::Use::Write);
    if (!place.Save(root)) {
        kySetErrCode(text::CopyPlaceFailed);
        return false;
    }
    SetClipboard({.own = {{kPaneClipboardFormat, Pack(WriteXml(root.GetNode()))}}});
    return true;
}

std::unique_ptr<PagePane> PastePaneFromClipboard()
{
    const CString data = GetClipboardData(kPaneClipboardFormat);
    const CXmlNode root = ReadXml(Unpack(data));
    auto place = std::make_unique<PagePane>();
    if (root && place->Load({root, CAttrSet::Use::Read}, kPageVersion)) {
        place->RenumberTabs();
        return place;
    }
    if (!data.empty()) SetClipboard({});
    kySetErrCode(text::PasteFailed);
    return nullptr;
}
