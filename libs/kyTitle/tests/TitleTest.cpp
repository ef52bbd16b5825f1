/*
 * Tests title sets from storage up to the edit window. Every test has its own folder and manager;
 * a second manager on the same data plays a restarted program or another one running beside it.
 * The window tests hand input::During a list of steps that act while the modal window is open, so
 * each step relies on the state that the one before it left.
 */
#include "kyTitle/Title.h"
#include "core/File.h"
#include "core/Resource.h"
#include "core/testing/TestFolder.h"
#include "kyRcFile/RcFile.h"
#include "resources/dialogs/Lists.h"
#include "resources/texts/Lists.h"
#include "resources/texts/Services.h"
#include "testing/Steps.h"

#include <filesystem>

namespace
{
// A relative path that ends up below the test folder: a later test reaches the same file through
// folder_.GetPath().
const CString kUserData = "User\\A123\\Data";

class Title : public testing::Test
{
protected:
    Title()
    {
        kyRCFileInit("CN");
        titles_.Init(kUserData);
    }

    CTestFolder folder_;
    CKYTitleMgr titles_;
};

TEST_F(Title, EveryShippedColumnHasAName)
{
    // Without this, a manager with no sets would pass, as the loop would never run.
    ASSERT_TRUE(titles_.GetTitle("_1"));
    for (int index = 0; const auto title = titles_.GetTitle(index); ++index) {
        EXPECT_TRUE(title->IsSystemTitle());
        KYTitleField column;
        for (int place = 0; title->GetTitleField(place, column); ++place) {
            for (const int field : column.values)
                EXPECT_TRUE(field < 1 || !titles_.GetFieldName(field).empty()) << field;
        }
    }
}

TEST_F(Title, ChangedSetsOutliveARestartAndUpdatesReachTheOthers)
{
    CKYTitle changed = titles_.GetDefault();
    const auto held = titles_.GetTitle("_1");
    // The second column keeps its first three fields and loses the 1. "x", the empty one and "-3"
    // name no field and vanish as columns.
    changed.ChangeTitleField("2,78/79/48/1,x,,-3,51");
    EXPECT_EQ(changed.GetFieldList(), "2,78/79/48,51");
    titles_.ReplaceTitle(changed);
    // The pointer taken earlier still shows the old columns, since replacing puts another object
    // in the manager.
    EXPECT_NE(*held, *titles_.GetTitle("_1"));

    // Apostrophe, ampersand, angle brackets and a Chinese character must survive being written to
    // XML and read again.
    EXPECT_TRUE(titles_.AddNewTitle("{A}", "O'Neil & <台>", 5, "2,48"));
    EXPECT_FALSE(titles_.AddNewTitle("{A}", "Another", 5, "1"));

    CKYTitleMgr restarted;
    restarted.Init(kUserData);
    EXPECT_EQ(restarted.GetCount(), titles_.GetCount());
    EXPECT_EQ(*restarted.GetTitle("_1"), changed);
    EXPECT_EQ(*restarted.GetTitle("{A}"), CKYTitle("{A}", "O'Neil & <台>", 5, "2,48"));

    CString file;
    ReadFile(kUserData + "\\TitleList.xml", file);
    EXPECT_EQ(file.find("_2"), CString::npos) << "an unchanged set would hide the one of the next version";
}

TEST_F(Title, AReloadWithoutNewsGivesEqualSets)
{
    titles_.AddNewTitle("{A}", "A", 5, "2,48/79");
    std::vector<CKYTitle> before;
    for (int index = 0; const auto title = titles_.GetTitle(index); ++index)
        before.push_back(*title);
    titles_.Update();
    // Compares contents and not pointers, as CTitleHolder::CompareWithManager does; otherwise a
    // reload would look like a change.
    for (int index = 0; index < titles_.GetCount(); ++index)
        EXPECT_EQ(*titles_.GetTitle(index), before[static_cast<std::size_t>(index)]);
}

TEST_F(Title, AColumnIsAddedByHand)
{
    // The steps find buttons by their Chinese texts, so the library with these resources must be
    // loaded first.
    SetResourceHandle(LoadLibrary(GetProgramFolder() + "/kyVersionTWCN.so"));
    const auto click = [](const char* button) {
        for (const CWnd* child : GetActiveWindow()->GetChildren()) {
            if (child->GetWindowText() == button) input::Click(*child, {5, 5});
        }
    };
    CKYTitleMgr other;
    other.Init(kUserData);
    bool isChanged = false;
    const auto edit = [&] { isChanged = titles_.DoTitleEditUI(nullptr, "_1"); };
    const CString before = titles_.GetDefault().GetFieldList();
    // Column 0 is selected at the start, so adding puts 47 at place 1 and moving it up puts it at
    // place 0. The sets added in between show that Ok merges and does not overwrite.
    input::During({[&] { click("加入->"); },
                   [&] {
                       titles_.AddNewTitle("elsewhere", "别处", 5, "12"); // by a page of another main window
                       EXPECT_TRUE(other.AddNewTitle("another program's", "别的程式", 5, "12"));
                       click("上移");
                   },
                   [&] {
                       input::SavePicture(*GetActiveWindow(), "edit title set");
                       click("确定");
                   }},
                  edit);
    EXPECT_TRUE(isChanged);
    EXPECT_TRUE(titles_.GetTitle("elsewhere") && titles_.GetTitle("another program's"));
    EXPECT_EQ(titles_.GetDefault().GetFieldList(), "47," + before) << "the first field of the first group";

    input::During({[&] { click("确定"); }}, edit);
    EXPECT_FALSE(isChanged) << "nothing is new";

    input::During({[&] { click("还原预设值"); }, [&] { click("确定"); }}, edit);
    EXPECT_EQ(titles_.GetDefault().GetFieldList(), before);

    // What cannot be stored would be gone at the next start.
    const CString stored = titles_.GetDefault().GetFieldList();
    const CString file = folder_.GetPath() + "/User/A123/Data/TitleList.xml";
    std::filesystem::rename(file, file + ".old");
    // A directory that isn't empty now has the file's name, so saving must fail.
    std::filesystem::create_directories(file + "/full");
    CString said;
    input::During(
        {[&] { click("加入->"); }, [&] { click("确定"); }, [&] { said = input::AnswerBox(DialogResult::Ok); }}, edit);
    EXPECT_EQ(said, Format(text::NotSaved, CString(text::TitleListsFile)));
    EXPECT_FALSE(isChanged);
    // The manager has gone back to the sets it had before the failed save.
    EXPECT_EQ(titles_.GetDefault().GetFieldList(), stored);
    std::filesystem::remove_all(file);

    // A name that another set has would leave two that look the same.
    titles_.AddNewTitle("own", titles_.GetDefault().GetDispName(), 5, "12");
    CString refusal;
    // The refusal leaves the edit window open, so a third step has to cancel it.
    input::During(
        {[&] { click("确定"); }, [&] { refusal = input::AnswerBox(DialogResult::Ok); }, [&] { click("取消"); }}, edit);
    EXPECT_EQ(refusal, CString(text::ListNameExists));
    EXPECT_FALSE(isChanged);
}

TEST_F(Title, AButtonThatWouldChangeNothingIsNotOffered)
{
    using Item = dialog::EditTitleSet;
    SetResourceHandle(LoadLibrary(GetProgramFolder() + "/kyVersionTWCN.so"));
    titles_.AddNewTitle("{A}", "A", 5, "2,48");
    const std::vector<ControlId<CButton>> all{Item::Add, Item::Stack, Item::Delete, Item::Up, Item::Down};
    struct Case {
        std::optional<ControlId<CButton>> press;
        std::vector<bool> offered; // of all
    };
    // Each case goes on from the one before, with field 47 chosen throughout: "2,48", then
    // "2/47,48", "48,2/47", "48", no column, and "47". The flags follow the order of all: Add,
    // Stack, Delete, Up, Down.
    const std::vector<Case> cases = {
        {std::nullopt, {true, true, true, false, true}},
        {Item::Stack, {true, false, true, false, true}}, // the column has this field now
        {Item::Down, {true, false, true, true, false}},
        {Item::Delete, {true, true, true, false, false}},
        {Item::Delete, {true, false, false, false, false}},
        {Item::Add, {true, false, true, false, false}},
    };
    std::vector<std::function<void()>> steps;
    for (const Case& each : cases) {
        // The steps refer to the elements of cases, which must therefore live until During
        // returns.
        steps.emplace_back([&] {
            auto& dialog = dynamic_cast<CDialog&>(*GetActiveWindow());
            if (each.press) dialog.GetDlgItem(*each.press)->Click();
            std::vector<bool> found;
            for (const ControlId<CButton> button : all)
                found.push_back(dialog.GetCommandFace({button.value}).IsEnabled());
            EXPECT_EQ(found, each.offered);
        });
    }
    steps.emplace_back([] { dynamic_cast<CDialog&>(*GetActiveWindow()).GetDlgItem(Item::Ok)->Click(); });
    input::During(steps, [&] { titles_.DoTitleEditUI(nullptr, "{A}"); });
    // The single column that the last case added is what Ok stores.
    EXPECT_EQ(titles_.GetTitle("{A}")->GetFieldList(), "47");
}
} // namespace
