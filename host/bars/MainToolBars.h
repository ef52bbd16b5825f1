// The tool bars of a main window: which there are, which are shown, and where the customer left them.
#pragma once

#include "KYSProxy/KYSTypes.h"
#include "core/Text.h"
#include "ui/CmdTarget.h"

#include <array>
#include <memory>
#include <set>

class CKYToolBar;
class CListSelector;
class CMainFrame;
class RvNotify;

class CMainToolBars : public CCmdTarget
{
public:
    enum class Bar { Standard, Edit, Analysis, CommonPages, Custom1, Custom2, EasyMenu, FullScreen };
    enum class FullScreen { No, WithBar, Alone };

    explicit CMainToolBars(CMainFrame& frame);
    ~CMainToolBars() override;

    // Below the menu bar, and hidden.
    bool Create();
    // Fills them with what works now. After each login, when the menu bar is filled: the customer may have other
    // rights.
    void Rebuild();

    // They come and go with the login, each time as the customer left them. A full screen has none of them, and neither
    // menu bar nor status bar.
    void Show(bool show);
    void SetFullScreen(FullScreen mode);
    void SetPlain(bool plain); // for a workspace without pages: menu bar and status bar alone
    void SaveState() const;    // only while they stand as the customer wants them

    CKYToolBar& GetBar(Bar bar) const { return *bars_[static_cast<std::size_t>(bar)]; }
    // Whether somebody has carried it out since the login, or could have.
    bool IsUsable(CommandId command);

    void ShareListChoice(const CListSelector& source); // with the boxes of all other bars

    // A bar that has nothing to show is not offered.
    CommandFace GetCommandFace(CommandId id) override;

private:
    static constexpr std::size_t kBarCount = 8;

    bool AreCustomers() const { return areShown_ && fullScreen_ == FullScreen::No && !isPlain_; }
    void Arrange();
    void ShowBar(Bar bar, bool show);
    void ToggleBar(Bar bar);
    bool IsBarShown(Bar bar) const;
    void UseEasyMenu(bool use);
    bool CanBeUsed(CommandId command);

    void ApplySymbolList();
    void ReloadLists();
    int OnRvNotify(const RvNotify& notify);
    void OnKysNotify(const KYSNotify&) { ReloadLists(); }

    void LoadCustomBar(int index);
    void Customize();

    CMainFrame& frame_;
    std::array<std::unique_ptr<CKYToolBar>, kBarCount> bars_;
    std::set<int> usable_;
    std::vector<CString> topMenus_; // their captions at the last Rebuild
    bool areShown_ = false;
    bool isPlain_ = false;
    FullScreen fullScreen_ = FullScreen::No;
};
