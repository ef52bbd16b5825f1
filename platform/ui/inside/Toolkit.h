// The toolkit underneath, from its start to its end. Only the window layer itself and its test library may see this.
#pragma once

#include <QApplication>
#include <memory>

// All events pass through here, so input finds its window and no exception of a handler reaches the toolkit.
class Application : public QApplication
{
public:
    using QApplication::QApplication;
    bool notify(QObject* receiver, QEvent* event) override;
};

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
    Application application_;
    std::unique_ptr<QObject> queue_;
};
