// The application's own "New Slide" in decks that carry their look on each slide by itself.
#include "zenpando/beautify/apply/layout/content_room.h"
#include "zenpando/beautify/newslide/neighbourlook.h"
#include "zenpando/beautify/newslide/neighbourtitle.h"
#include "zenpando/beautify/newslide/wordplaces.h"
#include "zenpando/core/zenpandobeautifytool.h"
#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/base/geometry.h"
#include "zenpando/document/base/steps.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/slides/readable/text_grounds.h"
#include "zenpando/document/slides/readable_texts.h"
#include "zenpando/document/slides/slidegrounds.h"

#include "host/document/placeholder.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/text/textframe.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace
{

// The neighbours' title may reach into the places that the layout has for texts.
HRESULT standClearOfTitle(_Slide& slide)
{
    constexpr double gap = 12;  // points
    constexpr double touch = 4; // by which frames may overlap
    const Shape* title = titlePlaceholderOf(slide.shapes());
    QRectF texts;
    for (const Shape* place : slide.shapes().range())
        if (place->isPlaceholder() && !place->isTitle())
            texts |= place->frame();
    if (!title || (texts & title->frame()).height() <= touch)
        return S_OK;
    QRectF room = texts;
    if (title->frame().center().y() < texts.center().y())
        room.setTop(title->frame().bottom() + gap);
    else
        room.setBottom(title->frame().top() - gap);
    PlacesInRoom moved;
    return room.isValid() ? fitPlacesIntoRoom(slide, rectPointsToTwips(room), &moved) : S_OK;
}

// Those that are typed into.
std::vector<Shape*> placesForWords(_Slide& slide)
{
    std::vector<Shape*> places = slide.shapes().range().shapes();
    std::erase_if(places, [](const Shape* shape) {
        const auto kind = PlaceholderKind(shape->placeholderKind());
        return !placeholder::isTitle(kind) && !placeholder::areAlike(kind, PlaceholderKind::Body);
    });
    return places;
}

HRESULT writeInto(const std::vector<Shape*>& places, int lines)
{
    for (Shape* place : places) {
        const QString prompt = placeholder::promptText(PlaceholderKind(place->placeholderKind()));
        const QStringList words = QVector<QString>(place->isTitle() ? std::min(lines, 1) : lines, prompt).toList();
        if (const HRESULT code = place->textFrame().textRange().setText(words.join('\r')); failed(code))
            return code;
    }
    return S_OK;
}

QRectF linesIn(const Shape& place)
{
    const TextRange words = place.textFrame().textRange();
    return {place.left(), words.boundTop(), place.width(), words.boundHeight()};
}

// Pale ones that can be read are a choice of the design.
bool isHardlyRead(const Shape& place, const SlideGrounds& grounds)
{
    constexpr float hardlyRead = 2.2f; // contrast
    constexpr int samples = 400;
    const std::vector<QRgb> ground = grounds.colorsBehind(linesIn(place), samples); // none beside the page
    const drawing::SchemeColorInterpreter theme = place.page().themeAgent().interpreter();
    return !ground.empty() &&
           readable::contrastOn(ground, place.textFrame().textRange().font().color().toRgb(theme)) < hardlyRead;
}

// Half on it and half beside it.
bool runsAlongEdgeOfBand(const Shape& place, const SlideGrounds& grounds)
{
    constexpr int visibly = 40; // of 255
    const QRectF lines = linesIn(place);
    const double part = lines.height() / 4;
    const std::optional<QColor> head = grounds.behind(lines.adjusted(0, 0, 0, -3 * part));
    const std::optional<QColor> foot = grounds.behind(lines.adjusted(0, 3 * part, 0, 0));
    return head && foot && differenceBetween(head->rgb(), foot->rgb()) > visibly;
}

// Empty places are judged by words in them: their colour, and whether they get lost on a band or a picture.
HRESULT settleWords(_Slide& slide)
{
    constexpr int fullPlace = 4; // lines
    const std::vector<Shape*> places = placesForWords(slide);
    HRESULT code = writeInto(places, fullPlace);
    if (succeeded(code))
        code = keepNewTextsReadable(slide, ShapeRange(places));
    if (failed(code))
        return code;
    const SlideGrounds grounds(slide);
    const bool getLost = std::ranges::any_of(places, [&](const Shape* place) {
        return isHardlyRead(*place, grounds) || (place->isTitle() && runsAlongEdgeOfBand(*place, grounds));
    });
    return getLost ? E_FAIL : writeInto(places, 0);
}

// Some layouts have words in the colour of their ground, as each slide brings its own. E_FAIL where there is nothing to
// mend.
HRESULT showHiddenWords(_Slide& slide)
{
    const std::vector<Shape*> places = placesForWords(slide);
    if (const HRESULT code = writeInto(places, 1); failed(code))
        return code;
    const SlideGrounds grounds(slide);
    std::vector<Shape*> hidden = places;
    std::erase_if(hidden, [&](const Shape* place) { return !isHardlyRead(*place, grounds); });
    const HRESULT code = hidden.empty() ? E_FAIL : keepNewTextsReadable(slide, ShapeRange(hidden));
    return failed(code) ? code : writeInto(places, 0);
}

std::vector<QRgb> shownBy(_Slide& slide)
{
    constexpr int samples = 4000; // so that a thin band is among them
    return SlideGrounds(slide).colorsBehind(QPolygonF(QRectF({}, slide.size())), samples);
}

bool lookAlike(const std::vector<QRgb>& one, const std::vector<QRgb>& other)
{
    constexpr int visibly = 6;         // of 255
    constexpr double leastPart = 0.01; // of the page
    size_t others = 0;
    for (size_t at = 0; at < std::min(one.size(), other.size()); ++at)
        others += differenceBetween(one[at], other[at]) > visibly;
    return double(others) < leastPart * double(one.size());
}

bool standsThere(const QRectF& one, const QRectF& other)
{
    constexpr double near = 8; // points
    return std::abs(one.left() - other.left()) < near && std::abs(one.center().y() - other.center().y()) < near;
}

// E_FAIL where it shows nothing new, or leaves no room for words.
HRESULT takeLook(_Slide& slide, const Neighbours& neighbours)
{
    const std::vector<QRgb> plain = shownBy(slide);
    Shape* title = titlePlaceholderOf(slide.shapes());
    const QRectF place = title ? title->frame() : QRectF();
    HRESULT code = title ? takeTitleOf(neighbours, *title, TellingTitles::Moved) : S_OK;
    if (succeeded(code))
        code = takeLookOf(neighbours, slide);
    if (succeeded(code) && lookAlike(plain, shownBy(slide)) && (!title || standsThere(place, title->frame())))
        code = E_FAIL;
    if (succeeded(code))
        code = standClearOfTitle(slide);
    return failed(code) ? code : settleWords(slide);
}

} // namespace

HRESULT ZenPandoInterface::afterAddSlide(_Slide& slide)
{
    _Presentation& presentation = slide.presentation();
    const Neighbours neighbours = neighboursOf(presentation, slide.index() - 1);
    const auto attempt = [&](const auto& edit) { // what fails leaves the slide as its layout has it
        return succeeded(inStep(presentation, Step::NewSlide, edit));
    };
    if (placesForWords(slide).empty())
        attempt([&] { return addPlacesForWords(neighbours, slide); });
    attempt([&] { return unfoldPlaces(slide); });
    if (!attempt([&] { return takeLook(slide, neighbours); }))
        attempt([&] { return showHiddenWords(slide); });
    return S_OK;
}
