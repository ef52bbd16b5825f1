/*
 * Runs the application with the command line, without the program's own name.
 */
#include "app/App.h"

int main(int argc, char** argv)
{
    CkyApp app;
    app.SetArguments({argv + 1, argv + argc});
    return app.Run(argc, argv);
}
