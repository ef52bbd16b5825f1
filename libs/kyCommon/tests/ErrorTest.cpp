/*
 * Checks that an error text set on a worker thread reaches the message box on this one, and is
 * gone once it has been shown.
 */
#include "core/Thread.h"
#include "kyCommon/ErrorState.h"
#include "testing/Steps.h"

namespace
{
TEST(ErrorState, AReasonFromAnyThreadIsShownOnce)
{
    // Stop waits for the thread to end, so the text is set before the next line reads it.
    CWorkerThread([](const CEvent&) { kySetErrText("檔案結構不正確"); }).Stop(kForever);
    EXPECT_EQ(kyGetErrString(), "檔案結構不正確");
    CString shown;
    input::During({[&] { shown = input::AnswerBox(DialogResult::Ok); }}, [] { kyShowErrMessage(nullptr); });
    EXPECT_EQ(shown, "檔案結構不正確");
    kyShowErrMessage(nullptr); // would wait for ever
    EXPECT_EQ(kyGetErrString(), "");
}
} // namespace
