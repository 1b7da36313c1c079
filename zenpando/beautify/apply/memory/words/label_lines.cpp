#include "zenpando/beautify/apply/memory/words/title_lines.h"

#include "zenpando/beautify/apply/memory/words/formertext.h"
#include "zenpando/beautify/identify/schemes/item_operations.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/shape_geometry.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textbody.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace
{

// Left and right, as its user had them, and how much more they are together since. Points.
const QString marginsTag = QStringLiteral("titleMargins");

std::vector<Shape*> textsOf(_Slide& slide)
{
    std::vector<Shape*> texts = slide.shapes().range().shapes();
    std::erase_if(texts, [](const Shape* shape) {
        return !isShown(*shape) || !shape->drawing().hasText() || shape->textFrame().orientation() != 1;
    });
    return texts;
}

bool beginsWithinWord(const QString& letters, int start)
{
    constexpr ushort firstWithoutBlanks = 0x2E80;
    const auto isSign = [&](int at) {
        return letters[at].isLetterOrNumber() && letters[at].unicode() >= firstWithoutBlanks;
    };
    return start > 0 && isSign(start - 1) && isSign(start);
}

void setMargins(Shape& title, double left, double right)
{
    TextFrame frame = title.textFrame();
    frame.setMargins(float(left), frame.marginTop(), float(right), frame.marginBottom());
    title.drawing().textBody()->layoutNow();
}

} // namespace

TitleLines::TitleLines(_Slide& slide)
{
    for (const Shape* text : textsOf(slide))
        if (text->isTitle())
            m_titles.insert(text->id(), titleOf(*text));
}

TitleLines::Title TitleLines::titleOf(const Shape& shape)
{
    constexpr double gap = 12; // points
    const text::TextBody& body = *shape.drawing().textBody();
    const QRectF place = shapeWordBounds(shape).adjusted(-gap, 0, gap, 0);
    Title title{FormerText::lettersOf(shape.drawing()), {}, false};
    for (const text::TextSpan& line : linesWithWords(body))
        title.starts.push_back(line.start);
    for (const drawing::AbstractShape* leaf : collectSlideShapes(shape.page().shapes(), Collect::Leaves))
        title.meetsPicture |= leaf->isPicture() && isShown(leaf->api()) && seenFrame(leaf->api()).intersects(place);
    return title;
}

bool TitleLines::isWorse(const Title& now, const Title& before)
{
    return (now.meetsPicture && !before.meetsPicture) || std::ranges::any_of(now.starts, [&](int start) {
               return std::ranges::find(before.starts, start) == before.starts.end() &&
                      beginsWithinWord(now.letters, start);
           });
}

void TitleLines::keep(_Slide& slide) const
{
    constexpr double step = 0.02, most = 0.45; // of its width
    constexpr size_t mostLines = 3;
    giveBack(slide);                      // else those of the last look would pass for the user's
    for (Shape* title : textsOf(slide)) { // it may have become a text box
        const auto before = m_titles.find(title->id());
        if (before == m_titles.end() || before->starts.size() < 2 || before->starts.size() > mostLines)
            continue;
        const Title now = titleOf(*title);
        if (now.letters != before->letters || now.starts.size() > before->starts.size() || !isWorse(now, *before))
            continue;
        const int alignment = title->textFrame().textRange().paragraphFormat().alignment();
        const double share = alignment == AlignCenter ? 0.5 : alignment == AlignRight ? 1 : 0; // of what its left loses
        const double left = title->textFrame().marginLeft(), right = title->textFrame().marginRight();
        slide.presentation().transactionTool().change([&] {
            // Else they would grow in more lines.
            identify::layout::scaleShapeFonts(*title, title->drawing().textBody()->shownFontScale());
            for (double narrower = step; narrower < most; narrower += step) {
                const double less = narrower * title->width();
                setMargins(*title, left + share * less, right + (1 - share) * less);
                if (const Title tried = titleOf(*title); tried.starts == before->starts && !isWorse(tried, *before))
                    return title->tags().add(marginsTag, QStringLiteral("%1 %2 %3").arg(left).arg(right).arg(less));
            }
            return E_FAIL;
        });
    }
}

void TitleLines::giveBack(_Slide& slide)
{
    constexpr double same = 0.1; // points
    for (Shape* title : slide.shapes().range()) {
        const QStringList notes = title->tags().value(marginsTag).split(u' ', Qt::SkipEmptyParts);
        if (notes.size() != 3)
            continue;
        title->tags().remove(marginsTag);
        const double left = notes[0].toDouble(), right = notes[1].toDouble();
        const double since = title->textFrame().marginLeft() + title->textFrame().marginRight();
        if (title->drawing().hasText() && std::abs(since - left - right - notes[2].toDouble()) < same)
            setMargins(*title, left, right);
    }
}
