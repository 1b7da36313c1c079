#include "zenpando/diagram/apply/user_content.h"

#include "host/document/fillformat.h"
#include "host/document/pictureformat.h"
#include "host/document/placeholder.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textbody.h"
#include "zenpando/beautify/apply/takencontent.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/pictures/picture_crops.h"
#include "zenpando/document/pictures/pictures.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/shapes/shape_text.h"

#include <QRegularExpression>

#include <algorithm>
#include <set>

using namespace BEAUTIFYDOCUMENT;

namespace
{

// Words; where a script has no blanks between them, its letters.
QStringList wordsOf(const QString& text)
{
    QStringList words;
    bool goesOn = false;
    for (const QChar letter : text) {
        const bool standsAlone = letter.script() >= QChar::Script_Bopomofo && letter.script() <= QChar::Script_Yi;
        const bool isPart = letter.isLetterOrNumber() || letter.isMark() || letter.isSurrogate();
        if (isPart && goesOn && !standsAlone)
            words.last().append(letter.toCaseFolded());
        else if (isPart)
            words.append(QString(letter.toCaseFolded()));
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
    const text::TextBody* body = shape.drawing().textBody();
    return (body ? body->text() : QString()).split(QChar::CarriageReturn);
}

// The whole text led there, so all shapes with words of it do.
HRESULT takeShapeLink(const Shape& source, const ShapeRange& diagram)
{
    const QStringList said = wordsOf(paragraphsOf(source).join(QLatin1Char(' ')));
    HRESULT found = E_FAIL;
    for (drawing::AbstractShape* shape : collectRangeShapes(diagram, Collect::Leaves)) {
        const QStringList words = wordsOf(paragraphsOf(shape->api()).join(QLatin1Char(' ')));
        if (words.isEmpty() ||
            !std::all_of(words.begin(), words.end(), [&](const QString& word) { return said.contains(word); }))
            continue;
        found = shape->api().takeLinkAndDescription(source);
        if (failed(found))
            return found;
    }
    return found;
}

// Finds the user's letters again in the diagram, which may have cut his paragraphs into headings and details and has no
// blanks or typed numbers that he had.
class DiagramLetters
{
public:
    struct Place {
        text::TextBody* body = nullptr; // null where the diagram doesn't have the letter
        int position = 0;
    };

    explicit DiagramLetters(const ShapeRange& diagram)
    {
        for (text::TextBody* body : textsOf(diagram))
            for (int number = 0; number < body->paragraphCount(); ++number)
                if (const Paragraph one = read(*body, body->paragraph(number)); !one.letters.isEmpty())
                    m_paragraphs.push_back(one);
    }

    // One for each character of the text. Each paragraph of the diagram serves once.
    std::vector<Place> placesOf(text::TextBody& source)
    {
        std::vector<Place> places(size_t(source.length()));
        for (int number = 0; number < source.paragraphCount(); ++number) {
            const Paragraph own = read(source, source.paragraph(number));
            for (int at = 0; at < own.letters.size();) {
                Paragraph* found = own.isBetweenWords(at) ? findAt(own, at) : nullptr;
                if (!found) {
                    ++at;
                    continue;
                }
                const int begin = std::max(0, found->letters.indexOf(own.letters.mid(at)));
                found->isUsed = true;
                for (int i = begin; i < found->letters.size() && at < own.letters.size(); ++i)
                    places[size_t(own.positions[size_t(at++)])] = {found->body, found->positions[size_t(i)]};
            }
        }
        return places;
    }

private:
    struct Paragraph {
        text::TextBody* body;
        QString letters;
        std::vector<int> positions; // of each in the body
        bool isUsed = false;

        bool isBetweenWords(int letter) const
        {
            return letter == 0 || letter == letters.size() ||
                   positions[size_t(letter)] > positions[size_t(letter - 1)] + 1 ||
                   !letters[letter - 1].isLetterOrNumber() || !letters[letter].isLetterOrNumber();
        }
    };

    static Paragraph read(text::TextBody& body, const text::TextSpan& span)
    {
        Paragraph paragraph{&body, {}, {}};
        const QString text = body.text(span.start, span.length);
        for (int i = 0; i < text.size(); ++i)
            if (!text[i].isSpace()) {
                paragraph.letters.append(text[i]);
                paragraph.positions.push_back(span.start + i);
            }
        return paragraph;
    }

    // The longest that the rest of a text begins with, else one that has all the rest.
    Paragraph* findAt(const Paragraph& text, int at)
    {
        const QString rest = text.letters.mid(at);
        Paragraph* found = nullptr;
        for (Paragraph& one : m_paragraphs)
            if (!one.isUsed && rest.startsWith(one.letters) && text.isBetweenWords(at + one.letters.size()) &&
                (!found || one.letters.size() > found->letters.size()))
                found = &one;
        for (Paragraph& one : m_paragraphs)
            if (!found && at == 0 && !one.isUsed && one.letters.contains(rest))
                found = &one;
        return found;
    }

    std::vector<Paragraph> m_paragraphs;
};

// A few words within their paragraph. What all of it has was its style, and the diagram has its own.
bool standsOut(const text::TextBody& body, const text::TextSpan& run, quint32 mark)
{
    if (body.runProperties(run.start).get(mark) <= 0)
        return false;
    const text::TextSpan around = body.paragraph(body.paragraphAt(run.start));
    for (int number = 0; number < body.runCount(); ++number)
        if (const text::TextSpan other = body.run(number);
            other.start >= around.start && other.start < around.start + around.length &&
            body.runProperties(other.start).get(mark) <= 0 && !body.text(other.start, other.length).trimmed().isEmpty())
            return true;
    return false;
}

HRESULT takeRunMarks(text::TextBody& source, DiagramLetters& diagram)
{
    const std::vector<DiagramLetters::Place> places = diagram.placesOf(source);
    for (int number = 0; number < source.runCount(); ++number) {
        const text::TextSpan run = source.run(number);
        const text::PropertySet format = source.runProperties(run.start);
        text::PropertySet marks;
        for (const quint32 kind : {text::RunClickLink, text::RunHoverLink, text::RunBaseline, text::RunStrike})
            if (format.isOwn(kind))
                marks.put(kind, *format.find(kind));
        for (const quint32 kind : {text::RunBold, text::RunItalic, text::RunUnderline})
            if (standsOut(source, run, kind))
                marks.put(kind, *format.find(kind));
        if (marks.own().empty() || source.text(run.start, run.length).trimmed().isEmpty())
            continue;
        bool isFound = false;
        for (int from = run.start; from < run.start + run.length;) {
            const DiagramLetters::Place first = places[size_t(from)];
            DiagramLetters::Place last = first;
            for (++from; from < run.start + run.length; ++from) {
                const DiagramLetters::Place& next = places[size_t(from)];
                if (next.body && (next.body != first.body || next.position < last.position))
                    break;
                if (next.body)
                    last = next;
            }
            if (!first.body)
                continue;
            isFound = true;
            if (const HRESULT code = first.body->apply(marks, first.position, last.position + 1 - first.position);
                failed(code))
                return code;
        }
        if (const bool leads = format.isOwn(text::RunClickLink) || format.isOwn(text::RunHoverLink); leads && !isFound)
            return E_FAIL;
    }
    return S_OK;
}

bool isAmount(const QString& text)
{
    static const QRegularExpression sign(QStringLiteral("[%‰°+\\p{Sc}]"));
    return text.contains(sign);
}

// "03", "4.", "(5)" and "Step 6" are. "3" may as well say how many there are.
bool isWrittenAsCounter(const QString& text)
{
    static const QRegularExpression written(QStringLiteral("^\\W*(0\\d|[a-z]+\\W*\\d+|\\d+\\s*[.)）、:：．])\\W*$"),
                                            QRegularExpression::CaseInsensitiveOption |
                                                QRegularExpression::UseUnicodePropertiesOption);
    return written.match(text).hasMatch();
}

Shape* namedSource(_Slide& slide, const Shape& picture)
{
    bool isNumber = false;
    const int id = const_cast<Shape&>(picture).tags().value(TagKey::shapeGuid).toInt(&isNumber);
    return isNumber ? slide.shapes().findById(id) : nullptr;
}

HRESULT copyPicture(Shape& source, Shape& place)
{
    const drawing::PictureAtomPtr atom = getPictureBlipAtom(&source.drawing());
    if (!atom)
        return E_FAIL;
    if (place.picture().isNull()) {
        const HRESULT code = place.fillFormat().visible() ? place.fillFormat().setPicture(atom) : E_FAIL;
        return failed(code) ? code : place.takeLinkAndDescription(source);
    }
    CropState shown;
    CropState room;
    HRESULT code = source.picture().isNull() ? place.picture().replace(atom)
                                             : place.drawing().setPicture(source.drawing().picture());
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
    QHash<QString, int> needed;
    for (const QString& word : wordsOf(paragraph))
        ++needed[word];
    for (auto word = needed.constBegin(); word != needed.constEnd(); ++word)
        if (m_words.value(word.key()) < word.value())
            return false;
    for (auto word = needed.constBegin(); word != needed.constEnd(); ++word)
        m_words[word.key()] -= word.value();
    return true;
}

DiagramWords::Taken DiagramWords::take(const Shape& source, const QStringList& counters)
{
    const QStringList paragraphs = paragraphsOf(source);
    const QStringList own = countersAmong(paragraphs);
    int taken = 0;
    int left = 0;
    for (const QString& paragraph : paragraphs) {
        if (wordsOf(paragraph).isEmpty() || own.contains(paragraph) || counters.contains(paragraph))
            continue;
        const QString rest = withoutTypedNumber(paragraph);
        ++(takeParagraph(paragraph) || (!wordsOf(rest).isEmpty() && takeParagraph(rest)) ? taken : left);
    }
    return left == 0 ? Taken::All : taken > 0 ? Taken::Some : Taken::None;
}

QString withoutTypedNumber(const QString& paragraph)
{
    static const QRegularExpression number(QStringLiteral(
        "^\\s*[(（]?(\\d{1,2}|[A-Za-z]|[ivxIVX]{2,4}|[一二三四五六七八九十]{1,3})\\s*[.)）、:：．](?!\\d)|"
        "^\\s*(\\d{1,2}|[①-⑳])(?=\\s|$)"));
    QString rest = paragraph;
    return rest.remove(number);
}

QStringList countersAmong(const QStringList& texts)
{
    static const QRegularExpression digits(QStringLiteral("\\d+"));
    std::set<int> numbers;
    QStringList numbered;
    QStringList counters;
    for (const QString& text : texts) {
        if (!isCounter(text) || isAmount(text))
            continue;
        if (const QString number = digits.match(text).captured(); !number.isEmpty()) {
            numbers.insert(number.toInt());
            numbered.append(text);
        } else {
            counters.append(text);
        }
    }
    // One follows the other. They begin with 1, unless the way they are written tells that they go on.
    const bool areSeries = !numbers.empty() && *numbers.rbegin() - *numbers.begin() == int(numbers.size()) - 1 &&
                           (*numbers.begin() == 1 ||
                            (numbers.size() > 1 && std::all_of(numbered.begin(), numbered.end(), isWrittenAsCounter)));
    return areSeries ? counters + numbered : counters;
}

QStringList countersIn(const ShapeRange& shapes)
{
    QStringList paragraphs;
    for (drawing::AbstractShape* shape : collectRangeShapes(shapes, Collect::Leaves))
        paragraphs += paragraphsOf(shape->api());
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
    constexpr double gap = 20; // that arrows leave to what they join; points
    std::vector<Shape*> all = texts;
    for (drawing::AbstractShape* shape : collectRangeShapes(shapes, Collect::Leaves)) {
        Shape& one = shape->api();
        const QRectF rect = shapeRectF(&one).adjusted(-gap, -gap, gap, gap);
        const auto adorns = [&](Shape* text) { return rect.intersects(shapeRectF(text)); };
        if (isTextlessShape(&one) && !one.hasLink() && std::any_of(texts.begin(), texts.end(), adorns))
            all.push_back(&one);
    }
    return ShapeRange(all);
}

ShapeRange emptyTexts(const ShapeRange& shapes)
{
    std::vector<Shape*> empty;
    for (Shape* shape : shapes) {
        const auto kind = PlaceholderKind(shape->placeholderKind());
        const bool isForText =
            placeholder::areAlike(kind, PlaceholderKind::Body) || shape->type() == ShapeType::TextBox;
        if (isForText && !showsPicture(*shape) && !TakenContent().holdsContent(*shape))
            empty.push_back(shape);
    }
    return ShapeRange(empty);
}

HRESULT takeTextMarks(const ShapeRange& texts, const ShapeRange& diagram)
{
    DiagramLetters letters(diagram);
    for (Shape* source : texts) {
        text::TextBody* body = source->drawing().textBody();
        if (const HRESULT code = body ? takeRunMarks(*body, letters) : S_OK; failed(code))
            return code;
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
        const auto source = std::find_if(sources.begin(), sources.end(),
                                         [&](const Shape* one) { return name == QString::number(one->id()); });
        if (!name.isEmpty() && source != sources.end() && std::find(named.begin(), named.end(), *source) == named.end())
            named.push_back(*source);
    }
    return ShapeRange(named);
}
