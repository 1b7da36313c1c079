#include "zenpando/diagram/apply/user_content.h"

#include "host/document/fillformat.h"
#include "host/document/pictureformat.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textbody.h"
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

QString withoutTypedNumber(const QString& paragraph)
{
    static const QRegularExpression number(
        QStringLiteral("^\\s*[(（]?(\\d{1,2}|[A-Za-z]|[ivxIVX]{2,4}|[一二三四五六七八九十]{1,3})\\s*[.)）、:：．](?!\\d)|"
                       "^\\s*(\\d{1,2}|[①-⑳])(?=\\s|$)"));
    QString rest = paragraph;
    return rest.remove(number);
}

std::vector<text::TextBody*> textsOf(const ShapeRange& shapes)
{
    std::vector<text::TextBody*> texts;
    for (drawing::AbstractShape* shape : collectRangeShapes(shapes, Collect::Leaves))
        if (text::TextBody* body = shape->textBody(); body && body->hasText())
            texts.push_back(body);
    return texts;
}

bool hasLinkAt(const text::TextBody& body, int position)
{
    const text::PropertySet format = body.runProperties(position);
    return format.isOwn(text::RunClickLink) || format.isOwn(text::RunHoverLink);
}

HRESULT setLink(const std::vector<text::TextBody*>& texts, const QString& words, const text::PropertySet& link)
{
    for (text::TextBody* body : texts) {
        const QString text = body->text();
        for (int at = text.indexOf(words); at >= 0; at = text.indexOf(words, at + words.size()))
            if (!hasLinkAt(*body, at))
                return body->apply(link, at, words.size());
    }
    return E_FAIL;
}

HRESULT takeTextLinks(const text::TextBody& source, const std::vector<text::TextBody*>& texts)
{
    for (int number = 0; number < source.runCount(); ++number) {
        const text::TextSpan run = source.run(number);
        const text::PropertySet format = source.runProperties(run.start);
        text::PropertySet link;
        for (const quint32 kind : {text::RunClickLink, text::RunHoverLink})
            if (format.isOwn(kind))
                link.put(kind, *format.find(kind));
        const QString words = source.text(run.start, run.length).trimmed();
        if (link.own().empty() || words.isEmpty())
            continue;
        if (const HRESULT code = setLink(texts, words, link); failed(code))
            return code;
    }
    return S_OK;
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
        return S_OK;
    if (place.picture().isNull())
        return place.fillFormat().visible() ? place.fillFormat().setPicture(atom) : S_OK;
    CropState shown;
    CropState room;
    HRESULT code = source.picture().isNull() ? place.picture().replace(atom)
                                             : place.drawing().setPicture(source.drawing().picture());
    if (source.picture().isNull())
        return failed(code) ? code : place.picture().cropToFill();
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

DiagramWords::Taken DiagramWords::take(const Shape& source)
{
    const text::TextBody* body = source.drawing().textBody();
    int taken = 0;
    int left = 0;
    for (const QString& paragraph : (body ? body->text() : QString()).split(QChar::CarriageReturn)) {
        if (wordsOf(withoutTypedNumber(paragraph)).isEmpty())
            continue;
        ++(takeParagraph(paragraph) || takeParagraph(withoutTypedNumber(paragraph)) ? taken : left);
    }
    return left == 0 ? Taken::All : taken > 0 ? Taken::Some : Taken::None;
}

ShapeRange replaceableTexts(const ShapeRange& shapes)
{
    std::vector<Shape*> texts;
    for (drawing::AbstractShape* shape : collectRangeShapes(shapes, Collect::Leaves)) {
        Shape& one = shape->api();
        const bool isObject = shape->hasTable() || shape->hasChart() || shape->hasSmartArt() || shape->hasMedia() ||
                              shape->isEmbeddedObject() || !one.picture().isNull();
        if (!isObject && shapeHasText(&one))
            texts.push_back(&one);
    }
    std::vector<Shape*> all = texts;
    for (drawing::AbstractShape* shape : collectRangeShapes(shapes, Collect::Leaves)) {
        Shape& one = shape->api();
        const QRectF rect = shapeRectF(&one);
        const auto adorns = [&](Shape* text) { return rect.intersects(shapeRectF(text)); };
        if (isTextlessShape(&one) && !one.hasLink() && std::any_of(texts.begin(), texts.end(), adorns))
            all.push_back(&one);
    }
    return ShapeRange(all);
}

HRESULT takeLinks(const ShapeRange& texts, const ShapeRange& diagram)
{
    const std::vector<text::TextBody*> places = textsOf(diagram);
    for (Shape* source : texts) {
        const text::TextBody* body = source->drawing().textBody();
        if (const HRESULT code = body ? takeTextLinks(*body, places) : S_OK; failed(code))
            return code;
        if (!source->hasLink())
            continue;
        for (Shape* shape : diagram)
            if (const HRESULT code = shape->takeLinkAndDescription(*source); failed(code))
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
