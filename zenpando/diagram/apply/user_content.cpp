/*
 * Finds out, word by word, which of the user's texts a diagram has taken over, and carries across
 * what the words alone don't bring: letter marks, links and pictures. DiagramWords holds the
 * diagram's words as a stock with counts, and each paragraph that is found draws its words from
 * it. replaceableTexts names the candidates and countersIn the numbering to overlook, so both are
 * wanted before the first take. takeTextMarks and copyPictureFills read the source shapes and
 * write to the diagram, so the sources must still stand on the slide then.
 */
#include "zenpando/diagram/apply/user_content.h"

#include "host/document/fillformat.h"
#include "host/document/pictureformat.h"
#include "host/document/placeholder.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textbody.h"
#include "zenpando/beautify/apply/takencontent.h"
#include "zenpando/diagram/apply/diagram_letters.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/pictures/picture_crops.h"
#include "zenpando/document/pictures/pictures.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/shapes/shape_text.h"

#include <QRegularExpression>

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace
{

// Words; where a script has no blanks between them, its letters.
QStringList wordsOf(const QString& text)
{
    // "Plan B-3" gives "plan", "b" and "3": signs and blanks only divide, and case is folded so
    // that a diagram in capitals still matches.
    QStringList words;
    bool goesOn = false;
    for (const QChar letter : text) {
        // The range holds Bopomofo, Han and Yi.
        const bool standsAlone = letter.script() >= QChar::Script_Bopomofo && letter.script() <= QChar::Script_Yi;
        // Letters beyond 16 bits come as two surrogates. Both count as parts, or such a letter
        // would vanish from the comparison.
        const bool isPart = letter.isLetterOrNumber() || letter.isMark() || letter.isSurrogate();
        if (isPart && goesOn && !standsAlone)
            words.last().append(letter.toCaseFolded());
        else if (isPart)
            words.append(QString(letter.toCaseFolded()));
        // It is true only after a letter has been added, so words.last() above never meets an
        // empty list. A letter that stands alone also ends its word: "图A" gives "图" and "a".
        goesOn = isPart && !standsAlone;
    }
    return words;
}

std::vector<text::TextBody*> textsOf(const ShapeRange& shapes)
{
    std::vector<text::TextBody*> texts;
    for (drawing::AbstractShape* shape : collectRangeShapes(shapes, Collect::Leaves))
        if (text::TextBody* body = shape->textBody(); body && body->hasText())
            texts.push_back(body);
    return texts;
}

bool showsPicture(const Shape& shape)
{
    return !shape.picture().isNull() || shape.fillFormat().type() == FillFormatType::Picture;
}

QStringList paragraphsOf(const Shape& shape)
{
    // A shape without text gives one empty paragraph, not an empty list, so callers have to pass
    // over paragraphs without words.
    const text::TextBody* body = shape.drawing().textBody();
    return (body ? body->text() : QString()).split(QChar::CarriageReturn);
}

// The whole text led there, so all shapes with words of it do.
HRESULT takeShapeLink(const Shape& source, const ShapeRange& diagram)
{
    const QStringList said = wordsOf(paragraphsOf(source).join(QLatin1Char(' ')));
    // This stays when no shape of the diagram matches, so a link that would get lost makes the
    // call fail.
    HRESULT found = E_FAIL;
    for (drawing::AbstractShape* shape : collectRangeShapes(diagram, Collect::Leaves)) {
        const QStringList words = wordsOf(paragraphsOf(shape->api()).join(QLatin1Char(' ')));
        // Compared the other way round than in DiagramWords: the diagram's shape may say less than
        // the source, but nothing else, and repeats don't matter. Blank shapes are passed over
        // first, since all_of is true for an empty list and would give them the link.
        if (words.isEmpty() ||
            !std::all_of(words.begin(), words.end(), [&](const QString& word) { return said.contains(word); }))
            continue;
        found = shape->api().takeLinkAndDescription(source);
        if (failed(found))
            return found;
    }
    return found;
}

Shape* namedSource(_Slide& slide, const Shape& picture)
{
    // The tag holds the id of a slide's shape as a decimal number. A missing tag or other text
    // doesn't convert and names no source.
    bool isNumber = false;
    const int id = const_cast<Shape&>(picture).tags().value(TagKey::shapeGuid).toInt(&isNumber);
    return isNumber ? slide.shapes().findById(id) : nullptr;
}

HRESULT copyPicture(Shape& source, Shape& place)
{
    // Without picture data it fails before the place is touched.
    const drawing::PictureAtomPtr atom = getPictureBlipAtom(&source.drawing());
    if (!atom)
        return E_FAIL;
    // A place that is no picture itself takes the image as its fill, but only where its fill is
    // visible.
    if (place.picture().isNull()) {
        const HRESULT code = place.fillFormat().visible() ? place.fillFormat().setPicture(atom) : E_FAIL;
        return failed(code) ? code : place.takeLinkAndDescription(source);
    }
    // The crop of the source and that of the place. Both are read only when source and place are
    // pictures, and after the place has got its new image.
    CropState shown;
    CropState room;
    HRESULT code = source.picture().isNull() ? place.picture().replace(atom)
                                             : place.drawing().setPicture(source.drawing().picture());
    // A source that is only filled with a picture has no picture crop to carry over, so the image
    // is cropped to fill the place.
    if (source.picture().isNull()) {
        if (succeeded(code))
            code = place.picture().cropToFill();
        return failed(code) ? code : place.takeLinkAndDescription(source);
    }
    if (succeeded(code))
        code = readPictureCrop(&source, &shown);
    if (succeeded(code))
        code = readPictureCrop(&place, &room);
    if (succeeded(code))
        code = applyFixedRegionPictureCrop(shown, room, &place);
    return failed(code) ? code : place.takeLinkAndDescription(source);
}

} // namespace

DiagramWords::DiagramWords(const ShapeRange& diagram)
{
    for (const text::TextBody* body : textsOf(diagram))
        for (const QString& word : wordsOf(body->text()))
            ++m_words[word];
}

DiagramWords::DiagramWords(const QString& text)
{
    for (const QString& word : wordsOf(text))
        ++m_words[word];
}

bool DiagramWords::takeParagraph(const QString& paragraph)
{
    // Counted first, since a paragraph with "red" twice needs it twice in the stock.
    QHash<QString, int> needed;
    for (const QString& word : wordsOf(paragraph))
        ++needed[word];
    // All words are checked before one is drawn. A paragraph that fails halfway would otherwise
    // use up words that a later text needs. Unknown words count as 0.
    for (auto word = needed.constBegin(); word != needed.constEnd(); ++word)
        if (m_words.value(word.key()) < word.value())
            return false;
    for (auto word = needed.constBegin(); word != needed.constEnd(); ++word)
        m_words[word.key()] -= word.value();
    return true;
}

DiagramWords::Taken DiagramWords::take(const Shape& source, const QStringList& counters)
{
    // A text with nothing to look for, such as a shape without words or with counters only, comes
    // back as All, so adornments go along with the texts. Words drawn stay drawn, even when the
    // answer is Some.
    const QStringList paragraphs = paragraphsOf(source);
    const QStringList own = countersAmong(paragraphs);
    int taken = 0;
    int left = 0;
    for (const QString& paragraph : paragraphs) {
        if (wordsOf(paragraph).isEmpty() || own.contains(paragraph) || counters.contains(paragraph))
            continue;
        // For "A. Sow" the rest is " Sow" and the number "A.", which ends in a sign, so the rest
        // is looked for first. For "3 apples" the number is "3", so the whole paragraph comes
        // first and the 3 is only given up if that fails.
        const QString rest = withoutTypedNumber(paragraph);
        const QString number = paragraph.left(paragraph.size() - rest.size()).trimmed();
        QStringList forms{paragraph, rest};
        // The "A" of "A. Sow" isn't in the diagram, but may be a word of another paragraph. "3" can be an amount.
        if (!number.isEmpty() && !number.back().isLetterOrNumber())
            std::reverse(forms.begin(), forms.end());
        const auto isThere = [this](const QString& form) { return !wordsOf(form).isEmpty() && takeParagraph(form); };
        // A form that isn't there draws nothing, and any_of stops at the first that is, so a
        // paragraph is paid for once at most.
        ++(std::any_of(forms.begin(), forms.end(), isThere) ? taken : left);
    }
    return left == 0 ? Taken::All : taken > 0 ? Taken::Some : Taken::None;
}

QString withoutTypedNumber(const QString& paragraph)
{
    // The first pattern wants a sign after the number and no digit behind it: "2) Sow" loses "2)",
    // while "3.5 tons" stays whole. The second takes one or two digits before a blank or the end,
    // so "12 months" loses its 12 but "2024 plan" keeps its year. Blanks after the number stay.
    static const QRegularExpression number(QStringLiteral(
        "^\\s*[(（]?(\\d{1,2}|[A-Za-z]|[ivxIVX]{2,4}|[一二三四五六七八九十]{1,3})\\s*[.)）、:：．](?!\\d)|"
        "^\\s*(\\d{1,2}|[①-⑳])(?=\\s|$)"));
    QString rest = paragraph;
    return rest.remove(number);
}

QStringList countersIn(const ShapeRange& shapes)
{
    QStringList paragraphs;
    for (drawing::AbstractShape* shape : collectRangeShapes(shapes, Collect::Leaves))
        paragraphs += paragraphsOf(shape->api());
    // The paragraphs of all shapes are judged together, as a numbering may have each number in a
    // shape of its own.
    return countersAmong(paragraphs);
}

ShapeRange replaceableTexts(const ShapeRange& shapes)
{
    std::vector<Shape*> texts;
    for (drawing::AbstractShape* shape : collectRangeShapes(shapes, Collect::Leaves)) {
        Shape& one = shape->api();
        const bool isObject = shape->hasTable() || shape->hasChart() || shape->hasSmartArt() || shape->hasMedia() ||
                              shape->isEmbeddedObject() || shape->isEquation() || shape->isWebShape() ||
                              showsPicture(one);
        if (!isObject && shapeHasText(&one))
            texts.push_back(&one);
    }
    // The texts lead the result and the adornments follow. replaceTexts keeps this order and
    // stacks the diagram above the first one taken.
    std::vector<Shape*> all = texts;
    std::vector<Shape*> frames; // of icons, beside texts
    for (drawing::AbstractShape* shape : collectRangeShapes(shapes, Collect::Leaves)) {
        Shape& one = shape->api();
        // A shape with a link is no mere adornment: takeShapeLink would find no words to hand its
        // link to.
        if (!isTextlessShape(&one) || one.hasLink())
            continue;
        const QRectF rect = shapeRectF(&one);
        // Arrows leave a gap to what they join, and large signs one as large as they are.
        const double gap = std::clamp(std::min(rect.width(), rect.height()), 20.0, 60.0); // points
        const auto adorns = [&](Shape* text) {
            return rect.adjusted(-gap, -gap, gap, gap).intersects(shapeRectF(text));
        };
        const auto holds = [&](Shape* frame) { return shapeRectF(frame).contains(rect.center()); };
        const bool isBeside = std::ranges::any_of(texts, adorns);
        // An icon too far from the texts still counts when its centre lies in a frame that was met
        // earlier in this loop.
        if (!isBeside && std::ranges::none_of(frames, holds))
            continue;
        all.push_back(&one);
        // Only shapes clear of all texts become frames. A panel behind a text would otherwise draw
        // in whatever else stands on it.
        if (std::ranges::none_of(texts, [&](Shape* text) { return rect.intersects(shapeRectF(text)); }))
            frames.push_back(&one);
    }
    return ShapeRange(all);
}

ShapeRange emptyTexts(const ShapeRange& shapes)
{
    std::vector<Shape*> empty;
    for (Shape* shape : shapes) {
        const auto kind = PlaceholderKind(shape->placeholderKind());
        // A text box with a fill or a visible line shows something even without text, so it isn't
        // taken for empty. Places for body content are, whatever their fill.
        const bool isPanel = shape->fill() || shape->line().isVisible();
        const bool isForText =
            placeholder::areAlike(kind, PlaceholderKind::Body) || (shape->type() == ShapeType::TextBox && !isPanel);
        if (isForText && !showsPicture(*shape) && !TakenContent().holdsContent(*shape))
            empty.push_back(shape);
    }
    return ShapeRange(empty);
}

HRESULT takeTextMarks(const ShapeRange& texts, const ShapeRange& diagram)
{
    DiagramLetters letters(textsOf(diagram));
    for (Shape* source : texts) {
        text::TextBody* body = source->drawing().textBody();
        // A failure leaves the marks set so far in the diagram. It is for the caller's step to
        // take them back.
        if (const HRESULT code = body ? letters.takeMarks(*body) : S_OK; failed(code))
            return code;
        // copyPicture hands on the links of pictures, which needn't have words that takeShapeLink
        // could match.
        if (source->hasLink() && !showsPicture(*source))
            if (const HRESULT code = takeShapeLink(*source, diagram); failed(code))
                return code;
    }
    return S_OK;
}

HRESULT copyPictureFills(_Slide& slide, const ShapeRange& diagram)
{
    for (drawing::AbstractShape* shape : collectRangeShapes(diagram, Collect::Leaves)) {
        Shape* source = namedSource(slide, shape->api());
        // Shapes that name no shape of the slide, or themselves, keep the picture they came with.
        if (!source || source == &shape->api())
            continue;
        if (const HRESULT code = copyPicture(*source, shape->api()); failed(code))
            return code;
    }
    return S_OK;
}

ShapeRange sourcesOfPictures(const ShapeRange& sources, const ShapeRange& diagram)
{
    std::vector<Shape*> named;
    for (drawing::AbstractShape* shape : collectRangeShapes(diagram, Collect::Leaves)) {
        const QString name = shape->api().tags().value(TagKey::shapeGuid);
        // Unlike namedSource this looks only among the given sources, not on the whole slide.
        const auto source = std::find_if(sources.begin(), sources.end(),
                                         [&](const Shape* one) { return name == QString::number(one->id()); });
        // Several pictures may name the same source. It is listed once, so that a caller who
        // removes the list doesn't meet it twice.
        if (!name.isEmpty() && source != sources.end() && std::find(named.begin(), named.end(), *source) == named.end())
            named.push_back(*source);
    }
    return ShapeRange(named);
}
