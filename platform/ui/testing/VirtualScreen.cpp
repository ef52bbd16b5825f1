/*
 * Runs an Xvfb server as a child process and reads its screen from the file that it keeps in the
 * folder. The constructor waits until the server has told its display number. The destructor ends
 * the server, and TakePicture may be called at any time between.
 */
#include "testing/VirtualScreen.h"

#include "core/File.h"

#include <QImage>
#include <QtEndian>

#include <csignal>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

VirtualScreen::VirtualScreen(CSize size, CString folder) : folder_(std::move(folder))
{
    int answer[2]; // it writes the number of its display there once it is ready
    if (::pipe(answer) != 0) return;
    std::vector<CString> words =
        Split(Format("Xvfb -nolisten tcp -nocursor -noreset -displayfd %d -screen 0 %dx%dx24 -fbdir",
                     answer[1],
                     size.cx,
                     size.cy),
              " ");
    // Added after the split, so that a folder with spaces stays one argument.
    words.push_back(folder_);
    std::vector<char*> arguments;
    for (CString& word : words)
        arguments.push_back(word.data());
    arguments.push_back(nullptr);
    if (::posix_spawnp(&process_, arguments[0], nullptr, nullptr, arguments.data(), environ) != 0) process_ = 0;
    ::close(answer[1]);
    CString number;
    // Our copy of the writing end is closed by now, so a server that dies early ends this loop
    // instead of blocking it. "7" and a line break give ":7".
    for (char digit = 0; ::read(answer[0], &digit, 1) == 1 && digit != '\n';)
        number += digit;
    if (!number.empty()) name_ = ":" + number;
    ::close(answer[0]);
}

VirtualScreen::~VirtualScreen()
{
    // kill with 0 would hit our own process group.
    if (process_ == 0) return;
    ::kill(process_, SIGTERM);
    ::waitpid(process_, nullptr, 0);
}

// The file is a window dump: a header of numbers, a table of colours, the rows.
CBitmap VirtualScreen::TakePicture() const
{
    enum Word { HeaderSize = 0, Width = 4, Height = 5, RowSize = 12, Colors = 19 };
    constexpr int kColorSize = 12;
    CString dump;
    if (!ReadFile(folder_ + "/Xvfb_screen0", dump)) return {};
    const auto* const bytes = reinterpret_cast<const uchar*>(dump.data());
    const auto read = [bytes](Word word) { return qFromBigEndian<qint32>(bytes + 4 * word); };
    const uchar* const rows = bytes + read(HeaderSize) + read(Colors) * kColorSize;
    // QImage wants rows aligned to 32 bits, which a place inside the dump does not promise.
    const QByteArray aligned(reinterpret_cast<const char*>(rows), read(Height) * read(RowSize));
    const auto* const pixels = reinterpret_cast<const uchar*>(aligned.data());
    // The first image only borrows the pixels; the conversion copies them before aligned is gone.
    return CBitmap(QImage(pixels, read(Width), read(Height), read(RowSize), QImage::Format_RGB32)
                       .convertToFormat(QImage::Format_RGB888));
}
