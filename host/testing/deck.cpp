/*
 * Builds presentations for tests in chained calls, paints and saves them, and unpacks saved files.
 * A deck remembers the slide and the shape added last, so slide() has to come before the calls
 * that add shapes, and those before at(), text() and fill(). A step that reports failure throws
 * with its name, so a test stops where the building went wrong. The functions that make a deck
 * start the test application first.
 */
#include "host/testing/deck.h"

#include "host/document/application.h"
#include "host/drawing/slidepainter.h"
#include "host/package/journal.h"
#include "host/testing/testruntime.h"

#include <QBuffer>

#include <zip.h>

#include <stdexcept>

namespace
{

constexpr float margin = 60; // points
constexpr float side = 120;

void check(bool done, const char* what)
{
    if (!done)
        throw std::runtime_error(std::string("can't build the deck: ") + what);
}

} // namespace

Deck::Deck(std::shared_ptr<_Presentation> presentation)
    : m_presentation(std::move(presentation))
{
}

Deck& Deck::slide(int layoutCode)
{
    m_slide = slides().add(0, layoutCode).item(1);
    // The old shape is on another slide. Without this, tagged() would still mark that shape
    // instead of the new slide.
    m_shape = nullptr;
    check(m_slide, "slide");
    return *this;
}

Deck& Deck::shape(const QString& name)
{
    // Each shape starts 10 points further right and down, so none hides another completely: the
    // third on an empty slide lies at 60 + 10 * 2 = 80.
    const float place = margin + 10 * m_slide->shapes().count();
    m_shape = m_slide->shapes().addShape(QStringLiteral("rect"), place, place, side, side);
    check(m_shape && succeeded(m_shape->setName(name)), "shape");
    return *this;
}

Deck& Deck::textBox(const QString& text)
{
    m_shape = m_slide->shapes().addTextBox(margin, margin, 3 * side, side);
    check(m_shape, "text box");
    // The parameter hides the method of the same name, hence the explicit this.
    return this->text(text);
}

Deck& Deck::picture(const QImage& image)
{
    m_shape = m_slide->shapes().addPicture(pngOf(image), margin, margin);
    check(m_shape, "picture");
    return *this;
}

Deck& Deck::at(float left, float top, float width, float height)
{
    check(succeeded(m_shape->setFrame(QRectF(left, top, width, height))), "frame");
    return *this;
}

Deck& Deck::text(const QString& text)
{
    check(succeeded(m_shape->textFrame().textRange().setText(text)), "text");
    return *this;
}

Deck& Deck::tagged(const QString& name, const QString& value)
{
    check(succeeded((m_shape ? m_shape->tags() : m_slide->tags()).add(name, value)), "tag");
    return *this;
}

Deck& Deck::fill(const drawing::Color& color)
{
    check(succeeded(m_shape->setFill(drawing::Fill::solid(color))), "fill");
    return *this;
}

Deck& Deck::theme(const QString& name)
{
    // Any other name throws, so a misspelt one can't pass unnoticed.
    check(name == QLatin1String("dark"), "theme");
    // Changes the master of the first design, not the current slide, so it works before slide()
    // too.
    check(succeeded(designs().item(1)->master().setColorMapping(drawing::SchemeColorMapping::dark())), "theme");
    return *this;
}

// Numbers count from 1. A missing slide throws here, so callers get a reference that needs no
// test.
_Slide& Deck::on(int number) const
{
    _Slide* slide = slides().item(number);
    check(slide, "no such slide");
    return *slide;
}

Shape& Deck::shape(int slide, int number) const
{
    Shape* shape = on(slide).shapes().item(number);
    check(shape, "no such shape");
    return *shape;
}

QImage Deck::painted(int slide) const
{
    return drawing::paintSlide(on(slide));
}

QByteArray Deck::saved() const
{
    QByteArray bytes;
    check(succeeded(m_presentation->saveToBytes(bytes)), "saving");
    return bytes;
}

// A round trip through the bytes of the file. The new deck has its own presentation and remembers
// no slide or shape, so building on starts with slide().
Deck Deck::reopened() const
{
    return deckFrom(saved());
}

Deck deck()
{
    testApplication();
    std::shared_ptr<_Presentation> presentation = _Presentation::create();
    // Removes the slides that a new presentation comes with, so the first one a test adds is
    // number 1.
    check(presentation && succeeded(presentation->slides().range().remove()), "new presentation");
    return Deck(presentation);
}

Deck shownDeck()
{
    testApplication();
    _Presentation* presentation = DocumentCollection::instance().create();
    check(presentation, "new presentation");
    // The document came from the collection, so the deleter closes it there instead of deleting
    // it. That happens when the last copy of the deck goes.
    return Deck(std::shared_ptr<_Presentation>(
        presentation, [](_Presentation* shown) { DocumentCollection::instance().close(*shown); }));
}

Deck deckFrom(const QByteArray& bytes, const QString& password)
{
    testApplication();
    QString why;
    std::shared_ptr<_Presentation> presentation = _Presentation::open(bytes, password, &why);
    // The reason that opening gave becomes part of the exception's text.
    check(presentation != nullptr, qPrintable(why));
    return Deck(presentation);
}

drawing::Color accent(int number)
{
    // Relies on the accents following each other in the enum: 3 gives Accent1 + 2.
    return drawing::Color(drawing::Color::SchemeColor(drawing::Color::Accent1 + number - 1));
}

void addObject(_Slide& slide, const QString& name, int side)
{
    constexpr int unitsPerPoint = 12700;
    // The size occurs twice as %2 and both are filled at once, which makes a square; 100 points
    // become 1270000 units. The name goes into the XML unescaped, so it must not contain an
    // apostrophe, & or <.
    const QString object =
        QStringLiteral("<p:graphicFrame><p:nvGraphicFramePr><p:cNvPr id='90' name='%1'/><p:cNvGraphicFramePr/><p:nvPr/>"
                       "</p:nvGraphicFramePr><p:xfrm><a:off x='0' y='0'/><a:ext cx='%2' cy='%2'/></p:xfrm>"
                       "<a:graphic><a:graphicData uri='http://schemas.openxmlformats.org/presentationml/2006/ole'>"
                       "<p:oleObj progId='Maps.1'><p:embed/></p:oleObj></a:graphicData></a:graphic></p:graphicFrame>")
            .arg(name)
            .arg(side * unitsPerPoint);
    // The XML is inserted inside a transaction, whose function has to return a code; a failed
    // insertion therefore becomes E_FAIL and throws below.
    _Presentation& presentation = slide.presentation();
    const HRESULT code = presentation.transactionTool().change(
        [&] { return presentation.journal().insertXml(slide.shapeTree(), object.toStdString()) ? S_OK : E_FAIL; });
    check(succeeded(code), "object");
}

QImage plainImage(const QColor& color, int width, int height)
{
    QImage image(width, height, QImage::Format_RGB32);
    image.fill(color);
    return image;
}

QByteArray pngOf(const QImage& image)
{
    QByteArray bytes;
    QBuffer buffer(&bytes);
    buffer.open(QIODevice::WriteOnly);
    image.save(&buffer, "png");
    return bytes;
}

QMap<QString, QByteArray> partsOf(const QByteArray& file)
{
    zip_error_t error;
    // The 0 leaves the bytes with the caller: libzip doesn't free them, so the file must outlive
    // the archive.
    zip_source_t* source = zip_source_buffer_create(file.constData(), file.size(), 0, &error);
    zip_t* archive = source ? zip_open_from_source(source, ZIP_RDONLY, &error) : nullptr;
    check(archive, "the file is no archive");
    QMap<QString, QByteArray> parts;
    for (zip_int64_t index = 0; index < zip_get_num_entries(archive, 0); ++index) {
        zip_stat_t entry;
        zip_stat_index(archive, index, 0, &entry);
        // Sized by the unpacked length and filled in one read. A short read throws, so
        // uninitialized bytes never get into the map.
        QByteArray bytes(int(entry.size), Qt::Uninitialized);
        zip_file_t* part = zip_fopen_index(archive, index, 0);
        check(part && zip_fread(part, bytes.data(), entry.size) == zip_int64_t(entry.size), "a part can't be read");
        zip_fclose(part);
        parts.insert(QString::fromUtf8(entry.name), bytes);
    }
    // Closes the archive without writing, and frees the source that it took over when it was
    // opened.
    zip_discard(archive);
    return parts;
}
