/*
 * Puts a style onto a text box in a chain of steps that stops at the first failure. The
 * constructor notes how the box looks before anything changes; run then removes the old
 * accessories, copies the style's shapes to the slide, brings text and shapes together and hands
 * the result back to the box. The steps share m_style, m_marks and m_box, so their order counts:
 * up to replaceWith the box still has its old words, which takeText, hasFilledGaps and
 * keepReadable read. Contrast on the style's own ground, animation and tags follow on the finished
 * box.
 */
#include "zenpando/textbox/styles/stylerun.h"

#include "host/animation/timeline.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/elements.h"
#include "host/text/textlayout.h"
#include "host/text/textstyle.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/slides/readable_texts.h"
#include "zenpando/textbox/styles/ground_color.h"
#include "zenpando/textbox/styles/style_text.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace
{

QStringList paragraphsOf(const Shape& box)
{
    return box.textFrame().textRange().text().split('\r');
}

// Numbers count from 0 and include the blank paragraphs: "a", "", "b" gives 0 and 2.
std::vector<int> numbersWithWords(const QStringList& paragraphs)
{
    std::vector<int> numbers;
    for (int number = 0; number < paragraphs.size(); ++number)
        if (!paragraphs[number].trimmed().isEmpty())
            numbers.push_back(number);
    return numbers;
}

// Of the paragraphs with words. None when some were parted or joined; typed bullets may have gone.
std::vector<int> formerNumbers(const QStringList& former, const QStringList& present)
{
    const std::vector<int> before = numbersWithWords(former);
    const std::vector<int> now = numbersWithWords(present);
    // An old "- Milk" ends with the new "Milk", so a lost bullet still counts as the same
    // paragraph. The numbers handed back are those of the old text.
    const auto isSame = [&](int one, int other) { return former[one].trimmed().endsWith(present[other].trimmed()); };
    return std::equal(before.begin(), before.end(), now.begin(), now.end(), isSame) ? before : std::vector<int>();
}

drawing::Color colorOf(const drawing::Fill& fill)
{
    // A gradient is judged by its first stop alone.
    const QVector<drawing::GradientStop> stops = fill.stops();
    return stops.isEmpty() ? fill.color() : stops[0].color;
}

drawing::Color colorOf(const Shape& box)
{
    return colorOf(box.drawing().textBody()->runProperties(0).fill());
}

// Empty where it comes from the layout.
QString givenColorOf(const Shape& box)
{
    const Shape* place = box.placeholderSource();
    const drawing::Color color = colorOf(box);
    if (place && place->drawing().textBody() && colorOf(*place) == color)
        return {};
    // Kept as XML text, which keepReadable parses back into a colour.
    pugi::xml_document document;
    color.appendTo(document);
    return QString::fromUtf8(drawing::textOf(document.first_child()));
}

// Does a style bring what lies behind the words?
bool hasGround(const Shape& box, const ShapeList& accessories)
{
    constexpr double most = 0.6; // of the text's frame
    const QRectF text = box.frame();
    const auto liesBehind = [&](const Shape* shape) {
        // Frames that don't meet have an empty intersection, so the area below is 0. For a text of
        // 100 by 50 a shape must cover more than 3000 of the 5000.
        const QRectF common = shape->frame() & text;
        const drawing::Fill fill = shape->fill();
        return fill && fill.transparency() < 0.5 &&
               common.width() * common.height() > most * text.width() * text.height();
    };
    // A group may have no fill itself while one of its members lies behind the words.
    const auto holdsGround = [&](const Shape* shape) {
        const ShapeRange members = shape->groupItems();
        return liesBehind(shape) || std::any_of(members.begin(), members.end(), liesBehind);
    };
    return box.fill() || std::any_of(accessories.begin(), accessories.end(), holdsGround);
}

} // namespace

// The steps are functions, so each sees the state that the ones before it left, and none runs
// after a failure.
HRESULT StyleRun::firstFailure(std::initializer_list<std::function<HRESULT()>> steps)
{
    for (const auto& step : steps)
        if (const HRESULT code = step(); failed(code))
            return code;
    return S_OK;
}

// Members are initialised in the order of their declaration, and some need earlier ones: m_ground
// reads m_place, m_titleColor reads m_hadGround. All this must be read before run removes the
// former accessories. The request is held by reference and has to outlive the run.
StyleRun::StyleRun(Shape& box, _Slide& slide, TemplateType type, const StyleRequest& request)
    : m_box(box)
    , m_slide(slide)
    , m_type(type)
    , m_formerType(templateTypeOf(box))
    , m_request(request)
    , m_place(box)
    , m_ground(groundColorBehind(slide, box, m_place.text))
    , m_hadGround(m_formerType != TemplateType::None && hasGround(box, accessoriesOf(box)))
    , m_titleColor(m_hadGround ? box.tags().value(StyleTag::titleColor) : givenColorOf(box))
    , m_size(request.fontSize > 0 ? request.fontSize : firstFontSize(box))
    , m_formerParagraphs(paragraphsOf(box))
{
}

HRESULT StyleRun::run(SlideBase& styleSlide)
{
    // With AiIcon2 the box keeps its own text, and iconsBesideOwnText has already removed main, so
    // nothing may touch main after procedure.
    return firstFailure({
        [&] { return removeStyleAccessories(m_box); },
        [&] { return copyStyleShapes(styleSlide, m_slide, m_request.guid, &m_style); },
        [&] { return procedure(); },
        [&] { return m_type == TemplateType::AiIcon2 ? S_OK : m_box.replaceWith(*m_style.main); },
        [&] { return m_type == TemplateType::AiIcon2 ? S_OK : m_style.main->remove(); },
        [&] { return groupAccessoryShapes(m_style, m_box, m_place, !hasItemMarks()); },
        [&] { return keepReadableOnOwnGround(); },
        [&] { return animateAgain(); },
        [&] { return stampStyledTextbox(); },
    });
}

HRESULT StyleRun::procedure()
{
    switch (m_type) {
    case TemplateType::AiIcon2:
        return iconsBesideOwnText();
    case TemplateType::AiIcon:
    case TemplateType::NumberIcon:
        return marksBesideItems();
    default:
        return textAndAccessories();
    }
}

HRESULT StyleRun::takeText()
{
    // The words run as they did, so that the style is measured in the right way.
    text::FrameStyle frame = words().frameStyle();
    frame.direction = m_box.drawing().textBody()->frameStyle().direction;
    const StyleTextRules rules{m_request.kind, m_size, hasItemMarks(), hadDividers()};
    const bool hasOwnGround = hasGround(main(), m_style.accessories);
    // Found out while the box still has its old lines; the placing of the list relies on it later.
    m_hasFilledGaps = hasItemMarks() && hasFilledGaps();
    // Marks need no empty lines between their points.
    const bool bringsAir = hasItemMarks() && !m_hasFilledGaps;
    // Where the style has its own ground, contrast waits for keepReadableOnOwnGround. Lines are
    // joined only if nothing stands in their gaps.
    return firstFailure({
        [&] { return words().setFrameStyle(frame); },
        [&] { return moveTextIntoTemplateShape(m_box, main(), m_request.ranges, rules); },
        [&] { return hasOwnGround ? S_OK : keepReadable(); },
        [&] { return bringsAir ? joinParagraphs(main()) : S_OK; },
        [&] { return m_type == TemplateType::Icon ? separateParagraphs(main()) : S_OK; },
    });
}

// People leave lines free for a picture or a diagram.
bool StyleRun::hasFilledGaps() const
{
    const text::TextBody& body = *m_box.drawing().textBody();
    // The style's shapes are on the slide already and are no content of the user's, so isTaken is
    // told about them.
    ShapeList added = m_style.accessories;
    added.push_back(&main());
    // The first and last paragraphs are left out, as a gap lies between others: of five, numbers 1
    // to 3 are looked at.
    for (int number = 1; number + 1 < body.paragraphCount(); ++number) {
        const text::TextSpan paragraph = body.paragraph(number);
        if (!body.text(paragraph.start, paragraph.length).trimmed().isEmpty() ||
            (hadDividers() && isSeparator(body, number)))
            continue;
        // The layout measures in twips from the top of the box: 300 twips are 15 points further
        // down the slide.
        const QRectF line = body.layout().rectangle(paragraph.start, 1);
        // What begins beyond the middle stands beside the words.
        const QRectF gap(m_place.text.left(), m_box.top() + line.top() / twipsPerPoint, m_place.text.width() / 2,
                         std::max(1.0, line.height() / twipsPerPoint));
        if (isTaken(m_box, gap, added))
            return true;
    }
    return false;
}

// Without a ground of the style's own, the words stand on what was there before. There a title keeps the user's colour
// or takes the deck's for titles, and all texts are at least readable.
HRESULT StyleRun::keepReadable()
{
    const drawing::SchemeColorInterpreter& theme = m_slide.themeAgent().interpreter();
    // With an unknown ground any colour passes.
    const auto isReadable = [&](const drawing::Color& color) {
        return !m_ground.isValid() || !isTextColorTooClose(QColor(color.toRgb(theme)), m_ground);
    };
    drawing::Fill fill = words().runProperties(0).fill();
    QVector<drawing::GradientStop> stops = fill.stops();
    const drawing::Color now = colorOf(fill);
    const drawing::Color own = colorOf(m_box);
    drawing::Color wanted = own;
    // Otherwise the user's own colour stays: for a title that had no styled ground, and for other
    // texts when the ground is unknown.
    if (m_hadGround || (!isTitle(m_request.kind) && m_ground.isValid())) {
        std::vector<drawing::Color> choices{now, own, drawing::Color(drawing::Color::Background1)};
        // The colour was chosen for a ground that has gone. The title's place on the layout still knows the deck's.
        const Shape* place = isTitle(m_request.kind) ? m_box.placeholderSource() : nullptr;
        if (place && place->drawing().textBody())
            choices.insert(choices.begin(), {colorOf(*place), own});
        pugi::xml_document former;
        // Inserted last, so it is tried first. A title that loses its ground tries the tagged
        // colour, the layout's, its own, the style's and then Background1; other texts begin with
        // the style's.
        if (isTitle(m_request.kind) && former.load_string(m_titleColor.toUtf8().constData()))
            choices.insert(choices.begin(), drawing::Color::fromElement(former.first_child()));
        const auto found = std::find_if(choices.begin(), choices.end(), isReadable);
        // If none is readable, the last choice, Background1, is taken.
        wanted = found == choices.end() ? choices.back() : *found;
    }
    if (wanted == now)
        return S_OK;
    const Font font = main().textFrame().textRange().font();
    if (fill.kind() != drawing::FillType::Gradient)
        return Font(font).setColor(wanted);
    // Each stop takes the new colour but keeps its transparency, read before the assignment
    // replaces it. A fade from 0 to 0.8 thus remains a fade.
    for (drawing::GradientStop& stop : stops) {
        const double transparency = stop.color.transparency();
        stop.color = wanted;
        stop.color.setTransparency(transparency);
    }
    fill.setStops(stops);
    return Font(font).setFill(fill);
}

// A style's colours belong to its own ground, which may be pale in this deck, or see-through over a dark page.
HRESULT StyleRun::keepReadableOnOwnGround()
{
    for (Shape* mark : m_marks) // its digit is a hole in it
        if (const HRESULT code =
                m_ground.isValid() ? keepMarkVisible(*mark, m_ground, m_slide.themeAgent().interpreter()) : S_OK;
            failed(code))
            return code;
    // The box joins the marks only when it has a ground, the case in which takeText leaves
    // keepReadable out.
    ShapeList texts = m_marks;
    if (hasGround(m_box, m_style.accessories))
        texts.push_back(&m_box);
    return texts.empty() ? S_OK : keepNewTextsReadable(m_slide, ShapeRange(texts));
}

// In the show each point still comes by itself, and what stands beside it comes along.
HRESULT StyleRun::animateAgain()
{
    const QStringList paragraphs = paragraphsOf(m_box);
    // Without accessories and with unchanged paragraphs there is nothing to renew.
    if ((m_style.accessories.empty() && paragraphs == m_formerParagraphs) || !AllowAddAnimation(m_box))
        return S_OK;
    // Marks go before other accessories, as there is one for each point. The list of numbers is
    // empty if old and new paragraphs don't match.
    return renewAnimation(m_box, m_marks.empty() ? m_style.accessories : m_marks,
                          formerNumbers(m_formerParagraphs, paragraphs));
}

HRESULT StyleRun::stampStyledTextbox()
{
    Tags& tags = m_box.tags();
    if (!m_request.templateId.isEmpty())
        tags.add(StyleTag::templateId, m_request.templateId);
    // The next run reads this tag back if the style has a ground, since the box then shows the
    // style's colour instead of the user's.
    if (isTitle(m_request.kind) && m_titleColor != tags.value(StyleTag::titleColor))
        tags.add(StyleTag::titleColor, m_titleColor);
    return tags.add(StyleTag::kind, QString::number(int(m_request.kind)));
}
