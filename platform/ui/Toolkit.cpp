#include "ui/inside/Toolkit.h"

#include "ui/inside/MessageQueue.h"

#include <clocale>

// One pixel of the program is one pixel of the screen; larger desktops only get larger fonts.
Toolkit::Environment::Environment() { qputenv("QT_ENABLE_HIGHDPI_SCALING", "0"); }

Toolkit::Toolkit(int& argc, char** argv) : application_(argc, argv), queue_(StartMessageQueue())
{
    // The toolkit takes the user's locale over. Prices are read and written with a point, whatever that says.
    std::setlocale(LC_NUMERIC, "C");
    // The program ends when its main window does, not when for a moment no window is visible.
    QApplication::setQuitOnLastWindowClosed(false);
}
