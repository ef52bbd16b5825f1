/*
 * Finds the factor by which the user interface is enlarged, from the X server's settings and the
 * size of its monitors. ReadDesktopScale does the asking and hands plain values to ChooseScale,
 * which decides without a server. Without a connection or an answer the scale is 1, whatever was
 * chosen.
 */
#include "ui/inside/DesktopScale.h"

#include "core/Text.h"
#include "ui/Screen.h"

#include <cmath>
#include <cstdlib>
#include <memory>
#include <xcb/randr.h>

namespace
{
template <class Reply>
using Answer = std::unique_ptr<Reply, decltype(&std::free)>;

// A window may come to each of its monitors: the least width and the least height of all.
CSize GetLeastRoom(xcb_connection_t* server, const xcb_screen_t& screen)
{
    // Starts from the whole screen, which also stands if the server gives no answer. Monitors of
    // 1920 by 1080 and 1080 by 1920 leave 1080 by 1080, a size that neither of them has.
    CSize least{screen.width_in_pixels, screen.height_in_pixels};
    const auto question = xcb_randr_get_monitors(server, screen.root, true);
    const Answer<xcb_randr_get_monitors_reply_t> answer(xcb_randr_get_monitors_reply(server, question, nullptr),
                                                        &std::free);
    if (!answer) return least;
    for (auto each = xcb_randr_get_monitors_monitors_iterator(answer.get()); each.rem > 0;
         xcb_randr_monitor_info_next(&each))
        least = {std::min<int>(least.cx, each.data->width), std::min<int>(least.cy, each.data->height)};
    return least;
}
} // namespace

double ReadDesktopScale(std::string_view chosen)
{
    constexpr std::uint32_t kLongest = 16 * 1024; // in words of four bytes
    int number = 0;
    const std::unique_ptr<xcb_connection_t, decltype(&xcb_disconnect)> server(xcb_connect(nullptr, &number),
                                                                              &xcb_disconnect);
    if (xcb_connection_has_error(server.get())) return 1;
    xcb_screen_iterator_t screen = xcb_setup_roots_iterator(xcb_get_setup(server.get()));
    // The connection reports the number of the default screen, but the screens can only be walked
    // one by one.
    while (number-- > 0)
        xcb_screen_next(&screen);
    const auto question =
        xcb_get_property(server.get(), 0, screen.data->root, XCB_ATOM_RESOURCE_MANAGER, XCB_ATOM_STRING, 0, kLongest);
    const Answer<xcb_get_property_reply_t> answer(xcb_get_property_reply(server.get(), question, nullptr), &std::free);
    if (!answer) return 1;
    // Only a view into the answer, which must therefore live until ChooseScale is done.
    const std::string_view settings(static_cast<const char*>(xcb_get_property_value(answer.get())),
                                    static_cast<std::size_t>(xcb_get_property_value_length(answer.get())));
    return ChooseScale(chosen, settings, GetLeastRoom(server.get(), *screen.data));
}

double ChooseScale(std::string_view chosen, std::string_view settings, CSize screen)
{
    constexpr std::string_view kDots = "Xft.dpi:";
    constexpr CSize kLeastRoom{1060, 600};
    const auto roundDown = [](double scale) {
        constexpr double kStep = 0.25;
        return std::floor(scale / kStep) * kStep;
    };
    // On 1920 by 1080 the height decides: 1080 / 600 = 1.8, rounded down to 1.75. A screen below
    // the least room still gets 1.
    const double fitting = std::min(double(screen.cx) / kLeastRoom.cx, double(screen.cy) / kLeastRoom.cy);
    const double possible = std::max(1.0, roundDown(fitting));
    // A chosen scale is capped but not rounded, and may lie below 1.
    if (const double own = ToDouble(chosen); own > 0) return std::min(own, possible);
    double wanted = 1;
    // If several lines match, the last one counts; with none the scale stays 1.
    for (const CString& line : Split(settings, "\n"))
        if (line.starts_with(kDots)) wanted = ToDouble(Trim(line.substr(kDots.size()))) / kDotsPerInch;
    return std::max(1.0, std::min(roundDown(wanted), possible));
}
