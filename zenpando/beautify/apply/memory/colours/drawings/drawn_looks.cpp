#include "zenpando/beautify/apply/memory/colours/drawings/drawn_looks.h"

#include "zenpando/beautify/apply/memory/colours/drawings/ways_around.h"
#include "zenpando/beautify/apply/memory/colours/kept_looks.h"
#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/slides/colours/ground_contrasts.h"
#include "zenpando/document/slides/colours/own_colors.h"
#include "zenpando/document/slides/slidegrounds.h"
#include "zenpando/document/slides/visible_shapes.h"
#include "zenpando/theme/colour/engine/fill_agents.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/contrast.h"
#include "host/drawing/elements.h"

#include <algorithm>
#include <cmath>

using namespace BEAUTIFYDOCUMENT;
using colored::Paint;
using colored::Thing;
using colored::Things;
using drawing::Fill;

namespace
{

// A strong yellow is nearly as light as white, and not lost on it, unless it is that of a lemon.
bool isSeenByHue(const std::vector<QRgb>& ground, QRgb color)
{
    constexpr float clearly = 0.15f, leastContrast = 1.15f;
    const QRgb below = ground[ground.size() / 2];
    return !takesLightWords(below) && isColored(color) && drawing::difference(color, below) >= clearly &&
           drawing::contrast(color, below) >= leastContrast;
}

// In its own hue, as far towards white or black as it must go to stand out so much, or at least to be seen. Where a
// ground of light and dark parts lets it do so nowhere, it stays. Below light words it rather gets darker, or no
// lighter than lets them be read, as long as it is seen.
drawing::Color shadeOn(const std::vector<QRgb>& ground, const drawing::Color& own, float wanted,
                       bool bearsLightWords = false)
{
    constexpr double step = 0.1, furthest = 0.8;
    constexpr float visible = 2;
    constexpr int calm = 128; // of 255
    const auto contrastOf = [&](const drawing::Color& color) {
        return contrastOnGround(ground, color.toRgb() | 0xFF000000);
    };
    if (ground.empty() || contrastOf(own) >= wanted)
        return own;
    const double away = isDarkColor(QColor(ground[ground.size() / 2])) && !bearsLightWords ? 1 : -1;
    const int vivid = std::max(calm, chromaOf(own.toRgb()));
    const auto bearsThem = [](const drawing::Color& color) {
        return drawing::contrast(color.toRgb() | 0xFF000000, 0xFFFFFFFF) >= drawing::readableContrast;
    };
    for (const double direction : {away, -away}) {
        drawing::Color clearest = own, bearing = own;
        for (double brightness = step; brightness <= furthest; brightness += step) {
            drawing::Color shade = own;
            shade.setBrightness(direction * brightness);
            if (const int chroma = chromaOf(shade.toRgb()); chroma > vivid) // a dark purple would turn neon
                shade.addTransform(drawing::ColorTransform::SaturationModulate, drawing::whole / chroma * vivid);
            if (!colored::keepsHue(shade.toRgb(), own.toRgb()))
                break;
            if (contrastOf(shade) >= wanted)
                return bearsLightWords && !bearsThem(shade) && contrastOf(bearing) >= visible ? bearing : shade;
            if (contrastOf(shade) > contrastOf(clearest))
                clearest = shade;
            if (bearsThem(shade))
                bearing = shade;
        }
        if (contrastOf(own) < visible && contrastOf(clearest) >= visible)
            return clearest;
    }
    return own;
}

// Of the page alone.
std::vector<QRgb> groundAt(const QRectF& frame, const SlideGrounds& page)
{
    constexpr int samples = 60;
    return page.colorsBehind(QPolygonF(frame.adjusted(-1, -1, 1, 1)), samples);
}

// A small key in which a page of another kind would show through: as it was seen on the former one.
std::optional<Fill> opaqueOf(const Paint& paint, const QRectF& frame, QRgb former, bool isOnDark)
{
    constexpr float hardly = 0.1f;
    constexpr double small = 48; // points
    if (std::max(frame.width(), frame.height()) > small)
        return {};
    const float clear = paint.fill.transparency();
    if (clear <= hardly || isDarkColor(QColor(former)) == isOnDark)
        return {};
    return Fill::solid(drawing::Color::fromRgb(blendOverBackground(clear, QColor(paint.color), QColor(former)).rgb()));
}

constexpr float barely = 1.05f, faintly = 1.2f; // contrasts

// Where the page is darker below one of several boxes, this is no reason to tell it from the others.
HRESULT makeAlike(const std::vector<Shape*>& boxes, const SlideGrounds& page)
{
    constexpr float seen = 1.5f;
    const auto votesFor = [&](const Shape* box) {
        return std::ranges::count_if(boxes, [&](const Shape* other) { return other->fill() == box->fill(); });
    };
    const Fill common = (*std::ranges::max_element(boxes, {}, votesFor))->fill();
    for (Shape* box : boxes) {
        if (box->fill() == common || common.kind() != drawing::FillType::Solid ||
            contrastOnGround(groundAt(box->frame(), page), common.color().toRgb() | 0xFF000000) < seen)
            continue;
        const OwnColors own(*box);
        theme_color::ShapeFillAgent(*box).setForeFill(common);
        if (const HRESULT code = own.note(); failed(code))
            return code;
    }
    return S_OK;
}

// The next fields of a board lie beside this one as much as those before it.
std::vector<Shape*> nextFields(const Shape& field, const DrawingShapes& leaves)
{
    constexpr double touching = 1; // points
    const QRectF own = field.frame(), close = own.adjusted(-touching, -touching, touching, touching);
    const auto isAsLarge = [&](const QRectF& other) {
        return std::abs(other.width() - own.width()) < touching && std::abs(other.height() - own.height()) < touching;
    };
    std::vector<Shape*> fields;
    for (auto leaf = std::next(std::ranges::find(leaves, &field.drawing())); leaf != leaves.end(); ++leaf) {
        Shape& other = (*leaf)->api();
        const QRectF frame = other.frame(), common = frame & own;
        if (other.fill() && isShown(other) && isAsLarge(frame) && frame.intersects(close) &&
            std::min(common.width(), common.height()) < touching)
            fields.push_back(&other);
    }
    return fields;
}

std::vector<QRgb> colorsAt(const QPolygonF& way, const SlideGrounds& below, const std::vector<Shape*>& beside)
{
    const std::vector<QRgb> colors = below.colorsAt(way);
    if (beside.empty())
        return colors;
    SlideGrounds all = below;
    for (Shape* shape : beside)
        all.add(*shape);
    return all.colorsAt(way);
}

} // namespace

bool colored::hasLightWords(const TextRuns& words, const drawing::SchemeColorInterpreter& theme)
{
    constexpr float light = 0.8f; // of luminance
    return std::ranges::any_of(words, [&](const TextRun& run) {
        return run.fill.kind() == drawing::FillType::Solid &&
               drawing::relativeLuminance(run.fill.color().toRgb(theme)) > light;
    });
}

bool colored::liesOn(const Thing& thing, const Thing& area)
{
    return &area != &thing && area.ground && area.frame.contains(thing.frame.center());
}

bool colored::keepsHue(QRgb shade, QRgb own)
{
    return !isColored(own) || 2 * chromaOf(shade) >= chromaOf(own);
}

bool colored::holds(const Thing& area, const Thing& part)
{
    return area.frame.adjusted(-1, -1, 1, 1).contains(part.frame.adjusted(0, 0, 1, 1));
}

bool colored::isBlack(QRgb color)
{
    constexpr double lightest = 0.15;
    return !isColored(color) && QColor(color).lightnessF() <= lightest;
}

QRectF colored::frameOf(const Things& heap)
{
    QRectF frame;
    for (const Thing* part : heap)
        frame |= part->frame.adjusted(0, 0, 1, 1);
    return frame;
}

std::optional<QRgb> colored::cardBelow(const Shape& shape, const DrawingShapes& leaves,
                                       const drawing::SchemeColorInterpreter& theme)
{
    std::optional<QRgb> color;
    for (const drawing::AbstractShape* leaf : leaves) {
        if (&leaf->api() == &shape)
            break;
        if (const Fill fill = leaf->api().fill(); fill.kind() == drawing::FillType::Solid && fill.transparency() <= 0 &&
                                                  leaf->api().frame().adjusted(-1, -1, 1, 1).contains(shape.frame()))
            color = fill.color().toRgb(theme) | 0xFF000000;
    }
    return color;
}

bool colored::areAsLarge(const Things& heap, const Things& other)
{
    constexpr double alike = 0.1;
    const QSizeF size = frameOf(heap).size();
    const QSizeF difference = frameOf(other).size() - size;
    return std::abs(difference.width()) <= alike * size.width() &&
           std::abs(difference.height()) <= alike * size.height();
}

static float contrastToCard(const Thing& part, const Things& drawn)
{
    const Thing* card = nullptr;
    const auto sizeOf = [](const Thing& one) { return one.frame.width() * one.frame.height(); };
    for (const Thing* other : drawn)
        if (other != &part && other->ground && colored::holds(*other, part) && !colored::holds(part, *other) &&
            (!card || sizeOf(*other) < sizeOf(*card)))
            card = other;
    return card && part.ground ? drawing::contrast(part.ground->color, card->ground->color) : 0;
}

// The arms of a person are as easy to see as the trunk from which they go on.
static std::map<const Thing*, double> areasInOneColor(const Things& drawn)
{
    Things filled;
    std::ranges::copy_if(drawn, std::back_inserter(filled), [](const Thing* part) { return part->ground.has_value(); });
    std::map<const Thing*, double> areas;
    for (const Things& heap : colored::heapsOf(filled, [](const Thing&one, const Thing&other) {
             return one.ground->color == other.ground->color && one.frame.intersects(other.frame);
         })) {
        double area = 0;
        for (const Thing* part : heap)
            area += part->frame.width() * part->frame.height();
        for (const Thing* part : heap)
            areas[part] = area;
    }
    return areas;
}

DrawnLooks::DrawnLooks(const Things& drawn, const Things& bands, const SlideGrounds& page)
{
    std::map<const Thing*, double> areas = areasInOneColor(drawn);
    for (const Thing* part : drawn) {
        const bool isBand = std::ranges::find(bands, part) != bands.end();
        const std::vector<QRgb> ground = isBand ? std::vector<QRgb>() : groundAt(part->frame, page);
        const std::optional<Paint>& line = part->ground ? part->line : part->stroke;
        const std::optional<Paint>& main = part->ground ? part->ground : line;
        m_parts.insert({part->place.first,
                        {part->ground, line, part->ground ? colored::lookOf(*part).words : TextRuns(),
                         ground.empty() || !main ? 0 : contrastOnGround(ground, main->color),
                         ground.empty() ? 0 : ground[ground.size() / 2], !part->text.trimmed().isEmpty(),
                         std::ranges::count_if(
                             drawn, [&](const Thing* other) { return other != part && colored::holds(*part, *other); }),
                         contrastToCard(*part, drawn), areas[part]}});
    }
}

// By now; one that belongs to a picture has stayed pale.
std::set<int> DrawnLooks::darkenedOnes(const DrawingShapes& leaves, _Slide& slide) const
{
    const drawing::SchemeColorInterpreter theme = slide.themeAgent().interpreter();
    const bool isOnDark = isPageDark(slide);
    std::set<int> ofPage;
    for (const drawing::AbstractShape* leaf : leaves) {
        const auto part = m_ofPage.contains(leaf->id()) ? m_parts.find(leaf->id()) : m_parts.end();
        const Fill fill = leaf->api().fill();
        if (part != m_parts.end() && fill.kind() == drawing::FillType::Solid &&
            isDarkColor(QColor(fill.color().toRgb(theme))) && (isOnDark || !colored::isBlack(part->second.fill->color)))
            ofPage.insert(leaf->id());
    }
    return ofPage;
}

void DrawnLooks::bringBack(const DrawingShapes& leaves, const std::set<int>& ofPage) const
{
    for (const drawing::AbstractShape* leaf : leaves) {
        const auto part = m_parts.find(leaf->id());
        if (part == m_parts.end() || ofPage.contains(leaf->id()))
            continue;
        theme_color::ShapeFillAgent agent(leaf->api());
        if (part->second.fill)
            agent.setForeFill(colored::fixed(*part->second.fill));
        if (part->second.line)
            agent.setOutline(colored::fixed(*part->second.line));
        if (!part->second.words.empty())
            agent.setTextFills(part->second.words);
    }
}

HRESULT DrawnLooks::keep(_Slide& slide) const
{
    if (m_parts.empty())
        return S_OK;
    const DrawingShapes leaves = collectSlideShapes(slide.shapes(), Collect::Leaves);
    const drawing::SchemeColorInterpreter theme = slide.themeAgent().interpreter();
    const std::set<int> ofPage = darkenedOnes(leaves, slide);
    bringBack(leaves, ofPage);
    SlideGrounds page(slide, SlideGrounds::PageAlone), below(slide, SlideGrounds::PageAlone);
    for (const drawing::AbstractShape* leaf : leaves)
        if (ofPage.contains(leaf->id()))
            page.add(leaf->api());
    std::vector<Part> onOthers;
    std::map<QRgb, Fill> shades; // by the former colours
    std::map<QRgb, std::vector<Shape*>> boxes;
    Changes present;
    for (const drawing::AbstractShape* leaf : leaves) {
        Shape& shape = leaf->api();
        const auto own = m_parts.find(leaf->id());
        if (own != m_parts.end() && own->second.contrast > 0 && !ofPage.contains(leaf->id())) {
            Part part{&shape, &own->second, {}, {}};
            const bool bordersOn = bordersOnPage(part, page, below, leaves, shades, present);
            if (!bordersOn || !part.others.empty())
                part.card = colored::cardBelow(shape, leaves, theme);
            const bool isOpen = bordersOn && !hasSunk(part);
            const std::optional<Fill> opaque =
                part.isOnPageAlone && own->second.fill
                    ? opaqueOf(*own->second.fill, shape.frame(), own->second.page, isPageDark(slide))
                    : std::nullopt;
            if (opaque)
                theme_color::ShapeFillAgent(shape).setForeFill(*opaque);
            else if (!isOpen)
                onOthers.push_back(std::move(part));
            else if (const HRESULT code = keepInSight(part, page, theme); failed(code))
                return code;
            else if (const auto& fill = own->second.fill; fill && shape.fill() != colored::fixed(*fill))
                shades.emplace(fill->color, shape.fill());
            if (isOpen && !opaque && own->second.fill && own->second.bearsWords)
                boxes[own->second.fill->color].push_back(&shape);
        }
        if (isShown(shape) && (shape.fill() || leaf->isPicture())) { // many lines may meet in a dot
            below.add(shape);
            if (own != m_parts.end() && own->second.fill && shape.fill().kind() == drawing::FillType::Solid)
                present.push_back(
                    {own->second.fill->color, shape.fill().color().toRgb(theme) | 0xFF000000, seenFrame(shape)});
        }
    }
    for (const auto& [former, equal] : boxes)
        if (const HRESULT code = makeAlike(equal, page); failed(code))
            return code;
    return share(shades, onOthers);
}

// Or on others in its colour that do: a cloud is one of many rounds.
bool DrawnLooks::bordersOnPage(Part& part, const SlideGrounds& page, const SlideGrounds& below,
                               const DrawingShapes& leaves, const std::map<QRgb, Fill>& shades, const Changes& changes)
{
    constexpr double rim = 3; // points
    const double least = part.look->fill ? 0.25 : 0.1;
    if (!part.shape->drawing().geometry())
        return true;
    const QPolygonF way = colored::wayAround(part.shape->drawing(), rim);
    const std::vector<QRgb> bare = page.colorsAt(way), present = colorsAt(way, below, nextFields(*part.shape, leaves));
    const QRgb own = (part.look->fill ? part.look->fill : part.look->line)->color;
    const auto shade = shades.find(own);
    const QRgb ofOthers = shade == shades.end() ? own : shade->second.color().toRgb() | 0xFF000000;
    const auto areSame = [](QRgb one, QRgb other) { return differenceBetween(one, other) <= colored::same; };
    // A dark head on a body that has taken the shade of the legs.
    const auto isOfAnother = [&](QRgb color, const QPointF& place) {
        bool isFound = false;
        for (const Change& change : changes)
            if (areSame(change.present, color) && change.frame.contains(place)) {
                if (areSame(change.former, own))
                    return false;
                isFound = true;
            }
        return isFound;
    };
    double open = 0;
    for (size_t i = 0; i < bare.size(); ++i)
        if (present[i] == bare[i])
            ++open;
        else if (!areSame(present[i], own) && (!areSame(present[i], ofOthers) || isOfAnother(present[i], way[int(i)])))
            part.others.push_back(present[i]);
    part.isOnPageAlone = open == double(bare.size());
    return part.others.empty() || open >= least * (open + double(part.others.size()));
}

bool DrawnLooks::isOfFills(QRgb color) const
{
    return std::ranges::any_of(m_parts, [&](const auto& part) {
        return part.second.fill && differenceBetween(part.second.fill->color, color) <= colored::same;
    });
}

// Into a card that has got a new colour, as red dots on an arrow that has turned purple.
bool DrawnLooks::hasSunk(const Part& part) const
{
    constexpr float visible = 2, lost = 1.2f, dim = 1.5f, nearHue = 0.2f;
    if (!part.look->fill || !part.card || part.look->contrast < visible || isOfFills(*part.card))
        return false;
    const QRgb own = part.look->fill->color;
    const float onCard = drawing::contrast(*part.card, own);
    return (part.look->onCard == 0 || onCard < part.look->onCard) && !isSeenByHue({*part.card}, own) &&
           (contrastOnGround({*part.card}, own) < lost ||
            (onCard < dim && drawing::difference(*part.card, own) < nearHue));
}

// What was in one colour stays so, as a key and the place on the plan that it explains. A dark strip on a card that has
// turned dark with the page takes a shade in which it is seen; on others that have kept their colours it looks as ever.
HRESULT DrawnLooks::share(const std::map<QRgb, Fill>& shades, const std::vector<Part>& parts) const
{
    constexpr float visible = 2, clearly = 2.5f;
    for (const Part& part : parts) {
        if (!part.look->fill)
            continue;
        const auto shade = shades.find(part.look->fill->color);
        const drawing::Color own = colored::fixed(*part.look->fill).color();
        const bool isLost = shade == shades.end() && hasSunk(part);
        if (!isLost && (shade == shades.end() ||
                        contrastOnGround(part.others, shade->second.color().toRgb() | 0xFF000000) < visible))
            continue;
        const OwnColors former(*part.shape);
        const float wanted = part.look->onCard == 0 ? clearly : std::clamp(part.look->onCard, faintly, clearly);
        theme_color::ShapeFillAgent(*part.shape)
            .setForeFill(isLost ? Fill::solid(shadeOn({*part.card}, own, wanted)) : shade->second);
        if (const HRESULT code = former.note(); failed(code))
            return code;
    }
    return S_OK;
}

// To be seen as well as before.
float DrawnLooks::neededContrast(const Part& part, bool isOnDark) const
{
    const Shape& shape = *part.shape;
    const Look& look = *part.look;
    const QSizeF page = shape.page().size();
    // What bears words or other things is seen by these, and a large area by its size. Cream would turn into mustard,
    // and black into slate.
    constexpr ptrdiff_t several = 3;
    constexpr double large = 0.03; // of the page
    const bool isSeenAnyway = look.fill && (isOnDark ? look.bornThings >= several && !isColored(look.fill->color)
                                                     : look.bearsWords || look.bornThings >= several ||
                                                           look.area >= large * page.width() * page.height());
    // An arrow has the colour of the boxes between which it stands; on a dark page it would be dim.
    const bool isThinAlone = !look.fill && visible::hasThinLine(shape) && (isOnDark || !isOfFills(look.line->color));
    // A support or a weight in dark grey on the bare page was as strong as letters, too.
    constexpr float strong = 4.5f;
    const bool isStrongGrey = isOnDark && look.fill && !isColored(look.fill->color) && !look.bearsWords &&
                              part.isOnPageAlone && look.contrast >= strong;
    if (isSeenAnyway)
        return isOnDark ? barely : faintly;
    // A white pillow or a cloud would be a dark one.
    constexpr float pale = 1.5f;
    constexpr double white = 0.97;
    if (!isOnDark && look.fill && QColor(look.fill->color).lightnessF() >= white)
        return pale;
    return isThinAlone || isStrongGrey ? strong : 2.5f;
}

HRESULT DrawnLooks::keepInSight(const Part& part, const SlideGrounds& page,
                                const drawing::SchemeColorInterpreter& theme) const
{
    Shape& shape = *part.shape;
    const Look& look = *part.look;
    constexpr float faint = 1.5f, visible = 2;
    constexpr size_t few = 25; // places on its edge
    const OwnColors own(shape);
    const std::vector<QRgb> ground = groundAt(shape.frame(), page);
    if (ground.empty()) // beside the page
        return S_OK;
    const bool isOnDark = takesLightWords(ground[ground.size() / 2]);
    const float clearly = neededContrast(part, isOnDark);
    // A white sheet on a pale page has been told by its edge, and the dark mouth of a jug is by its thick rim.
    const bool hasEdge = look.fill && look.line && (look.contrast < faint || !visible::hasThinLine(shape)) &&
                         contrastOnGround(ground, look.line->color) >= visible;
    // White teeth on a white page would turn into a dull grey, and a light edge is enough for them.
    const std::optional<Paint> edge =
        shape.line().isVisible() ? colored::paintOf(shape.line().fill(), theme, 0) : std::nullopt;
    const bool isWhiteWithEdge = !isOnDark && look.fill && edge && !isColored(look.fill->color) &&
                                 contrastOnGround(ground, look.fill->color) < faintly &&
                                 contrastOnGround(ground, edge->color) >= faint;
    // A black arrow is as strong as letters, and any grey would be weaker than these.
    const drawing::Color letters = drawing::Color::fromRgb(drawing::Color(drawing::Color::Text1).toRgb(theme));
    const bool isBlackArrow = look.fill ? isBlockArrow(shape) && colored::isBlack(look.fill->color)
                                        : visible::hasThinLine(shape) && colored::isBlack(look.line->color);
    const bool isLikeLetters =
        isBlackArrow && isOnDark && contrastOnGround(ground, letters.toRgb() | 0xFF000000) >= clearly;
    // The pale wings of a bee would turn dark rather than paler.
    const auto isPaler = [](QRgb color, QRgb below) {
        return drawing::relativeLuminance(color) > drawing::relativeLuminance(below);
    };
    const bool bearsLightWords = look.fill && colored::hasLightWords(look.words, theme);
    const auto shadeOf = [&](const Paint& paint) {
        const bool staysPaler = look.fill && !isOnDark && isPaler(paint.color, look.page) &&
                                isPaler(paint.color, ground[ground.size() / 2]);
        const float tolerance = staysPaler ? 0.75f : 0.85f;
        constexpr float melted = 1.03f; // snow on a page that has become as white
        const float present = contrastOnGround(ground, paint.color);
        const bool isSeen = look.contrast < barely || hasEdge || isWhiteWithEdge ||
                            (look.fill && isSeenByHue(ground, paint.color)) ||
                            (present >= melted && present >= std::min(tolerance * look.contrast, clearly));
        const auto awayFromPage = [&] {
            const float wanted = std::clamp(look.contrast, std::min(faintly, clearly), clearly);
            const auto isClear = [&](QRgb color) {
                return look.fill ? drawing::contrast(color, ground[ground.size() / 2]) >= faint
                                 : contrastOnGround(ground, color) >= wanted;
            };
            const auto findAmber = look.fill ? nearestAmber : amberFor;
            const auto amber =
                isOnDark || (!look.fill && !part.others.empty()) ? std::nullopt : findAmber(paint.color, isClear);
            if (amber)
                return drawing::Color::fromRgb(*amber);
            return isLikeLetters ? letters : shadeOn(ground, colored::fixed(paint).color(), wanted, bearsLightWords);
        };
        const drawing::Color shade = isSeen ? colored::fixed(paint).color() : awayFromPage();
        const bool isMostlyOnOthers = 2 * part.others.size() >= colored::placesOnWay;
        const float apart = contrastOnGround(ground, paint.color) < faintly && !isMostlyOnOthers ? faintly : faint;
        const bool joinsOthers = part.others.size() >= few && contrastOnGround(part.others, paint.color) >= faint &&
                                 contrastOnGround(part.others, shade.toRgb() | 0xFF000000) < apart;
        return joinsOthers ? colored::fixed(paint) : Fill::solid(shade);
    };
    theme_color::ShapeFillAgent agent(shape);
    if (look.fill)
        agent.setForeFill(shadeOf(*look.fill));
    else
        agent.setOutline(shadeOf(*look.line));
    return own.note();
}
