// The least that a program with a window does: the baseline of the program's start.
#include <QApplication>
#include <QLabel>

int main(int argc, char** argv)
{
    const QApplication application(argc, argv);
    QLabel word("登入");
    word.show();
    return word.grab().isNull();
}
