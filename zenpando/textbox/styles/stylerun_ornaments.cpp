/*
 * Puts the words of a styled text box and the ornaments around them into their places, once the
 * style itself has been made. The steps share what they find: m_place holds the frame and the
 * alignment, m_spare the room kept for wider fonts, and m_paragraphIcons the icons that wait
 * outside the style's accessories. A title's frame is settled first, then the ornaments are
 * aligned to it, and only then is the whole measured against its neighbours. Lengths of the text
 * layout are in twips and those of shapes in points, hence the divisions by twipsPerPoint.
 */
#include "zenpando/textbox/styles/stylerun.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textbody.h"
#include "host/text/textlayout.h"
#include "zenpando/textbox/styles/style_text.h"

#include <algorithm>

namespace
{

constexpr double spareForOtherFonts = 0.1; // where a deck's font is missing, another one may set its words wider

} // namespace

// The order matters. Icons of single paragraphs leave the accessories before anything is aligned
// or measured, and return when the letters have their last size. The frame is fitted before the
// alignment, which reads m_place, and the spare room goes back to the words at the end, when the
// ornaments no longer move.
HRESULT StyleRun::textAndAccessories()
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
        [&] { return leaveSpareToWords(); },
    });
}

// Around a title of one line the ornaments stand close.
HRESULT StyleRun::fitFrameToTitle()
{
    // A line count says nothing about the width of vertical text, so its frame stays as it is.
    if (!isTitle(m_request.kind) || words().layout().isVertical())
        return S_OK;
    const text::TextLayout& lines = m_box.drawing().textBody()->layout();
    const QString text = m_box.drawing().textBody()->text();
    const int first = firstLetter(*m_box.drawing().textBody());
    // Compares the lines of the first and the last visible letter. For "Our year" with the first
    // letter at 0 these are letters 0 and 7, so blank lines around the words do not count.
    const bool wasOneLine = lines.lineAt(first) == lines.lineAt(first + text.trimmed().size() - 1);
    // The old width comes back before the lines are counted, since the count in the next condition
    // depends on it.
    HRESULT code = main().setWidth(float(m_place.frame.width()));
    if (failed(code) || !(wasOneLine || words().layout().lineCount() == 1))
        return code;
    const double width = words().textRectangle().width() / twipsPerPoint;
    if (m_request.kind != TextboxKind::SmallTextTitle) {
        // Words 200 points wide get 20 points of spare room. It lies in the margins for now, where
        // the ornaments can be aligned around it, until leaveSpareToWords hands it over.
        m_spare = width * spareForOtherFonts;
        code = main().textFrame().setWordWrap(false);
        return failed(code) ? code : widenMargins(m_spare);
    }

    // A heading over a text may become longer, and breaks where its frame ends.
    const TextFrame frame = main().textFrame();
    // Words of 200 points and margins of 7 on each side need 200 * 1.1 + 14 + 1 = 235. In a frame
    // of 400 that leaves 165 to cut away: all at the right for left alignment, 82.5 at each side
    // when centred, all at the left for right alignment. The words themselves stay where they are.
    const double needed = width * (1 + spareForOtherFonts) + frame.marginLeft() + frame.marginRight() + 1;
    const double spare = std::max(0.0, m_place.frame.width() - needed);
    const double before = m_place.alignment == AlignRight ? spare : m_place.alignment == AlignCenter ? spare / 2 : 0;
    m_place.frame.adjust(before, 0, before - spare, 0);
    return S_OK;
}

// At the side to which the words would grow.
HRESULT StyleRun::widenMargins(double more)
{
    // The two shares add up to "more": 20 points become 10 and 10 when centred, and 0 and 20 when
    // aligned left. A negative value takes the same shares away again, as long as the alignment
    // has not changed in between.
    const TextFrame frame = main().textFrame();
    const double left = m_place.alignment == AlignRight ? more : m_place.alignment == AlignCenter ? more / 2 : 0;
    return TextFrame(frame).setMargins(float(frame.marginLeft() + left), frame.marginTop(),
                                       float(frame.marginRight() + more - left), frame.marginBottom());
}

// While the frame followed the words, the spare room stood beside them in the margins. There no text may go.
HRESULT StyleRun::leaveSpareToWords()
{
    if (m_spare <= 0)
        return S_OK;
    // Taken before wrapping and margins change, and set again after them, because either change
    // can make a frame that follows its words resize itself.
    const QRectF frame = main().frame();
    return firstFailure({
        [&] { return main().textFrame().setWordWrap(true); },
        [&] { return widenMargins(-m_spare); },
        [&] { return main().setFrame(frame); },
    });
}

// Between the neighbours above and below. Where there is too little room the letters get smaller, but never tiny.
HRESULT StyleRun::shrinkIntoRoom()
{
    constexpr double smallest = 10;
    constexpr double smallestShare = 0.6; // of the size that was asked for
    constexpr double step = 0.92;
    if (words().layout().isVertical())
        return S_OK;
    // The run's own shapes must not count as neighbours. The icons set aside are missing from the
    // accessories, so they are added by hand.
    ShapeList added = m_style.accessories;
    added.insert(added.end(), m_paragraphIcons.begin(), m_paragraphIcons.end());
    added.push_back(&main());
    const VerticalRoom room = roomAround(m_box, m_place.text, added);
    QRectF beside;
    // Without a target rectangle there is nothing to measure against; the letters keep their size
    // and the run goes on.
    if (failed(targetRect(m_box, m_place.text, added, &beside)))
        return S_OK;
    // The farthest of three right edges is the limit, so a text that already reached beyond its
    // target is not shrunk for that alone.
    const double right = std::max({beside.right(), m_place.text.right(), m_place.bounds.right()});
    const auto isTooLarge = [&] {
        const QRectF bounds = m_style.bounds();
        return bounds.height() > room.bottom - room.top || bounds.right() > right + 1;
    };
    // Stops before a step would reach the limit, even if the text is still too large. With 20
    // asked for the limit is 12, and without rounding the sizes run 18.4, 16.9, 15.6, 14.3, 13.2,
    // 12.1. With 14 asked for the limit is 10, as 0.6 of 14 is less.
    while (isTooLarge() && firstFontSize(main()) * step > std::max(smallest, m_size * smallestShare)) {
        HRESULT code = scaleText(main(), step);
        // The ornaments follow the words, so the bounds that isTooLarge reads next are right only
        // after a new alignment.
        if (succeeded(code))
            code = alignTemplateToTextbox(m_style, m_place, m_request.kind);
        if (failed(code))
            return code;
    }
    const QRectF bounds = m_style.bounds();
    // What hangs out below is moved up, but no farther than the free room above. With room from
    // 100 to 300, bounds from 110 to 320 are 20 too low and move up by 10 only. Only when nothing
    // is too low can the whole move down.
    const double tooLow = std::max(0.0, bounds.bottom() - room.bottom);
    const double tooHigh = std::max(0.0, room.top - bounds.top());
    return m_style.moveBy({0, tooLow > 0 ? -std::min(tooLow, std::max(0.0, bounds.top() - room.top)) : tooHigh});
}

HRESULT StyleRun::addTranslation()
{
    if (m_type != TemplateType::AddPinyi && m_type != TemplateType::AddEnglish)
        return S_OK;
    QString translation = m_request.translation;
    for (Shape* shape : m_style.accessories) {
        if (shapeTypeOf(*shape) != int(ShapeRole::Ornament) || !shape->drawing().hasText())
            continue;
        const TextFrame frame = shape->textFrame();
        // The first ornament with text takes the translation. The exchange leaves an empty string
        // behind, so further ones are emptied of their sample text.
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
HRESULT StyleRun::setParagraphIconsAside()
{
    // numberTag gives -1 where the tag is absent, while 0 already names the first paragraph. So
    // only ornaments with an index of 0 or more are set aside.
    const auto belongsToAll = [](Shape* shape) {
        return shapeTypeOf(*shape) != int(ShapeRole::Ornament) || numberTag(*shape, StyleTag::decorateIndex) < 0;
    };
    ShapeList& all = m_style.accessories;
    // A stable partition keeps the order within both groups. The tail must be copied to
    // m_paragraphIcons before it is erased.
    const auto first = std::stable_partition(all.begin(), all.end(), belongsToAll);
    m_paragraphIcons.assign(first, all.end());
    all.erase(first, all.end());
    return S_OK;
}

HRESULT StyleRun::placeParagraphIcons()
{
    // Blank paragraphs get no entry, so an icon's index counts only those with words: in
    // "First\r\rSecond" the index 1 means "Second".
    std::vector<double> bottoms; // of the paragraphs with words, on the slide
    for (int number = 0; number < words().paragraphCount(); ++number) {
        const text::TextSpan paragraph = words().paragraph(number);
        if (words().text(paragraph.start, paragraph.length).trimmed().isEmpty())
            continue;
        // Leaves out the last character of the paragraph, where its mark stands, but asks for at
        // least one.
        const QRectF place = words().layout().rectangle(paragraph.start, std::max(1, paragraph.length - 1));
        bottoms.push_back(main().top() + place.bottom() / twipsPerPoint);
    }
    // Gives the icons their places as accessories first. The loop then replaces only the top, so
    // that each icon ends level with the bottom of its paragraph.
    layoutAccessoryShapes({&main(), m_paragraphIcons});
    for (Shape* shape : m_paragraphIcons) {
        const auto paragraph = size_t(numberTag(*shape, StyleTag::decorateIndex));
        const bool isUsed = paragraph < bottoms.size();
        // An icon whose index lies beyond the last paragraph with words is removed from the slide:
        // of four icons on three paragraphs, the one with index 3 goes. Only those that stay
        // return to the accessories.
        const HRESULT code = isUsed ? shape->setTop(float(bottoms[paragraph] - shape->height())) : shape->remove();
        if (failed(code))
            return code;
        if (isUsed)
            m_style.accessories.push_back(shape);
    }
    return S_OK;
}
