/*
 * Reads, checks, draws and writes the division of a page into panes. File and package both lead
 * through LoadLayout to CPageArea::Load, which expects a version, a size, a count and one
 * rectangle for each index; Save writes the same structure. The functions for files and packages
 * return false on failure and leave the reason with kySetErrCode or kySetFileError.
 */
#include "model/Layout.h"

#include "core/File.h"
#include "kyCommon/ErrorState.h"
#include "kyRcFile/RcFile.h"
#include "model/FileErrors.h"
#include "resources/texts/Pages.h"
#include "ui/DC.h"
#include "ui/SystemColors.h"

namespace
{
constexpr int kVersion = 100;
constexpr int kBorder = 1;
constexpr int kBar = 2;
constexpr int kMaxSide = 32767; // so that two measures can be multiplied

bool LoadLayout(const CXmlNode& root, CPageArea& area)
{
    // An empty root means the contents could not be read as XML; a root that Load refuses gets the
    // other message.
    if (!root) kySetErrCode(text::BadFile);
    else if (area.Load({root, CAttrSet::Use::Read})) return true;
    else kySetErrCode(text::BadLayoutFile);
    return false;
}
} // namespace

void CPageArea::SetSingle(int width, int height)
{
    size_ = {width, height};
    // One pane inside the border: 800 by 600 gives the rectangle from 1, 1 to 799, 599. A side of
    // 2 or less leaves no pane, and IsValid refuses it.
    places_ = {CRect{0, 0, width, height}.Inflate(-kBorder, -kBorder)};
}

bool CPageArea::IsValid() const
{
    const auto isPlace = [this](const CRect& place) {
        // Left below right and top below bottom give each pane an area, and with it the positive
        // far edges that Draw divides by. A pane may touch the edge of the page.
        return 0 <= place.left && place.left < place.right && place.right <= size_.cx && 0 <= place.top &&
               place.top < place.bottom && place.bottom <= size_.cy;
    };
    return size_.cx <= kMaxSide && size_.cy <= kMaxSide && !places_.empty() && places_.size() <= kMaxPanes &&
           std::ranges::all_of(places_, isPlace);
}

void CPageArea::Draw(CDC& dc, const CRect& target) const
{
    // The drawing is scaled to the far edges of the panes and not to size_, so the border of the
    // page takes no room in it.
    int right = 0;
    int bottom = 0;
    for (const CRect& place : places_) {
        right = std::max(right, place.right);
        bottom = std::max(bottom, place.bottom);
    }
    dc.FillSolidRect(target, RGB(255, 255, 255));
    const CPen former = dc.SelectObject(CPen{PS_SOLID, 1, GetSysColor(COLOR_BTNSHADOW)});
    for (const CRect& place : places_) {
        // Neighbours share a line, where their splitter bar is.
        const int farX = place.right + (place.right == right ? -kBorder : kBar);
        // With panes ending at 300 and 600, the first is drawn to 302, where its neighbour starts
        // after the bar, and the last to 599, so that its line stays inside the target.
        const int farY = place.bottom + (place.bottom == bottom ? -kBorder : kBar);
        const auto toTarget = [&](int x, int y) {
            // Multiplied before dividing, as the integer quotient alone would mostly be 0: 300 of
            // 600 on a width of 100 gives 50.
            return CPoint{target.left + x * target.Width() / right, target.top + y * target.Height() / bottom};
        };
        dc.Polyline({toTarget(farX, place.top),
                     toTarget(place.left, place.top),
                     toTarget(place.left, farY),
                     toTarget(farX, farY),
                     toTarget(farX, place.top)});
    }
    // Puts the former pen back, so the caller's dc does not keep the one made here.
    dc.SelectObject(former);
}

bool CPageArea::Load(const CAttrSet& root)
{
    CAttrSet head = root;
    CAttrSet measures = root.GetChild("Param");
    int version = 0;
    int count = 0;
    // Everything is read into a separate area and moved over after the last check, so a failed
    // load leaves this one as it was.
    CPageArea area;
    head.GetAttr("Version", version);
    measures.GetAttr("Size", area.size_);
    measures.GetAttr("PaneNo", count);
    // The count is checked before it drives the loop. Only the version that Save writes is
    // accepted.
    if (version != kVersion || !measures.IsComplete() || count < 1 || count > kMaxPanes) return false;

    for (int index = 0; index < count; ++index) {
        CRect place;
        // Panes are found by their Index attribute, not by their position in the file.
        root.FindChild("Pane", "Index", index).GetAttr("Rect", place);
        area.places_.push_back(place);
    }
    if (!area.IsValid()) return false;
    *this = std::move(area);
    return true;
}

bool CPageArea::Save(CAttrSet& root) const
{
    // Checked before the first attribute is set, so an area that Load would refuse is not written.
    if (!IsValid()) return false;
    root.SetAttr("Version", kVersion);
    CAttrSet measures = root.GetChild("Param");
    measures.SetAttr("Size", size_);
    measures.SetAttr("PaneNo", GetCount());
    for (int index = 0; index < GetCount(); ++index)
        root.FindChild("Pane", "Index", index).SetAttr("Rect", GetRect(index));
    return true;
}

bool LoadLayoutFile(const CString& path, CPageArea& area)
{
    CString contents;
    FileError error{};
    if (!ReadFile(path, contents, &error)) {
        kySetFileError(error);
        return false;
    }
    return LoadLayout(ReadXml(contents), area);
}

bool LoadLayoutFromPackage(const CString& name, CPageArea& area)
{
    CString contents;
    if (!kyRcLoadFile(name, contents)) {
        kySetErrCode(text::BadSystemName);
        return false;
    }
    return LoadLayout(ReadXml(contents), area);
}

bool SaveLayoutFile(const CString& path, const CPageArea& area)
{
    CAttrSet root(MakeXml("Layout"), CAttrSet::Use::Write);
    // The whole tree is built before the file is touched, so an invalid area leaves an existing
    // file alone.
    if (!area.Save(root)) {
        kySetErrCode(text::WriteLayoutFailed);
        return false;
    }
    FileError error{};
    if (ReplaceFile(path, WriteXml(root.GetNode()), &error)) return true;
    kySetFileError(error);
    return false;
}
