// What the parts of a bar share: its items where they stand.
#pragma once

#include "ui/CommandBars.h"

inline constexpr int kArrowWidth = 11; // beside what opens a menu

struct CToolBar::Placed : BarItem {
    CRect rect; // empty while it is not shown
    CommandFace face;

    bool IsLine() const { return kind == Kind::Button && !command.value && !window; }
    bool HasMenu() const { return kind != Kind::Button; }
    // A pop-up is no command: it opens unless somebody forbids it.
    bool IsEnabled() const { return kind == Kind::Popup ? !face.isTold || face.mayRun : face.IsEnabled(); }
    bool ShowsPicture() const { return show != Show::Caption && !picture.IsEmpty(); }
    bool ShowsText(Texts texts) const
    {
        const bool isAsked = show == Show::Automatic ? texts != Texts::None : show != Show::Picture;
        return isAsked || !ShowsPicture();
    }
    CString GetText() const { return face.text.value_or(caption); }
};
