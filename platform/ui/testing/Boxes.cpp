#include "testing/Boxes.h"

#include "testing/Steps.h"
#include "ui/Controls.h"
#include "ui/Wnd.h"

#include <QElapsedTimer>
#include <QTimer>
#include <gtest/gtest.h>
#include <optional>

// The box has a loop of its own inside Settle, so a timer answers it.
CString input::AwaitBox(DialogResult button)
{
    constexpr int kPatience = 480'000; // only what never comes takes as long, however busy the machine is
    constexpr int kPause = 1;
    std::optional<CString> said;
    QTimer look;
    QObject::connect(&look, &QTimer::timeout, [&] {
        CWnd* const box = GetActiveWindow();
        if (!said && box && dynamic_cast<CButton*>(box->GetDlgItem(static_cast<int>(button)))) said = AnswerBox(button);
    });
    look.start(kPause);
    QElapsedTimer waited;
    for (waited.start(); !said && waited.elapsed() < kPatience;)
        Settle();
    EXPECT_TRUE(said) << "no box with this button has come";
    return said.value_or(CString());
}
