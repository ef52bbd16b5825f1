/*
 * Opens a module link whose window only writes down what it is told, and compares that record with
 * what a content should hear. The tests cover contents in front and behind, the keypad, a click
 * that replaces the content, and a symbol sent by another program.
 */
#include "Documents.h"
#include "pages/ChildViewWnd.h"
#include "panes/PaneMessages.h"
#include "resources/commands/Symbols.h"
#include "testing/FrameFixture.h"

namespace
{
using Told = std::vector<CString>;
constexpr const char* kModuleLink = "module://2";

// Stands in for the window of that module.
class CFixViewWnd : public CChildViewWnd
{
public:
    CFixViewWnd()
    {
        On(cmd::NextSymbol, [this] { told.emplace_back("next"); });
        On(WM_SETSYMBOL, &CFixViewWnd::OnSetSymbol);
    }
    void OnShowStateChanged(bool shown) override { told.emplace_back(shown ? "shown" : "hidden"); }
    bool CanAcceptSymbol(const CString&) const override { return true; }
    bool AcceptsSymbolInput() const override { return false; }

    Told told;

protected:
    void OnLButtonDown(Keys, CPoint) override
    {
        // The link takes the place of this very content while its handler is still running. The
        // next line then writes to a member, which works only if the object has survived.
        GetOwnerFrame(*this)->OpenLink(kHomeLink);
        told.emplace_back("alive");
    }

private:
    bool OnSetSymbol(const CString& symbol)
    {
        told.push_back(symbol);
        return true;
    }
};
const RuntimeClass<CFixViewWnd> record;

class Views : public Documents
{
protected:
    static CFixViewWnd& GetContent(const CkyDoc& document)
    {
        // The cast to a reference throws if the link has opened some other window, so a test can't
        // go on with the wrong type.
        return dynamic_cast<CFixViewWnd&>(*document.GetContentWindow());
    }
};

TEST_F(Views, AContentBehindAnotherKnowsThatAndGetsNeitherKeysNorSymbols)
{
    const CFixViewWnd& front = GetContent(*Open(kModuleLink));
    // Opened behind the first, which therefore keeps the focus and is the only one to get the
    // symbol.
    const CkyDoc& other = *CPageDocTemplate(GetFrame()).OpenInChildQuietly(kModuleLink, 1);
    EXPECT_TRUE(front.HasFocus());
    SendMessage(GetFrame().GetSafeHwnd(), WM_SETSYMBOL("2330.TW"));

    GetFrame().MDIActivate(*other.GetChildFrame());
    EXPECT_EQ(front.told, (Told{"2330.TW", "hidden"}));
    // It hears that it is hidden when it is opened behind, and that it is shown once its frame is
    // activated.
    EXPECT_EQ(GetContent(other).told, (Told{"hidden", "shown"}));
    EXPECT_TRUE(GetContent(other).HasFocus());
    EXPECT_EQ(GetContent(other).GetClientRect().Size(), GetFrame().GetMiddle().Size());
}

TEST_F(Views, TheKeypadChangesTheSymbolOnceWithEachKeyboard)
{
    const CFixViewWnd& content = GetContent(*Open(kModuleLink));
    GetSysParam().hasSlashKeys = true;
    input::PressKey(VK_ADD);
    input::Settle();
    // One entry, not two: a key that was handled both as a key and as a command would show here.
    EXPECT_EQ(content.told, Told{"next"});

    GetSysParam().hasSlashKeys = false;
    input::PressKey(VK_ADD);
    input::Settle();
    EXPECT_EQ(content.told, (Told{"next", "next"}));
}

TEST_F(Views, AContentOutlivesTheClickThatOpensAnotherLink)
{
    const WndPtr<CFixViewWnd> content(&GetContent(*Open(kModuleLink)));
    input::Click(*content, {10, 10});
    EXPECT_TRUE(GetDoc().IsSystemPage());
    // An assertion, because the next line reads through the pointer.
    ASSERT_TRUE(content);
    EXPECT_EQ(content->told, Told{"alive"});
}

TEST_F(FrameFixture, ASymbolOfAnotherProgramIsTakenWhereNobodyTypesButNotBeneathADialog)
{
    LogIn();
    ASSERT_TRUE(Frame().OpenLink(kModuleLink));
    CFixViewWnd& content = dynamic_cast<CFixViewWnd&>(*Doc().GetContentWindow());
    // A modal dialog disables the frame beneath it, and the first round imitates that. The record
    // is cleared in each round, which also drops what opening the link has written.
    for (const bool isFree : {false, true}) {
        content.told.clear();
        Frame().EnableWindow(isFree);
        SendMessage(program.GetFrames().GetSafeHwnd(), WM_COPYDATA("2330"));
        // The bare number arrives with its market added: 2330 as 2330.TW.
        EXPECT_EQ(content.told, isFree ? Told{"2330.TW"} : Told());
    }
}
} // namespace
