/*
 * Copies an SVG drawing token by token and returns the copy, or a null array when the drawing is
 * refused. Only elements, their attributes and text are written; other tokens, such as comments,
 * document types and processing instructions, are passed over. Images must carry their pixels in a
 * data address and share one budget. Meanwhile DrawnElements collects the tree of written elements
 * with their references, and after the last token it judges how much they would draw.
 */
#include "host/drawing/safesvg.h"

#include "host/drawing/pictureheader.h"

#include <QHash>
#include <QXmlStreamReader>
#include <QXmlStreamWriter>

#include <vector>

namespace ovpt
{

namespace
{

constexpr int maximumDepth = 200;
constexpr qint64 maximumDrawnElements = 1'000'000;

// The reader doesn't split prefixes here, as its namespace processing is off. "xlink:href" gives
// "href"; without a colon indexOf is −1 and the whole name stays.
QString localName(const QStringRef& qualified)
{
    return qualified.mid(qualified.indexOf(QLatin1Char(':')) + 1).toString();
}

QString address(const QXmlStreamAttributes& attributes)
{
    for (const QXmlStreamAttribute& attribute : attributes)
        if (localName(attribute.qualifiedName()) == QLatin1String("href"))
            return attribute.value().trimmed().toString();
    return {};
}

// Pixels of the picture that an address holds; −1 when it leads elsewhere or can't be shown.
// A drawing inside the drawing would be read by another reader, without these precautions.
qint64 pixelsOf(const QString& address)
{
    if (!address.startsWith(QLatin1String("data:"), Qt::CaseInsensitive))
        return -1;
    const QByteArray encoded = address.mid(address.indexOf(QLatin1Char(',')) + 1).toLatin1();
    const PictureHeader header = readPictureHeader(QByteArray::fromBase64(encoded));
    const bool isHarmless = header.kind == PictureHeader::Kind::Raster && header.isDrawable();
    // Widened before the multiplication, as the product of two large sides can exceed an int.
    return isHarmless ? qint64(header.size.width()) * header.size.height() : -1;
}

// Counts what is drawn when every reference is followed. References may multiply without end.
class DrawnElements
{
public:
    // Returns the element's index, which its children pass as parent; −1 stands for no parent.
    // When an id occurs twice, the first one counts.
    int add(int parent, const QString& id, const QString& reference)
    {
        const int index = static_cast<int>(m_elements.size());
        m_elements.push_back({{}, reference, 0, false});
        if (parent >= 0)
            m_elements[parent].children.push_back(index);
        if (!id.isEmpty() && !m_byId.contains(id))
            m_byId.insert(id, index);
        return index;
    }

    // Index 0 is the root, the first element added, and the count starts from there.
    bool areFew() { return m_elements.empty() || count(0, 0) <= maximumDrawnElements; }

private:
    struct Element {
        std::vector<int> children;
        QString reference;
        qint64 count;
        bool entered;
    };

    // Counts an element with its children and what it refers to. A group of ten paths counts 11, a
    // use of it 12, and a group with ten such uses 121.
    qint64 count(int index, int depth)
    {
        // The reference stays valid through the recursion, because no element is added while
        // counting.
        Element& element = m_elements[index];
        // Zero means not counted yet, since a finished count is at least 1. Keeping the result
        // means that an element used many times is walked once.
        if (element.count > 0)
            return element.count;
        // An element met again on its own path refers to itself in a circle, which counts as too
        // many. The depth limit of 800 bounds the recursion for long chains of references.
        if (element.entered || depth > 4 * maximumDepth)
            return maximumDrawnElements + 1;
        element.entered = true;
        qint64 sum = 1;
        if (!element.reference.isEmpty() && m_byId.contains(element.reference))
            sum += count(m_byId.value(element.reference), depth + 1);
        for (const int child : element.children)
            sum = std::min(sum + count(child, depth + 1), maximumDrawnElements + 1);
        element.entered = false;
        return element.count = sum;
    }

    std::vector<Element> m_elements;
    QHash<QString, int> m_byId;
};

} // namespace

QByteArray safeSvg(const QByteArray& svg)
{
    if (svg.size() > maximumSvgBytes)
        return {};
    QByteArray result;
    QXmlStreamReader reader(svg);
    QXmlStreamWriter writer(&result);
    reader.setNamespaceProcessing(false); // drawings often lack a declaration, which does no harm
    DrawnElements drawn;
    // Indexes of the elements written but not yet closed, innermost last.
    std::vector<int> open;
    qint64 freePixels = maximumPixels; // for all pictures in it
    while (!reader.atEnd()) {
        const QXmlStreamReader::TokenType token = reader.readNext();
        if (token == QXmlStreamReader::Characters) {
            writer.writeCharacters(reader.text().toString());
        } else if (token == QXmlStreamReader::EndElement) {
            writer.writeEndElement();
            open.pop_back();
        } else if (token == QXmlStreamReader::StartElement) {
            const QXmlStreamAttributes attributes = reader.attributes();
            const QString name = localName(reader.qualifiedName());
            const qint64 pixels = name == QLatin1String("image") ? pixelsOf(address(attributes)) : 0;
            if (open.size() >= maximumDepth || pixels < 0 || pixels > freePixels) {
                // Takes the end tag along with the content, so no EndElement arrives for an
                // element that was never pushed, and open stays in step with the writer.
                reader.skipCurrentElement();
                continue;
            }
            freePixels -= pixels;
            // Drops the leading "#" so that the reference can be looked up among the ids.
            const QString reference = name == QLatin1String("use") ? address(attributes).mid(1) : QString();
            open.push_back(drawn.add(open.empty() ? -1 : open.back(), attributes.value(QLatin1String("id")).toString(),
                                     reference));
            writer.writeStartElement(reader.qualifiedName().toString());
            for (const QXmlStreamAttribute& attribute : attributes)
                writer.writeAttribute(attribute.qualifiedName().toString(), attribute.value().toString());
        }
    }
    // An error anywhere, even a missing end, discards what was already written.
    return !reader.hasError() && drawn.areFew() ? result : QByteArray();
}

} // namespace ovpt
