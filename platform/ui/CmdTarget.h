// Whatever handles messages and commands: windows, documents, the application, and the parts of a big window. What
// only one class knows is one On line in its constructor; these lines are the class's message map, and a later line
// holds against an earlier one.
//
//     On(WM_LOGINSTATUS, &Me::OnLoginStatus);
//     On(cmd::UserDetails, &Me::ShowUserDetails).When(&Me::IsLoggedIn);
//     On(Item::Server, CBN_SELCHANGE, &Me::OnSelChangeServer);
#pragma once

#include "core/Ids.h"
#include "ui/Message.h"
#include "ui/Object.h"

#include <array>
#include <bit>
#include <cstddef>
#include <optional>
#include <vector>

class CCmdTarget;

namespace command
{
// A member function, or a small lambda that captures nothing but this.
template <class R, class... A>
class Callback
{
public:
    Callback() = default;

    template <class Function>
    static Callback Of(Function function)
    {
        static_assert(sizeof(Function) <= sizeof(Storage) && std::is_trivially_copyable_v<Function>,
                      "a lambda here captures this alone");
        Callback callback;
        callback.function_ = std::bit_cast<Storage>(Padded<Function>{function});
        callback.call_ = [](const Storage& stored, CCmdTarget& target, A... arguments) -> R {
            return Run(std::bit_cast<Padded<Function>>(stored).function, target, arguments...);
        };
        return callback;
    }

    explicit operator bool() const { return call_ != nullptr; }
    R operator()(CCmdTarget& target, A... arguments) const { return call_(function_, target, arguments...); }

private:
    using Storage = std::array<std::byte, 2 * sizeof(void*)>;

    template <class Function, std::size_t rest = sizeof(Storage) - sizeof(Function)>
    struct Padded {
        Function function;
        std::array<std::byte, rest> padding{};
    };
    template <class Function>
    struct Padded<Function, 0> {
        Function function;
    };

    template <class Result, class Class, class... P>
    static R Run(Result (Class::*function)(P...), CCmdTarget& target, A... arguments)
    {
        return Finish<Result>([&] { return (static_cast<Class&>(target).*function)(Take<P>(arguments...)...); });
    }
    template <class Result, class Class, class... P>
    static R Run(Result (Class::*function)(P...) const, CCmdTarget& target, A... arguments)
    {
        return Finish<Result>([&] { return (static_cast<const Class&>(target).*function)(Take<P>(arguments...)...); });
    }
    template <class Lambda>
    static R Run(const Lambda& lambda, CCmdTarget&, A...)
    {
        return Finish<std::invoke_result_t<const Lambda&>>(lambda);
    }

    // Handlers may leave the argument out.
    template <class P>
    static P Take(A... arguments)
    {
        return (arguments, ...);
    }
    // One that returns nothing has done its work.
    template <class Result, class Body>
    static R Finish(const Body& body)
    {
        if constexpr (std::is_void_v<Result>) {
            body();
            return R(true);
        } else {
            return R(body());
        }
    }

    Storage function_{};
    R (*call_)(const Storage&, CCmdTarget&, A...) = nullptr;
};

struct Line {
    int first;
    int last;
    Callback<bool, int> run; // gets the place in the range; false lets the command go on to the next target
    Callback<bool, int> when;
    Callback<bool, int> checked;
    Callback<CString, int> text;

    bool Fits(CommandId id) const { return id.value >= first && id.value <= last; }
    bool TellsFace() const { return when || checked || text; }
};

// Tells of a line when its command can be used and how it looks.
class Face
{
public:
    explicit Face(Line& line) : line_(line) {}

    template <class Question>
    Face& When(Question question)
    {
        line_.when = Callback<bool, int>::Of(question);
        return *this;
    }
    template <class Question>
    Face& Checked(Question question)
    {
        line_.checked = Callback<bool, int>::Of(question);
        return *this;
    }
    template <class Question>
    Face& Text(Question question)
    {
        line_.text = Callback<CString, int>::Of(question);
        return *this;
    }

private:
    Line& line_;
};
} // namespace command

// How a menu item or a button shows its command. What nobody carries out is grey.
struct CommandFace {
    bool isHandled = false;
    bool isTold = false; // the first who tells of the face decides about it
    bool mayRun = true;
    bool checked = false;
    std::optional<CString> text; // none: the item's own

    bool IsEnabled() const { return isHandled && mayRun; }
    friend bool operator==(const CommandFace&, const CommandFace&) = default;
};

class CCmdTarget : public CObject
{
public:
    CCmdTarget();
    ~CCmdTarget() override;
    CCmdTarget(const CCmdTarget&) = delete;
    CCmdTarget& operator=(const CCmdTarget&) = delete;

    // False when no line fits the message.
    bool Handle(const Msg& msg);

    // Carries a command out, unless it is grey. False: nobody did.
    bool ExecuteCommand(CommandId id) { return GetCommandFace(id).IsEnabled() && DoCommand(id); }
    virtual CommandFace GetCommandFace(CommandId id);

protected:
    // A command concerns the sub-targets first, then this object: the active page, its pane, the parts of a window.
    virtual std::vector<CCmdTarget*> GetSubTargets() { return {}; }
    virtual bool DoCommand(CommandId id);

    template <class R, class... A, class Class, class Result, class... P>
    void On(const Message<R(A...)>& msg, Result (Class::*handler)(P...))
    {
        AddLine(MakeLine(msg, handler));
    }

    // A control's notice.
    template <class Control, class R, class... A, class Class, class Result, class... P>
    void On(ControlId<Control> control, const Message<R(A...)>& notice, Result (Class::*handler)(P...))
    {
        Line line = MakeLine(notice, handler);
        line.control = control.value;
        AddLine(line);
    }

    // What a command does. A control's click is the command of its id.
    template <class Handler>
    command::Face On(CommandId id, Handler handler)
    {
        return On(CommandRange{id.value, id.value}, handler);
    }
    template <class Control, class Handler>
    command::Face On(ControlId<Control> control, Handler handler)
    {
        return On(CommandRange{control.value, control.value}, handler);
    }
    template <class Handler>
    command::Face On(CommandRange range, Handler handler)
    {
        return AddCommand({range.first, range.last, command::Callback<bool, int>::Of(handler), {}, {}, {}});
    }

    // Only a command's face: another object carries it out.
    command::Face OnUpdate(CommandId id) { return AddCommand({id.value, id.value, {}, {}, {}, {}}); }
    command::Face OnUpdate(CommandRange range) { return AddCommand({range.first, range.last, {}, {}, {}, {}}); }

    using AnyHandler = void (CCmdTarget::*)();
    struct Line {
        unsigned number;
        int control; // whose notice it is, 0 for a message of the window's own
        std::uint64_t signature;
        AnyHandler handler;
        void (*call)(CCmdTarget& target, AnyHandler handler, const Msg& msg);

        bool Fits(const Msg& msg) const
        {
            return number == msg.number && control == msg.control && signature == msg.signature;
        }
        void Run(CCmdTarget& target, const Msg& msg) const { call(target, handler, msg); }
    };

    template <class R, class... A, class Class, class Result, class... P>
    static Line MakeLine(const Message<R(A...)>& msg, Result (Class::*handler)(P...))
    {
        static_assert(std::is_invocable_r_v<R, decltype(handler), Class&, A...>,
                      "the handler does not fit the message");
        using Handler = Result (CCmdTarget::*)(P...);
        const auto call = [](CCmdTarget& target, AnyHandler any, const Msg& sent) {
            auto& arguments = *static_cast<std::tuple<A...>*>(sent.arguments);
            const auto run = [&target, any](A&... each) -> R {
                return (target.*std::bit_cast<Handler>(any))(static_cast<A&&>(each)...);
            };
            if constexpr (std::is_void_v<R>) std::apply(run, arguments);
            else *static_cast<R*>(sent.answer) = std::apply(run, arguments);
        };
        const auto any = std::bit_cast<AnyHandler>(static_cast<Handler>(handler));
        return {msg.GetNumber(), 0, message::SignatureOf<R(A...)>(), any, call};
    }

private:
    void AddLine(const Line& line);
    command::Face AddCommand(const command::Line& line);

    std::vector<Line> lines_;
    std::vector<command::Line> commands_;
};
