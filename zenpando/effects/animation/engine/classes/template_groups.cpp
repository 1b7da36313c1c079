/*
 * Measures how a template's heading, texts and pictures lie to each other, and rebuilds that
 * arrangement around lines of the user's. GroupLayout::of takes the measures from the template's
 * shapes, fillGroupTexts writes the lines into a copy, and placeTemplateGroup sets the frames and
 * then fits the pictures to the words. The texts must be filled before placing, as their real
 * height is measured there. Members are matched to the layout by position, so a group has to keep
 * its number and order of shapes until it is placed for the last time.
 */
#include "zenpando/effects/animation/engine/classes/template_groups.h"

#include "zenpando/document/recognition/paragraph_formats.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/units/kbeautifyunitbase.h"

#include "host/document/shape.h"
#include "host/drawing/abstractshape.h"

#include <algorithm>
#include <cmath>

using namespace BEAUTIFYDOCUMENT;
using text::PropertySet;

namespace
{

constexpr int ClearMissingValues = 2;

// What belongs to the user's writing, whatever the look.
const std::vector<quint32> ownRunProperties{text::RunBaseline,   text::RunLanguage,   text::RunClickLink,
                                            text::RunHoverLink,  text::RunSymbolFace, text::RunSecondLanguage,
                                            text::RunExtensions, text::RunItalic};

bool isHeading(Shape* shape)
{
    return isTitleUnitType(KBeautifyShapeUnit(shape).unitType());
}

bool isText(Shape* shape)
{
    return isTextUnitType(KBeautifyShapeUnit(shape).unitType());
}

bool isPicture(Shape* shape)
{
    return KBeautifyShapeUnit(shape).unitType() == QLatin1String("i");
}

// Long texts were made small for a reason.
HRESULT keepSmallerSize(const TextLine& line, const TextRange& written)
{
    // Compares the first size with the one just written from the template and only ever lowers it:
    // 14 stays 14 where the template has 20, while 24 becomes 20. A size that isn't above zero is
    // ignored.
    const TextRange source(const_cast<text::TextBody*>(line.body), line.span.start, line.span.length);
    const float size = source.font().size();
    return size > 0 && size < written.font().size() ? written.font().setSize(size) : S_OK;
}

// Points below others stay below them.
HRESULT indentDeeperLines(text::TextBody& body, const TextLines& lines)
{
    const auto levelOf = [](const TextLine& line) {
        return paragraphLevel(line.body->paragraphProperties(line.span.start));
    };
    // Depth counts from the highest level present, so levels 1, 2 and 3 give depths 0, 1 and 2,
    // and lines that are all equally deep aren't indented.
    const int highest = lines.empty() ? 0 : levelOf(*std::ranges::min_element(lines, {}, levelOf));
    for (size_t i = 0; i < lines.size(); ++i) {
        const int depth = levelOf(lines[i]) - highest;
        if (depth <= 0)
            continue;
        const int start = body.paragraph(int(i)).start;
        // The letters' size is the unit of the indent, so the steps follow smaller texts. At size
        // 18 and depth 2 the left indent is 36 and the first line's is -12, which leaves the
        // bullet room before the words.
        const int step = body.runProperties(start).size();
        PropertySet format(PropertySet::Kind::Paragraph);
        format.set(text::LeftIndent, depth * step);
        format.set(text::FirstLineIndent, -step * 2 / 3);
        format.setBulletKind(BulletCharacter);
        if (const HRESULT code = body.apply(format, start, 1); failed(code))
            return code;
    }
    return S_OK;
}

HRESULT writeLines(Shape& shape, const TextLines& lines)
{
    text::TextBody* body = shape.drawing().textBody();
    // Members without a text body, such as plain pictures, pass through here too and are no
    // failure.
    if (!body)
        return S_OK;
    // Both formats are read before setText replaces the template's words, which carry them.
    PropertySet run = body->runProperties(0);
    const PropertySet paragraph = body->paragraphProperties(0);
    // Taken out of the template's format, so that it doesn't lay its own links or language over
    // those of the user's words.
    KTextPropBase::ClearProps(run, ownRunProperties);
    // Makes one empty paragraph for each line: two returns for three lines. With one line or none
    // the text is simply emptied.
    HRESULT code = body->setText(QString(std::max(int(lines.size()) - 1, 0), QChar::CarriageReturn));
    for (size_t i = 0; succeeded(code) && i < lines.size(); ++i) {
        // Asked for anew each time, as the lines inserted before have moved the later paragraphs.
        const int start = body->paragraph(int(i)).start;
        code = body->insertCopy(start, *lines[i].body, lines[i].span);
        if (succeeded(code))
            code = body->apply(paragraph, start, 1, ClearMissingValues);
        // One more than the line, to include the paragraph's mark.
        if (succeeded(code))
            code = body->apply(run, start, lines[i].span.length + 1, ClearMissingValues);
        // Has to follow the template's format, which would overwrite a smaller size set earlier.
        if (succeeded(code))
            code = keepSmallerSize(lines[i], {body, start, lines[i].span.length});
    }
    if (succeeded(code))
        code = indentDeeperLines(*body, lines);
    return failed(code) ? code : shape.textFrame().setAutoSize(FitNone);
}

// Members that keep their proportions do so about their middle.
void keepProportions(const ShapeRange& members, double across, double down)
{
    for (Shape* member : members) {
        if (member->lockAspect() != TriTrue)
            continue;
        QRectF frame = member->frame();
        const QPointF middle = frame.center();
        // Undoes the larger of the two factors. A member of 20 by 20 that was stretched to 40 by
        // 30, by 2 and 1.5, gets the width 40 / 2 * 1.5 = 30 and is square again.
        if (down <= across)
            frame.setWidth(frame.width() / across * down);
        else
            frame.setHeight(frame.height() / down * across);
        frame.moveCenter(middle);
        member->setFrame(frame);
    }
}

HRESULT stretchAround(Shape& picture, const QSizeF& size)
{
    const QRectF old = picture.frame();
    // Also keeps the divisions below from dividing by zero.
    if (old.isEmpty() || size.isEmpty())
        return S_OK;
    const HRESULT code = picture.setFrame({old.topLeft(), size});
    keepProportions(picture.groupItems(), size.width() / old.width(), size.height() / old.height());
    return code;
}

HRESULT standBeside(Shape& picture, const QPointF& target, double height, double gap)
{
    const QSizeF old = picture.frame().size();
    if (old.isEmpty() || height <= 0)
        return S_OK;
    // The width follows the height, and the right edge stays at the gap from the target. A picture
    // of 40 by 20 at height 30 becomes 60 by 30; with the target at 200 and a gap of 10 it reaches
    // from 130 to 190.
    const QSizeF size = old * (height / old.height());
    return picture.setFrame({QPointF(target.x() - gap - size.width(), target.y()), size});
}

} // namespace

GroupLayout GroupLayout::of(const ShapeRange& shapes)
{
    GroupLayout layout;
    QRectF texts;
    QRectF pictures;
    for (Shape* shape : shapes) {
        const QRectF frame = shape->frame();
        layout.frames.push_back(frame);
        // Without a heading the reference stays at the slide's origin; with several, the last one
        // counts.
        if (isHeading(shape))
            layout.reference = frame.topLeft();
        if (isPicture(shape))
            pictures |= frame;
        else if (isHeading(shape) || isText(shape) ||
                 isSubTitleUnitType(KBeautifyShapeUnit(shape).unitType()))
            texts |= frame;
    }
    // Decided by the bounds of all pictures and all texts together. If either is missing, neither
    // test holds and the result is Beside.
    layout.fitting = pictures.contains(texts) ? Around : pictures.intersects(texts) ? AsPlaced : Beside;
    const auto distance = [](const QPointF& a, const QPointF& b) {
        return QPointF(std::abs(a.x() - b.x()), std::abs(a.y() - b.y()));
    };
    // Zero where the pictures reach past the heading's left edge.
    layout.gap = std::max(0.0, layout.reference.x() - pictures.right());
    layout.textWidth = texts.width();
    layout.marginsBefore = distance(pictures.topLeft(), texts.topLeft());
    layout.marginsAfter = distance(pictures.bottomRight(), texts.bottomRight());
    return layout;
}

void GroupLayout::scale(double factor)
{
    // Corners move towards the reference and sizes stay. With the reference at x 100, a frame at
    // 60 moves to 63.2 for a factor of 0.92. The text width isn't scaled either, as smaller
    // letters may use the full line.
    for (QRectF& frame : frames)
        frame.moveTo(reference + (frame.topLeft() - reference) * factor);
    marginsBefore *= factor;
    marginsAfter *= factor;
    gap *= factor;
}

HRESULT fillGroupTexts(const ShapeRange& group, const TextLines& lines)
{
    if (group.count() == 0 || lines.empty())
        return E_FAIL;
    for (Shape* shape : group) {
        // Members that are neither heading nor text get no lines, which empties any words the
        // template has in them. With a single line the text members are emptied as well, and
        // deleteTextItems can take them away.
        const TextLines own = isHeading(shape) ? TextLines{lines.front()}
                              : isText(shape)  ? TextLines(lines.begin() + 1, lines.end())
                                               : TextLines();
        if (const HRESULT code = writeLines(*shape, own); failed(code))
            return code;
    }
    return S_OK;
}

HRESULT deleteTextItems(const ShapeRange& group)
{
    for (Shape* shape : group)
        if (isText(shape))
            if (const HRESULT code = shape->remove(); failed(code))
                return code;
    return S_OK;
}

// Starts from the layout's frames each time and not from where the shapes stand, so repeated calls
// don't add up.
HRESULT placeTemplateGroup(const ShapeRange& group, const GroupLayout& layout, const QPointF& target, double width,
                           QRectF* covered)
{
    if (size_t(group.count()) != layout.frames.size())
        return E_FAIL;
    // The difference is added to all members but pictures. A width of 380 for template texts of
    // 300 adds 80 to each.
    const double wider = width - layout.textWidth; // or narrower
    for (int i = 0; i < group.count(); ++i) {
        // The range counts from 1, the layout's frames from 0.
        Shape* shape = group.item(i + 1);
        const QRectF& model = layout.frames[size_t(i)];
        const QSizeF size = model.size() + QSizeF(isPicture(shape) ? 0 : wider, 0);
        const QPointF corner = model.topLeft() - layout.reference + target;
        if (const HRESULT code = shape->setFrame({corner, size}); failed(code))
            return code;
    }
    // Frames are placed; what counts is where the words stand in them.
    QRectF heading;
    double lineHeight = 0;
    double growth = 0; // of a heading that takes more lines than the template's
    for (Shape* shape : group) {
        if (!isHeading(shape))
            continue;
        // Puts the words on the target, not the frame. With the frame at 100, its words at 107 and
        // the target at 100, the frame goes up to 93.
        shape->setTop(float(shape->top() + target.y() - shapeTextBounds(shape).top()));
        heading |= shapeTextBounds(shape);
        lineHeight = shape->textFrame().textRange().line(1).boundHeight();
        // Words 70 high in a frame of 40 push the texts below down by 30. A heading shorter than
        // its frame doesn't pull them up.
        growth = std::max(0.0, heading.height() - shape->height());
    }
    QRectF texts = heading;
    for (Shape* shape : group) {
        if (!isText(shape) || !shape->drawing().hasText())
            continue;
        shape->setTop(float(shape->top() + growth));
        texts |= shapeTextBounds(shape);
    }

    const QPointF margins = layout.marginsBefore + layout.marginsAfter;
    *covered = texts;
    for (Shape* shape : group) {
        HRESULT code = S_OK;
        // The picture's upper left corner stays where it was placed, and its size becomes that of
        // the words plus the margins on both sides.
        if (isPicture(shape) && layout.fitting == GroupLayout::Around)
            code = stretchAround(*shape, texts.size() + QSizeF(margins.x(), margins.y()));
        else if (isPicture(shape) && layout.fitting == GroupLayout::Beside)
            code = standBeside(*shape, target, lineHeight, layout.gap);
        if (failed(code))
            return code;
        if (isPicture(shape))
            *covered |= shape->frame();
    }
    return S_OK;
}
