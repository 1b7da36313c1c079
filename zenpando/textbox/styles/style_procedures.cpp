#include "zenpando/textbox/styles/style_procedures.h"

#include "host/animation/timeline.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textbody.h"
#include "host/text/textlayout.h"
#include "host/text/textstyle.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/color_contrast.h"
#include "zenpando/textbox/styles/ground_color.h"
#include "zenpando/textbox/styles/style_text.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace
{

constexpr double twipsPerPoint = 20;
constexpr double spareForOtherFonts = 0.1; // where a deck's font is missing, another one may set its words wider

HRESULT firstFailure(std::initializer_list<std::function<HRESULT()>> steps)
{
    for (const auto& step : steps)
        if (const HRESULT code = step(); failed(code))
            return code;
    return S_OK;
}

class StyleRun
{
public:
    StyleRun(Shape& box, _Slide& slide, TemplateType type, const StyleRequest& request)
        : m_box(box)
        , m_slide(slide)
        , m_type(type)
        , m_formerType(templateTypeOf(box))
        , m_request(request)
        , m_place(box)
        , m_ground(groundColorBehind(box, m_place.text))
        , m_size(request.fontSize > 0 ? request.fontSize : firstFontSize(box))
        , m_formerParagraphs(paragraphsOf(box))
    {
    }

    HRESULT run(SlideBase& styleSlide)
    {
        return firstFailure({
            [&] { return removeStyleAccessories(m_box); },
            [&] { return copyStyleShapes(styleSlide, m_slide, m_request.guid, &m_style); },
            [&] { return procedure(); },
            [&] { return m_type == TemplateType::AiIcon2 ? S_OK : m_box.replaceWith(*m_style.main); },
            [&] { return m_type == TemplateType::AiIcon2 ? S_OK : m_style.main->remove(); },
            [&] { return groupAccessoryShapes(m_style, m_box, m_place, !hasItemMarks()); },
            [&] { return animateAgain(); },
            [&] { return stampStyledTextbox(); },
        });
    }

private:
    bool hasItemMarks() const
    {
        return m_type == TemplateType::AiIcon || m_type == TemplateType::NumberIcon || m_type == TemplateType::AiIcon2;
    }

    HRESULT procedure()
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

    Shape& main() const { return *m_style.main; }
    text::TextBody& words() const { return *main().drawing().textBody(); }

    HRESULT takeText()
    {
        // The words run as they did, so that the style is measured in the right way.
        text::FrameStyle frame = words().frameStyle();
        frame.direction = m_box.drawing().textBody()->frameStyle().direction;
        const StyleTextRules rules{m_request.kind, m_size, hasItemMarks()};
        const bool hasOwnGround = hasGround();
        // Marks bring air of their own, unless something stands in the gaps, and dividers go with the lines that were
        // made for them.
        const bool hadDividers = m_formerType == TemplateType::Icon;
        m_hasFilledGaps = hasItemMarks() && !hadDividers && hasFilledGaps();
        const bool leavesSeparators = hasItemMarks() ? !m_hasFilledGaps : hadDividers && m_type != TemplateType::Icon;
        return firstFailure({
            [&] { return words().setFrameStyle(frame); },
            [&] { return moveTextIntoTemplateShape(m_box, main(), m_request.ranges, rules); },
            [&] { return hasOwnGround ? S_OK : keepReadable(); },
            [&] { return leavesSeparators ? joinParagraphs(main()) : S_OK; },
            [&] { return m_type == TemplateType::Icon ? separateParagraphs(main()) : S_OK; },
        });
    }

    // People leave lines free for a picture or a diagram.
    bool hasFilledGaps() const
    {
        const text::TextBody& body = *m_box.drawing().textBody();
        ShapeList added = m_style.accessories;
        added.push_back(&main());
        for (int number = 1; number + 1 < body.paragraphCount(); ++number) {
            const text::TextSpan paragraph = body.paragraph(number);
            if (!body.text(paragraph.start, paragraph.length).trimmed().isEmpty())
                continue;
            const QRectF line = body.layout().rectangle(paragraph.start, 1);
            const QRectF gap(m_place.text.left(), m_box.top() + line.top() / twipsPerPoint, m_place.text.width(),
                             std::max(1.0, line.height() / twipsPerPoint));
            if (isTaken(m_box, gap, added))
                return true;
        }
        return false;
    }

    // Does the style bring what lies behind the words?
    bool hasGround() const
    {
        constexpr double most = 0.6; // of the text's frame
        const QRectF text = main().frame();
        const auto liesBehind = [&](const Shape* shape) {
            const QRectF common = shape->frame() & text;
            const drawing::Fill fill = shape->fill();
            return fill && fill.transparency() < 0.5 &&
                   common.width() * common.height() > most * text.width() * text.height();
        };
        return main().fill() || std::any_of(m_style.accessories.begin(), m_style.accessories.end(), liesBehind);
    }

    // Without a ground of the style's own, the words stand on what was there before. There a title keeps the deck's
    // colour for titles, and other texts are at least readable.
    HRESULT keepReadable()
    {
        const drawing::SchemeColorInterpreter& theme = m_slide.themeAgent().interpreter();
        drawing::Fill fill = words().runProperties(0).fill();
        QVector<drawing::GradientStop> stops = fill.stops();
        // A former style may have changed the colour. The title's place on the layout still knows it.
        const Shape* place = m_formerType == TemplateType::None ? nullptr : m_box.placeholderSource();
        const Shape& example = place && place->drawing().textBody() ? *place : m_box;
        const drawing::Color own = example.drawing().textBody()->runProperties(0).fill().color();
        const drawing::Color now = stops.isEmpty() ? fill.color() : stops[0].color;
        const auto isReadable = [&](const drawing::Color& color) {
            return !m_ground.isValid() || !isTextColorTooClose(QColor(color.toRgb(theme)), m_ground);
        };
        const bool isDecks = m_formerType == TemplateType::None || &example == place;
        drawing::Color wanted = now;
        if (isDecks && (isTitle(m_request.kind) || !m_ground.isValid()))
            wanted = own;
        else if (!isReadable(now))
            wanted = isReadable(own) ? own : drawing::Color(drawing::Color::Background1);
        if (wanted == now)
            return S_OK;
        const Font font = main().textFrame().textRange().font();
        if (fill.kind() != drawing::FillType::Gradient)
            return Font(font).setColor(wanted);
        for (drawing::GradientStop& stop : stops) {
            const double transparency = stop.color.transparency();
            stop.color = wanted;
            stop.color.setTransparency(transparency);
        }
        fill.setStops(stops);
        return Font(font).setFill(fill);
    }

    // --- a text with ornaments ---

    HRESULT textAndAccessories()
    {
        return firstFailure({
            [&] { return m_type == TemplateType::Icon ? setParagraphIconsAside() : S_OK; },
            [&] { return takeText(); },
            [&] { return fitFrameToTitle(); },
            [&] { return alignTemplateToTextbox(m_style, m_place, m_request.kind); },
            [&] { return shrinkIntoRoom(); },
            [&] { return m_type == TemplateType::FadeOut ? applyFadeOut(main()) : S_OK; },
            [&] { return addTranslation(); },
            [&] { return m_type == TemplateType::Icon ? placeParagraphIcons() : S_OK; },
        });
    }

    // Around a title of one line the ornaments stand close.
    HRESULT fitFrameToTitle()
    {
        if (!isTitle(m_request.kind) || words().layout().isVertical())
            return S_OK;
        const text::TextLayout& lines = m_box.drawing().textBody()->layout();
        const QString text = m_box.drawing().textBody()->text();
        const int first = firstLetter(*m_box.drawing().textBody());
        const bool wasOneLine = lines.lineAt(first) == lines.lineAt(first + text.trimmed().size() - 1);
        HRESULT code = main().setWidth(float(m_place.frame.width()));
        if (failed(code) || !(wasOneLine || words().layout().lineCount() == 1))
            return code;
        const double width = words().textRectangle().width() / twipsPerPoint;
        if (m_request.kind != TextboxKind::SmallTextTitle) {
            code = main().textFrame().setWordWrap(false);
            return failed(code) ? code : leaveSpare(width * spareForOtherFonts);
        }

        // A heading over a text may become longer, and breaks where its frame ends.
        const TextFrame frame = main().textFrame();
        const double needed = width * (1 + spareForOtherFonts) + frame.marginLeft() + frame.marginRight() + 1;
        const double spare = std::max(0.0, m_place.frame.width() - needed);
        const double before = m_place.alignment == AlignRight    ? spare
                              : m_place.alignment == AlignCenter ? spare / 2
                                                                 : 0;
        m_place.frame.adjust(before, 0, before - spare, 0);
        return S_OK;
    }

    // At the side to which the words would grow.
    HRESULT leaveSpare(double spare)
    {
        const TextFrame frame = main().textFrame();
        const auto with = [](double margin, double least) { return float(std::max(margin, least)); };
        const double left = m_place.alignment == AlignRight ? spare : m_place.alignment == AlignCenter ? spare / 2 : 0;
        return TextFrame(frame).setMargins(with(frame.marginLeft(), left), frame.marginTop(),
                                           with(frame.marginRight(), spare - left), frame.marginBottom());
    }

    // Between the neighbours above and below. Where there is too little room the letters get smaller, but never tiny.
    HRESULT shrinkIntoRoom()
    {
        constexpr double smallest = 10;
        constexpr double smallestShare = 0.6; // of the size that was asked for
        constexpr double step = 0.92;
        if (words().layout().isVertical())
            return S_OK;
        ShapeList added = m_style.accessories;
        added.insert(added.end(), m_paragraphIcons.begin(), m_paragraphIcons.end());
        added.push_back(&main());
        const VerticalRoom room = roomAround(m_box, m_place.text, added);
        QRectF beside;
        if (failed(targetRect(m_box, m_place.text, added, &beside)))
            return S_OK;
        const double right = std::max(beside.right(), m_place.bounds.right());
        const auto isTooLarge = [&] {
            const QRectF bounds = m_style.bounds();
            return bounds.height() > room.bottom - room.top || bounds.right() > right + 1;
        };
        while (isTooLarge() && firstFontSize(main()) * step > std::max(smallest, m_size * smallestShare)) {
            HRESULT code = scaleText(main(), step);
            if (succeeded(code))
                code = alignTemplateToTextbox(m_style, m_place, m_request.kind);
            if (failed(code))
                return code;
        }
        const QRectF bounds = m_style.bounds();
        const double tooLow = std::max(0.0, bounds.bottom() - room.bottom);
        const double tooHigh = std::max(0.0, room.top - bounds.top());
        return m_style.moveBy({0, tooLow > 0 ? -std::min(tooLow, std::max(0.0, bounds.top() - room.top)) : tooHigh});
    }

    HRESULT addTranslation()
    {
        if (m_type != TemplateType::AddPinyi && m_type != TemplateType::AddEnglish)
            return S_OK;
        QString translation = m_request.translation;
        for (Shape* shape : m_style.accessories) {
            if (shapeTypeOf(*shape) != int(ShapeRole::Ornament) || !shape->drawing().hasText())
                continue;
            const TextFrame frame = shape->textFrame();
            HRESULT code = shape->drawing().textBody()->setText(std::exchange(translation, {}));
            if (succeeded(code))
                code = TextFrame(frame).setMargins(0, frame.marginTop(), 0, frame.marginBottom());
            if (succeeded(code))
                code = frame.textRange().paragraphFormat().setAlignment(m_place.alignment);
            if (failed(code))
                return code;
        }
        return S_OK;
    }

    // What belongs to single paragraphs takes no part in the place of the whole.
    HRESULT setParagraphIconsAside()
    {
        const auto belongsToAll = [](Shape* shape) {
            return shapeTypeOf(*shape) != int(ShapeRole::Ornament) || numberTag(*shape, StyleTag::decorateIndex) < 0;
        };
        ShapeList& all = m_style.accessories;
        const auto first = std::stable_partition(all.begin(), all.end(), belongsToAll);
        m_paragraphIcons.assign(first, all.end());
        all.erase(first, all.end());
        return S_OK;
    }

    HRESULT placeParagraphIcons()
    {
        std::vector<double> bottoms; // of the paragraphs with words, on the slide
        for (int number = 0; number < words().paragraphCount(); ++number) {
            const text::TextSpan paragraph = words().paragraph(number);
            if (words().text(paragraph.start, paragraph.length).trimmed().isEmpty())
                continue;
            const QRectF place = words().layout().rectangle(paragraph.start, std::max(1, paragraph.length - 1));
            bottoms.push_back(main().top() + place.bottom() / twipsPerPoint);
        }
        layoutAccessoryShapes({&main(), m_paragraphIcons});
        for (Shape* shape : m_paragraphIcons) {
            const auto paragraph = size_t(numberTag(*shape, StyleTag::decorateIndex));
            const bool isUsed = paragraph < bottoms.size();
            const HRESULT code = isUsed ? shape->setTop(float(bottoms[paragraph] - shape->height())) : shape->remove();
            if (failed(code))
                return code;
            if (isUsed)
                m_style.accessories.push_back(shape);
        }
        return S_OK;
    }

    // --- a list with marks ---

    // A point may go on in a further paragraph, which then has no mark of its own.
    std::vector<TextPoint> pointsOfList() const
    {
        std::vector<TextPoint> points = pointsByLevel(main());
        const QStringList expected = itemTexts(m_box, m_request.ranges); // the box has its old words still
        if (buildItemList(main(), points).size() == size_t(expected.size()))
            return points;
        int next = 0;
        for (TextPoint& point : points) {
            const text::TextSpan paragraph = words().paragraph(words().paragraphAt(point.start));
            const QString text = words().text(paragraph.start, paragraph.length).simplified();
            point.isItem = point.isItem && !text.isEmpty() && expected.value(next).startsWith(text);
            next += point.isItem ? 1 : 0;
        }
        return points;
    }

    HRESULT marksBesideItems()
    {
        const auto isDeep = [](const TextPoint& point) { return !point.isItem; };
        if (const HRESULT code = takeText(); failed(code))
            return code;
        const std::vector<TextPoint> points = pointsOfList();
        const bool multiLevel = std::any_of(points.begin(), points.end(), isDeep);

        QRectF target;
        ShapeList added = m_style.accessories;
        added.push_back(&main());
        TextItem typical;
        typical.fontSize = m_size;
        MarkSize mark = iconSizeAndGap({typical}, false);
        bool fitted = false;
        const HRESULT code = firstFailure({
            [&] { return main().textFrame().textRange().paragraphFormat().setAlignment(AlignLeft); },
            // The lines around a gap stay where they were.
            [&] { return m_hasFilledGaps ? S_OK : applyOutlineTypographyAtSize(main(), m_size, multiLevel); },
            [&] { return targetRect(m_box, m_place.text, added, &target); },
            [&] { return placeList(main(), target, mark); },
            [&] { return widenToFit(main(), target, &fitted); },
            [&] { return fitted || m_hasFilledGaps ? S_OK : shrinkFontToFit(main(), target, multiLevel, &fitted); },
        });
        if (failed(code))
            return code;
        TextItems items = buildItemList(main(), points);
        if (const MarkSize exact = iconSizeAndGap(items, false); exact != mark) {
            mark = exact;
            if (const HRESULT placed = placeList(main(), target, mark); failed(placed))
                return placed;
        }
        return addMarks(main(), points, mark);
    }

    HRESULT iconsBesideOwnText()
    {
        std::vector<TextPoint> points;
        QRectF target;
        HRESULT code = removeItemBullets(m_box, m_request.ranges, &points);
        if (succeeded(code))
            code = targetRect(m_box, m_place.text, {&main()}, &target);
        if (failed(code))
            return code;
        const MarkSize mark = iconSizeAndGap(buildItemList(m_box, points), true);
        for (const QString& key : {StyleTag::guid, StyleTag::shapeType, StyleTag::templateType})
            m_box.tags().add(key, main().tags().value(key));
        return firstFailure({
            [&] { return main().remove(); },
            [&] { return placeList(m_box, target, mark); },
            [&] { return addMarks(m_box, points, mark); },
        });
    }

    // Beside the marks, as wide as it was or as its words need, if there is room for them.
    HRESULT placeList(Shape& list, const QRectF& target, const MarkSize& mark)
    {
        const double left = m_place.bounds.left() + mark.width();
        const double own = std::max(1.0, m_place.bounds.right() - left);
        const double widest = std::max(own, target.right() - left);
        const auto place = [&](double width) {
            return list.setFrame({left, m_place.bounds.top(), width, double(list.height())});
        };
        if (const HRESULT code = place(widest); failed(code))
            return code;
        const TextFrame frame = list.textFrame();
        const double needed = list.drawing().textBody()->textRectangle().width() / twipsPerPoint + frame.marginLeft() +
                              frame.marginRight() + 1;
        if (const HRESULT code = place(std::clamp(needed, own, widest)); failed(code))
            return code;
        // A list in the middle of its frame stays there.
        const double spare = m_place.bounds.height() - list.height();
        if (&list == &m_box || spare <= 0 || m_place.anchor == AnchorTop)
            return S_OK;
        return list.setTop(float(m_place.bounds.top() + (m_place.anchor == AnchorMiddle ? spare / 2 : spare)));
    }

    HRESULT addMarks(const Shape& list, const std::vector<TextPoint>& points, const MarkSize& mark)
    {
        const TextItems items = buildItemList(list, points);
        const bool areNumbers = m_type == TemplateType::NumberIcon;
        if (items.empty() || (!areNumbers && items.size() != m_request.icons.size()))
            return E_FAIL;
        const HRESULT code = areNumbers ? collectNumberDecorations(m_style, items, &m_marks)
                                        : pasteItemIcons(m_slide, m_request.icons, m_request.guid, &m_marks);
        if (failed(code))
            return code;
        m_style.accessories.insert(m_style.accessories.end(), m_marks.begin(), m_marks.end());
        return placeItemMarks(m_marks, items, mark, !areNumbers);
    }

    static QStringList paragraphsOf(const Shape& box) { return box.textFrame().textRange().text().split('\r'); }

    // In the show each point still comes by itself, and what stands beside it comes along.
    HRESULT animateAgain()
    {
        if (m_style.accessories.empty() && paragraphsOf(m_box) == m_formerParagraphs)
            return S_OK;
        return AllowAddAnimation(m_box) ? renewAnimation(m_box, m_marks.empty() ? m_style.accessories : m_marks) : S_OK;
    }

    HRESULT stampStyledTextbox()
    {
        Tags& tags = m_box.tags();
        if (!m_request.templateId.isEmpty())
            tags.add(StyleTag::templateId, m_request.templateId);
        return tags.add(StyleTag::kind, QString::number(int(m_request.kind)));
    }

    Shape& m_box;
    _Slide& m_slide;
    const TemplateType m_type;
    const TemplateType m_formerType;
    const StyleRequest& m_request;
    TextboxPlace m_place;
    const QColor m_ground; // behind the words, before there was any style
    const double m_size;
    StyleShapes m_style;
    ShapeList m_paragraphIcons;
    ShapeList m_marks; // one for each point
    bool m_hasFilledGaps = false;
    const QStringList m_formerParagraphs;
};

} // namespace

HRESULT applyTemplateSlide(Shape& box, SlideBase& styleSlide, const StyleRequest& request)
{
    _Slide* slide = querySlideInterface(&box);
    Shape* sample = findTemplateMainShape(styleSlide);
    const TemplateType type = sample ? templateTypeOf(*sample) : TemplateType::None;
    if (!slide || !box.drawing().hasText() || type == TemplateType::None || request.kind == TextboxKind::None)
        return E_FAIL;
    return StyleRun(box, *slide, type, request).run(styleSlide);
}
