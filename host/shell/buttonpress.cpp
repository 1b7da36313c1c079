/*
 * Reads raw X events to help a modal window keep the keyboard. The event filter acts while a modal
 * widget is active: a close request for another window becomes an Esc for the modal one, and a
 * button press starts a timer that activates the modal window again. readButtonPress() does the
 * decoding and can be used without the filter.
 */
#include "host/shell/buttonpress.h"

#include <QApplication>
#include <QKeyEvent>
#include <QTimer>
#include <QWidget>

#include <xcb/xcb.h>

#include <cstring>

namespace
{

// By which the window manager says that somebody has pressed a window's X.
xcb_atom_t closingAtom()
{
    // Atoms are the same for all clients of a server, so a short connection of its own can ask for
    // the number. The static keeps the answer, and the round trip is made once.
    static const xcb_atom_t atom = [] {
        constexpr std::string_view name = "WM_DELETE_WINDOW";
        xcb_connection_t* server = xcb_connect(nullptr, nullptr);
        xcb_intern_atom_reply_t* reply =
            xcb_intern_atom_reply(server, xcb_intern_atom(server, 0, name.size(), name.data()), nullptr);
        const xcb_atom_t found = reply ? reply->atom : XCB_ATOM_NONE;
        std::free(reply);
        xcb_disconnect(server);
        return found;
    }();
    return atom;
}

bool closesAnother(const QWidget& modal, const void* event)
{
    const auto* message = static_cast<const xcb_client_message_event_t*>(event);
    // The mask removes the bit that marks events sent by another client. The format has to be 32
    // before data32 may be read.
    return (message->response_type & 0x7F) == XCB_CLIENT_MESSAGE && message->format == 32 &&
           message->data.data32[0] == closingAtom() && message->window != modal.effectiveWinId() &&
           modal.windowModality() == Qt::ApplicationModal;
}

} // namespace

std::optional<ButtonPress> readButtonPress(const char* event)
{
    // The input extension uses 4 for a button press as well, but in its own type field. Its events
    // come with 35 in the first byte.
    constexpr quint8 CorePress = 4, ExtensionEvent = 35, TypeBits = 0x7F;
    constexpr int CoreButtonAt = 1, CoreWindowAt = 12;
    constexpr int ExtensionTypeAt = 8, ExtensionButtonAt = 16, ExtensionWindowAt = 24;
    // Copying avoids reads through misaligned pointers. The first argument serves just to name the
    // type.
    const auto read = [event]<class T>(T value, int at) {
        std::memcpy(&value, event + at, sizeof value);
        return value;
    };
    const quint8 type = read(quint8(), 0) & TypeBits;
    if (type == CorePress)
        return ButtonPress{read(quint32(), CoreWindowAt), read(quint8(), CoreButtonAt)};
    if (type == ExtensionEvent && read(quint16(), ExtensionTypeAt) == CorePress)
        return ButtonPress{read(quint32(), ExtensionWindowAt), int(read(quint32(), ExtensionButtonAt))};
    return std::nullopt;
}

bool ModalKeyboard::nativeEventFilter(const QByteArray& eventType, void* message, long*)
{
    constexpr int untilFocusHasMoved = 50; // ms
    QWidget* blocking = QApplication::activeModalWidget();
    if (eventType != "xcb_generic_event_t" || !message || !blocking)
        return false;
    // Posted rather than sent, so that the key is handled after the filter has returned.
    if (closesAnother(*blocking, message))
        QApplication::postEvent(blocking, new QKeyEvent(QEvent::KeyPress, Qt::Key_Escape, Qt::NoModifier));
    if (!readButtonPress(static_cast<const char*>(message)))
        return false;
    QTimer::singleShot(untilFocusHasMoved, qApp, [] {
        // The modal widget is looked up again because the earlier one may have closed in the
        // meantime. An open popup keeps the keyboard.
        QWidget* modal = QApplication::activeModalWidget();
        if (modal && !QApplication::activePopupWidget())
            modal->activateWindow();
    });
    // The filter returns false on all its paths, so the toolkit still gets the event.
    return false;
}
