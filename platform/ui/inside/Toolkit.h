// The toolkit underneath, from its start to its end. Only the window layer itself and its test library may see this.
#pragma once

#include <QApplication>
#include <memory>

class Toolkit
{
public:
    Toolkit(int& argc, char** argv);

private:
    // Settings that must stand before the application object is made.
    struct Environment {
        Environment();
    };
    Environment environment_;
    QApplication application_;
    std::unique_ptr<QObject> queue_;
};
