// The links that one workspace has shown, for back and forward, and how each page looked when it was left.
#pragma once

#include "model/PageDrawings.h"

#include <memory>
#include <optional>
#include <vector>

enum class ModifiedLevel;
class PageModel;

class CNavRecord
{
public:
    CNavRecord(CString link, CString title);

    CString link;
    CString title;
    CString viewState;                       // of a window that is no page (CChildViewWnd::GetViewState)
    bool isUnsaved = false;                  // the page holds work of the customer that is kept nowhere else
    std::size_t source = 0;                  // tells what its file held when it was left
    PageDrawings drawn;                      // of the file too
    std::shared_ptr<const PageModel> before; // what he saw when it was last read or written

    const CString& GetCaption() const { return title.empty() ? link : title; }

    bool KeepPages(const PageModel& pages, ModifiedLevel level); // false: what was kept before stays
    std::unique_ptr<PageModel> LoadKeptPages() const;            // empty: none were kept
    ModifiedLevel GetModifiedLevel() const { return level_; }

private:
    CString kept_; // as the file of a page
    ModifiedLevel level_{};
};

class CNavHistory
{
public:
    static constexpr int kCapacity = 100;
    static constexpr int kListLimit = 10;

    // Behind the current one; what lay ahead is dropped, and the oldest when there are too many. Unsaved
    // pages are spared: those ahead come to lie on the way back.
    void AddRecord(const CString& link, const CString& title);
    void Clear();

    // Steps count from the current record, back when they are negative. Null: there is none.
    CNavRecord* GetRecord(int steps) const;
    CNavRecord* GetCurrent() const { return GetRecord(0); }
    bool CanGo(int steps) const { return GetRecord(steps) != nullptr; }
    std::optional<int> GetStepsTo(const CNavRecord* record) const;
    std::optional<int> FindUnsaved() const; // other than the current one
    void Move(int steps);
    void Remove(int steps);

    // The captions for the menus of the two buttons, the nearest first.
    std::vector<CString> GetBackList() const { return GetList(-1); }
    std::vector<CString> GetForwardList() const { return GetList(1); }

private:
    std::vector<CString> GetList(int direction) const;

    std::vector<std::unique_ptr<CNavRecord>> records_; // the oldest first
    int current_ = -1;
};
