// Windows are told things by numbered messages. A message is declared once, like a function, and its senders and
// handlers are checked against it:
//
//     inline constexpr Message<void(LoginStatus)> WM_LOGINSTATUS{0x46E};
//     PostMessage(window, WM_LOGINSTATUS(LoginStatus::Accepted));
//
// A reference lends for the call, a value belongs to the receiver. No window class is needed to send.
#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string_view>
#include <tuple>
#include <type_traits>
#include <utility>
#include <vector>

// Names a window by a value that is never used again: one that is gone does nothing and answers nothing.
struct HWND {
    std::uintptr_t value = 0;
    explicit operator bool() const { return value != 0; }
    friend bool operator==(HWND, HWND) = default;
};

template <class Signature>
class Message;

// A message on its way. Number and signature must fit, so it never reaches a handler that means something else.
struct Msg {
    unsigned number;
    std::uint64_t signature;
    void* arguments;  // the std::tuple of the message's parameters
    void* answer;     // where the handler's answer goes, null for void
    HWND window = {}; // whom it is for
    int control = 0;  // whose notice it is, 0 for a message of the window's own

    // What it carries, or null when it is another message.
    template <class R, class... A>
    std::tuple<A...>* Get(const Message<R(A...)>& kind) const;
};

namespace message
{
template <class Signature>
consteval std::uint64_t SignatureOf()
{
    std::uint64_t hash = 0xcbf29ce484222325;
    for (const char letter : std::string_view(__PRETTY_FUNCTION__)) {
        hash = (hash ^ static_cast<unsigned char>(letter)) * 0x100000001b3;
    }
    return hash;
}

// What a message cannot carry: nobody could say who frees it, or how long it lives.
template <class T>
inline constexpr bool kIsView = false;
template <class T>
inline constexpr bool kIsView<T*> = true;
template <>
inline constexpr bool kIsView<std::string_view> = true;
template <class T, std::size_t size>
inline constexpr bool kIsView<std::span<T, size>> = true;

template <class R, class... A>
struct Call {
    unsigned number;
    std::tuple<A...> arguments;
};

// A posted message with what it carries, until its window takes it or is gone.
class Parcel
{
public:
    virtual ~Parcel() = default;
    virtual Msg Open() = 0;
};

template <class R, class... A>
class ParcelOf final : public Parcel
{
public:
    explicit ParcelOf(Call<R, A...>&& call) : call_(std::move(call)) {}
    Msg Open() override
    {
        void* answer = nullptr;
        if constexpr (!std::is_void_v<R>) answer = &answer_;
        return {call_.number, SignatureOf<R(A...)>(), &call_.arguments, answer};
    }

private:
    Call<R, A...> call_;
    [[no_unique_address]] std::conditional_t<std::is_void_v<R>, std::tuple<>, R> answer_{};
};

// On the windows' thread, at once.
void Deliver(HWND window, Msg msg);
// From any thread; waits for the answer.
void Send(HWND window, const Msg& msg);
void Post(HWND window, std::unique_ptr<Parcel> parcel);
std::vector<HWND> GetDescendants(HWND window);
} // namespace message

template <class R, class... A>
class Message<R(A...)>
{
    static_assert((!message::kIsView<std::remove_cvref_t<A>> && ...), "a message lends by reference or gives by value");

public:
    constexpr explicit Message(unsigned number) : number_(number) {}
    constexpr unsigned GetNumber() const { return number_; }
    message::Call<R, A...> operator()(A... arguments) const { return {number_, {std::forward<A>(arguments)...}}; }

private:
    unsigned number_;
};

template <class R, class... A>
std::tuple<A...>* Msg::Get(const Message<R(A...)>& kind) const
{
    const bool fits = number == kind.GetNumber() && signature == message::SignatureOf<R(A...)>();
    return fits ? static_cast<std::tuple<A...>*>(arguments) : nullptr;
}

// Runs the handler and returns its answer, or an empty one when nobody handles the message. From another thread it
// waits for the windows' thread.
template <class R, class... A>
R SendMessage(HWND window, message::Call<R, A...> call)
{
    constexpr auto kSignature = message::SignatureOf<R(A...)>();
    if constexpr (std::is_void_v<R>) {
        message::Send(window, {call.number, kSignature, &call.arguments, nullptr});
    } else {
        R answer{};
        message::Send(window, {call.number, kSignature, &call.arguments, &answer});
        return answer;
    }
}

// Leaves the message for later, from any thread, in order. What it carries is freed when the window dies first.
template <class R, class... A>
void PostMessage(HWND window, message::Call<R, A...> call)
{
    static_assert((!std::is_reference_v<A> && ...), "what is lent for a call cannot be posted");
    message::Post(window, std::make_unique<message::ParcelOf<R, A...>>(std::move(call)));
}

// Sends to every window below this one, on all levels, parents first. Each gets a copy of what is given.
template <class R, class... A>
void SendMessageToDescendants(HWND window, message::Call<R, A...> call)
{
    for (const HWND descendant : message::GetDescendants(window))
        SendMessage(descendant, call);
}
