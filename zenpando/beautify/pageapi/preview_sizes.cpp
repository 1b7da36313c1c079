/*
 * Works out how large a preview picture may be: first the room that the screens offer, then the
 * slide's proportions fitted into that room. Neither function keeps state, so the room from one
 * can be handed to the other as it is. The room is never smaller than the view's own inset area,
 * and the fitted height always lands on a whole step.
 */
#include "zenpando/beautify/pageapi/preview_sizes.h"

#include "host/shell/widgets/skinned.h"

#include <QGuiApplication>
#include <QScreen>
#include <QWidget>

#include <algorithm>

namespace
{

constexpr int LongestSide = 1600;
constexpr int SizeStep = 16;
constexpr int Inset = 16;
constexpr int Tolerance = 3;
const QMargins WindowAroundView(291, 150, 16, 442);

// Cuts down to a multiple of 16: 700 gives 688, and 15 gives 0.
int wholeSteps(int length)
{
    return length / SizeStep * SizeStep;
}

bool fillsOnlyScreen(const QWidget& window, const QRect& available)
{
    // The top edge is not compared below: mapToGlobal starts under a title bar, so a window that
    // fills the screen may still begin lower.
    const QRect frame(window.mapToGlobal({}), window.size());
    return QGuiApplication::screens().size() == 1 && frame.left() == available.left() &&
           frame.right() == available.right() && frame.bottom() == available.bottom();
}

} // namespace

QSize largestPreviewRoom(const QWidget* view)
{
    QMargins margins(scaled(WindowAroundView.left()), scaled(WindowAroundView.top()), scaled(WindowAroundView.right()),
                     scaled(WindowAroundView.bottom()));
    QRect area;
    if (view) {
        const int inset = scaled(Inset);
        area = QRect(view->mapToGlobal({}), view->size()).adjusted(inset, inset, -inset - 1, -inset);
        const QRect available = view->screen()->availableGeometry();
        if (fillsOnlyScreen(*view->window(), available))
            return area.size();
        margins = {std::clamp(area.left() - available.left(), 0, margins.left()),
                   std::clamp(area.top() - available.top(), 0, margins.top()),
                   std::clamp(available.right() - area.right(), 0, margins.right()),
                   std::clamp(available.bottom() - area.bottom(), 0, margins.bottom())};
    }
    QSize largest(0, 0);
    for (const QScreen* screen : QGuiApplication::screens()) {
        const QRect room =
            screen->availableGeometry().adjusted(margins.left(), margins.top(), margins.right(), -margins.bottom());
        largest = largest.expandedTo(room.size());
    }
    // A difference below 3 pixels does not count: 1000 against 1002 stays 1000, against 1003 it
    // becomes 1003.
    const auto side = [](int own, int most) { return std::abs(own - most) < Tolerance ? own : std::max(own, most); };
    return {side(area.width(), largest.width()), side(area.height(), largest.height())};
}

QSize previewSizeInRoom(const QSizeF& slide, const QSize& room)
{
    const int width = wholeSteps(std::min(room.width(), LongestSide));
    const int height = wholeSteps(std::min(room.height(), LongestSide));
    if (slide.isEmpty() || width <= 0 || height <= 0)
        return {};
    const double across = width / slide.width();
    const double down = height / slide.height();
    if (down <= across)
        return {qRound(slide.width() * down), height};
    // For 1280 by 720 in 1000 by 700, the width 992 gives a height of 558, which is cut to 544;
    // the width follows as 992 * 544 / 558 = 967.
    const int exactHeight = qRound(slide.height() * across);
    const int steppedHeight = wholeSteps(exactHeight);
    // A height below one step ends as an empty size, which also keeps a zero exactHeight out of
    // the division.
    return steppedHeight == 0 ? QSize() : QSize(qRound(double(width) * steppedHeight / exactHeight), steppedHeight);
}
