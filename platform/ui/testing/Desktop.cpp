#include "testing/Desktop.h"

#include <QApplication>

void input::LogOutOfDesktop()
{
    QEvent wish(QEvent::Quit);
    QApplication::sendEvent(qApp, &wish);
}
