// One workspace of a main window.
#pragma once

#include "ui/Frame.h"

class CkyDoc;
class CkyView;

class CChildFrame : public CMDIChildWnd
{
public:
    // The one that a window stands in; null when there is none.
    static CChildFrame* Of(const CWnd& window);

    int GetChildIndex() const { return slot_; }
    void SetChildIndex(int slot) { slot_ = slot; }
    bool IsActive() const;

    // As long as the frame has a window.
    CkyDoc& GetDocument() const;
    CkyView& GetView() const;

    // The document's title with a "*" for each level of change, and with the kind of the active pane if one is wanted.
    enum class Title { Plain, WithPaneKind };
    void UpdateTitle(Title form);
    void OnUpdateFrameTitle() override { UpdateTitle(Title::Plain); }

protected:
    void OnMDIActivate(bool active) override;

private:
    int slot_ = -1;
};
