// How the area of a page is divided into places.
#pragma once

#include "kyUtil/AttrSet.h"

class CDC;

inline constexpr int kMaxPanes = 32;

class CPageArea
{
public:
    CPageArea() = default;
    CPageArea(CSize size, std::vector<CRect> places) : size_(size), places_(std::move(places)) {}

    void Clear() { *this = {}; }
    void SetSingle(int width, int height); // one place

    bool IsEmpty() const { return size_.cx == 0; }
    // 1 to 32 places, each with room and within the area.
    bool IsValid() const;
    CSize GetSize() const { return size_; }
    int GetCount() const { return static_cast<int>(places_.size()); }
    CRect GetRect(int index) const { return places_[static_cast<std::size_t>(index)]; }

    void Draw(CDC& dc, const CRect& target) const; // as a small preview

    // False, and nothing changes, when the element is no layout.
    bool Load(const CAttrSet& root);
    bool Save(CAttrSet& root) const;

    friend bool operator==(const CPageArea&, const CPageArea&) = default;

private:
    CSize size_;
    std::vector<CRect> places_;
};

// A file of the customer's, or one that comes with the program by its name. False: nothing changed, and why not is
// told (kyCommon/ErrorState.h).
bool LoadLayoutFile(const CString& path, CPageArea& area);
bool LoadLayoutFromPackage(const CString& name, CPageArea& area);
bool SaveLayoutFile(const CString& path, const CPageArea& area);
