// Whatever handles messages. What only one class knows is one On line in its constructor; these lines are the
// class's message map, and a later line holds against an earlier one.
#pragma once

#include "ui/Message.h"

#include <bit>
#include <vector>

class CCmdTarget
{
public:
    CCmdTarget();
    virtual ~CCmdTarget();
    CCmdTarget(const CCmdTarget&) = delete;
    CCmdTarget& operator=(const CCmdTarget&) = delete;

    // False when no line fits the message.
    bool Handle(const Msg& msg);

protected:
    template <class R, class... A, class Class, class Result, class... P>
    void On(const Message<R(A...)>& msg, Result (Class::*handler)(P...))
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
        AddLine({msg.GetNumber(), message::SignatureOf<R(A...)>(), any, call});
    }

private:
    using AnyHandler = void (CCmdTarget::*)();
    struct Line {
        unsigned number;
        std::uint64_t signature;
        AnyHandler handler;
        void (*call)(CCmdTarget& target, AnyHandler handler, const Msg& msg);
    };
    void AddLine(const Line& line);

    std::vector<Line> lines_;
};
