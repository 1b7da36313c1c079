/*
 * Finds out whether windows can be translucent and, where they can't, masks away what would turn
 * black. cutOffShadow() builds the outline of the window without its shadow and hands it to
 * cutOut(), which does nothing under a compositor.
 */
#include "host/shell/widgets/compositing.h"

#include <QGuiApplication>
#include <QPainterPath>
#include <QWidget>

#include <xcb/xcb.h>

#include <cstdlib>
#include <memory>
#include <string_view>

namespace
{

// Replies of xcb belong to the caller and are released with free(). A null reply is fine, as
// unique_ptr then calls no deleter.
template<typename Reply>
std::unique_ptr<Reply, decltype(&std::free)> owned(Reply* reply)
{
    return {reply, &std::free};
}

// A compositor says that it is there by owning this selection.
bool ownsCompositing()
{
    constexpr std::string_view name = "_NET_WM_CM_S0";
    // A connection of its own, closed on return. xcb_connect() gives an object even when it fails;
    // the replies are then null and the answer is no.
    const std::unique_ptr<xcb_connection_t, decltype(&xcb_disconnect)> server(xcb_connect(nullptr, nullptr),
                                                                              &xcb_disconnect);
    const auto atom =
        owned(xcb_intern_atom_reply(server.get(), xcb_intern_atom(server.get(), 0, name.size(), name.data()), nullptr));
    const auto owner = owned(
        atom ? xcb_get_selection_owner_reply(server.get(), xcb_get_selection_owner(server.get(), atom->atom), nullptr)
             : nullptr);
    return owner && owner->owner != XCB_WINDOW_NONE;
}

} // namespace

bool hasCompositor()
{
    // Asked once and kept, so a compositor that starts or ends later goes unnoticed. Platforms
    // other than xcb count as having one.
    static const bool has = QGuiApplication::platformName() != QLatin1String("xcb") || ownsCompositing();
    return has;
}

void cutOut(QWidget& window, const QPainterPath& shape)
{
    if (!hasCompositor())
        window.setMask(QRegion(shape.toFillPolygon().toPolygon()));
}

void cutOffShadow(QWidget& window, const QMargins& shadow, double radius)
{
    constexpr int line = 1; // of the black, to tell the window from what lies below
    QPainterPath frame;
    frame.addRoundedRect(window.rect().marginsRemoved(shadow).adjusted(-line, -line, line, line), radius, radius);
    cutOut(window, frame);
}
