/*
 * Runs the application and returns its result as exit status.
 */
#include "start/App.h"

int main(int argc, char** argv)
{
    CkyApp app;
    return app.Run(argc, argv);
}
