// The toolkit underneath, from its start to its end. Only the window layer itself and its test library may see this.
#pragma once

#include <QApplication>
#include <functional>
#include <map>
#include <memory>
#include <optional>

class CWnd;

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
    ~Toolkit();

private:
    // Settings that must stand before the application object is made. Programs that this one opens go without them.
    class Environment
    {
    public:
        Environment();
        ~Environment();

    private:
        void Set(const char* name, const QByteArray& value);
        std::map<const char*, QByteArray> former_;
        QtMessageHandler listener_; // that hears of later troubles
    };
    std::optional<Environment> environment_{std::in_place};
    Application application_;
    std::unique_ptr<QObject> queue_;
    std::unique_ptr<CWnd> desk_; // takes the work that other threads have for this one
};

// Waits until it is done. From any thread.
void RunOnWindowsThread(const std::function<void()>& work);
