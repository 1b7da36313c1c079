/*
 * Notes which forms of a slide stand out by their fill, and gives them a new shade if they have
 * sunk into their surroundings after a change of colours. Both passes measure through formsOf,
 * which compares each form with what was drawn before it. The constructor must run before the
 * change and keep after it, since the ids of the shapes are the link between them. Forms that
 * shared a former and a present colour are judged and recoloured together.
 */
#include "zenpando/beautify/apply/memory/colours/drawings/strong_forms.h"

#include "zenpando/beautify/apply/memory/colours/drawings/drawn_looks.h"
#include "zenpando/beautify/apply/memory/colours/drawings/ways_around.h"
#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/slides/colours/ground_contrasts.h"
#include "zenpando/document/slides/colours/own_colors.h"
#include "zenpando/document/slides/slidegrounds.h"
#include "zenpando/theme/colour/engine/fill_agents.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/contrast.h"

#include <algorithm>
#include <optional>
#include <utility>
#include <vector>

using namespace BEAUTIFYDOCUMENT;
using drawing::Color;
using drawing::Fill;
using drawing::FillType;

namespace
{

struct Form {
    Shape* shape;
    // This is the colour as it is set, from which a new shade starts, while the next one is
    // resolved through the theme and made opaque for comparing.
    Color fill;
    QRgb color;
    QRgb around; // by the middle of its contrasts

    float contrast() const { return drawing::contrast(color, around); }
    bool isDarker() const { return drawing::relativeLuminance(color) < drawing::relativeLuminance(around); }
};

// A large one is seen by its size.
bool mayBeForm(const drawing::AbstractShape& leaf)
{
    constexpr double largest = 0.1; // of the page
    const Shape& shape = leaf.api();
    return !leaf.isPicture() && !shape.isPlaceholder() && isShown(shape) && leaf.geometry() &&
           shape.fill().kind() == FillType::Solid && shape.fill().transparency() <= 0 &&
           visible::shareOfPage(shape) <= largest;
}

std::vector<Form> formsOf(_Slide& slide)
{
    constexpr double beside = 3; // points
    const drawing::SchemeColorInterpreter theme = slide.themeAgent().interpreter();
    // The grounds are filled as the loop goes on: a shape is added after it has been measured, so
    // it is not compared with itself or with what comes later.
    SlideGrounds grounds(slide, SlideGrounds::PageAlone);
    std::vector<Form> forms;
    for (drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves)) {
        Shape& shape = leaf->api();
        if (mayBeForm(*leaf)) {
            const Color fill = shape.fill().color();
            const QRgb color = fill.toRgb(theme) | 0xFF000000;
            std::vector<QRgb> around = grounds.colorsAt(colored::wayAround(*leaf, beside));
            // Of 100 places the one with the 51st lowest contrast counts, so a neighbour that
            // touches a small part of the way does not decide. Without places the middle is the
            // end, which is not read.
            const auto middle = around.begin() + long(around.size() / 2);
            std::ranges::nth_element(around, middle, {}, [&](QRgb one) { return drawing::contrast(color, one); });
            if (!around.empty())
                forms.push_back({&shape, fill, color, *middle});
        }
        // Pictures and large panels are no forms themselves, but they are the ground for what
        // follows.
        if (isShown(shape) && (shape.fill() || leaf->isPicture()))
            grounds.add(shape);
    }
    return forms;
}

bool isSeenByEdge(const Form& form)
{
    constexpr float seen = 1.8f;
    const std::optional<Fill> edge = form.shape->line().isVisible() ? form.shape->line().fill() : std::nullopt;
    const drawing::SchemeColorInterpreter theme = form.shape->page().themeAgent().interpreter();
    return edge && edge->kind() == FillType::Solid &&
           drawing::contrast(edge->color().toRgb(theme) | 0xFF000000, form.around) >= seen;
}

// A strong yellow is seen on white, but not if it is as small as a blade of grass.
bool hasSunk(const Form& form)
{
    // Where the ground takes light words, forms of any size have sunk below 1.8. Elsewhere the
    // shorter side must also be small, at most 19.2 points on a page 960 wide, and the limit is
    // 1.5.
    constexpr float dim = 1.8f, pale = 1.5f;
    constexpr double small = 0.02; // of the page's width
    const QRectF frame = form.shape->frame();
    const bool isSmall = std::min(frame.width(), frame.height()) <= small * form.shape->page().size().width();
    return (takesLightWords(form.around) ? form.contrast() < dim : isSmall && form.contrast() < pale) &&
           !isSeenByEdge(form);
}

// White signs on a dark disc are white again where they have turned with the page.
std::optional<Color> shadeSeenOn(QRgb around, const Form& form, QRgb former)
{
    constexpr double step = 0.05, most = 0.6;
    constexpr float seen = 2;
    if (drawing::contrast(former, around) >= drawing::visibleContrast)
        return Color::fromRgb(former);
    // If the former colour does not do, the present one gets lighter or darker step by step,
    // counted from the brightness it has. The first shade with a contrast of 2 is taken, and none
    // if 0.6 of change is not enough.
    const drawing::SchemeColorInterpreter theme = form.shape->page().themeAgent().interpreter();
    const double away = takesLightWords(around) ? step : -step;
    for (double change = away; std::abs(change) <= most; change += away) {
        Color shade = form.fill;
        shade.setBrightness(std::clamp(form.fill.brightness() + change, -1.0, 1.0));
        if (drawing::contrast(shade.toRgb(theme) | 0xFF000000, around) >= seen)
            return shade;
    }
    return {};
}

} // namespace

StrongForms::StrongForms(_Slide& slide)
{
    // Dark forms are noted where the ground takes no light words, and light ones where it does.
    for (const Form& form : formsOf(slide))
        if (form.contrast() >= drawing::readableContrast && form.isDarker() != takesLightWords(form.around))
            m_forms.emplace(form.shape->id(), form.color);
}

HRESULT StrongForms::keep(_Slide& slide) const
{
    if (m_forms.empty())
        return S_OK;
    std::map<std::pair<QRgb, QRgb>, std::vector<Form>> alike; // by their former and present colours
    for (const Form& form : formsOf(slide))
        if (const auto former = m_forms.find(form.shape->id()); former != m_forms.end())
            alike[{former->second, form.color}].push_back(form);
    for (const auto& [colors, forms] : alike) {
        const auto sunk = std::ranges::find_if(forms, hasSunk);
        // More than half must have sunk: of four, two are too few and three suffice. If none has,
        // this also leaves before sunk, which is then the end, is read.
        if (2 * std::ranges::count_if(forms, hasSunk) <= std::ssize(forms)) // some squares of a board lie at its edge
            continue;
        // The first sunk form finds the shade for its whole group, so that all of them stay alike;
        // without a shade the group is left as it is.
        const std::optional<Color> shade = shadeSeenOn(sunk->around, *sunk, colors.first);
        for (const Form& form : shade ? forms : std::vector<Form>()) {
            const OwnColors own(*form.shape);
            theme_color::ShapeFillAgent(*form.shape).setForeFill(Fill::solid(*shade));
            // A failure ends the work at once, and the forms already recoloured stay so.
            if (const HRESULT code = own.note(); failed(code))
                return code;
        }
    }
    return S_OK;
}
