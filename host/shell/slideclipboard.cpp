/*
 * Puts texts, shapes and slides on the system clipboard and takes them back. What is copied goes
 * into a carrier, a presentation made for the purpose with the page size of the source, and its
 * saved bytes travel under a type of our own. Texts and shapes also leave something that other
 * programs can read. Pasting opens the carrier and copies from it; without one it takes picture
 * files, an image or plain text. Copying and pasting must agree on where things lie in the
 * carrier: shapes and texts on its first slide, a text in the last shape there.
 */
#include "host/shell/slideclipboard.h"

#include "host/document/application.h"
#include "host/document/selection.h"
#include "host/document/shape.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/slidepainter.h"
#include "host/shell/pictureinsertion.h"
#include "host/text/textbody.h"

#include <QBuffer>
#include <QClipboard>
#include <QGuiApplication>
#include <QImageReader>
#include <QMimeData>
#include <QUrl>

#include <set>

namespace
{

const QString ShapesType = QStringLiteral("application/x-pando-shapes");
const QString TextType = QStringLiteral("application/x-pando-text");
const QString SlidesType = QStringLiteral("application/x-pando-slides");
constexpr float PasteOffset = 12; // points; a copy beside its original can be seen
constexpr float TextBoxWidth = 320;

// The same page size keeps copied things at their places. Null if the carrier can't be made or
// sized; callers test for that.
std::unique_ptr<_Presentation> emptyLike(const _Presentation& presentation)
{
    std::unique_ptr<_Presentation> carrier = _Presentation::create();
    // pageSetup() isn't const, but here it is only read.
    auto& setup = const_cast<_Presentation&>(presentation).pageSetup();
    if (!carrier || failed(carrier->pageSetup().setSize(setup.width(), setup.height())))
        return nullptr;
    return carrier;
}

// Other programs know neither our ends of paragraphs nor our breaks of lines.
QString forOthers(QString text)
{
    return text.replace(QLatin1Char('\r'), QLatin1Char('\n')).replace(QLatin1Char('\v'), QLatin1Char('\n'));
}

QString textOf(const ShapeRange& shapes)
{
    // In the order of the range, and shapes without text leave no empty line.
    QStringList texts;
    for (const Shape* shape : shapes)
        if (shape->textFrame().hasText())
            texts.append(forOthers(shape->textFrame().textRange().text()));
    return texts.join(QLatin1Char('\n'));
}

const QMimeData* offered()
{
    // The clipboard owns the data and may replace it. Ask again instead of keeping the pointer,
    // and don't delete it.
    return QGuiApplication::clipboard()->mimeData();
}

// Is there anything that a plain text would lose?
bool hasLook(const text::TextBody& body, int start, int length)
{
    // These can't be seen in the text, so they alone are no reason to make a carrier.
    static const std::set<quint32> unseen{text::RunLanguage,     text::RunSecondLanguage, text::RunNoProofing,
                                          text::RunSpellingMark, text::RunDirtyMark,      text::RunBookmark};
    // More than one paragraph always counts, as plain text would lose what the paragraphs have of
    // their own.
    if (body.paragraphAt(start) != body.paragraphAt(start + length))
        return true;
    for (int at = start; at < start + length; ++at) {
        const text::PropertySet look = body.runProperties(at);
        if (std::any_of(look.own().begin(), look.own().end(),
                        [](const auto& property) { return !unseen.count(property.first); }))
            return true;
        const text::TextSpan run = body.run(body.runAt(at));
        // Goes on to the last character of the run, since all of it looks alike: for a run from 3
        // with length 4 to 6, and the loop goes on with 7. The qMax keeps it from going back.
        at = qMax(at, run.start + run.length - 1);
    }
    return false;
}

// Copies characters with what they have of their own; all else they take from their new place. So do paragraphs that
// were copied whole.
HRESULT insertStretch(const text::TextBody& from, int start, int length, text::TextBody& to, int position)
{
    // All three are asked before anything is inserted, because the insertion changes the
    // paragraphs. A length of 1 is the end of the paragraph alone, so the line is empty.
    const int firstTarget = to.paragraphAt(position);
    const bool beginsLine = to.paragraph(firstTarget).start == position;
    const bool fillsLine = to.paragraph(firstTarget).length == 1;
    const int end = start + length;
    int at = position;
    for (int done = start; done < end;) {
        const text::TextSpan run = from.run(from.runAt(done));
        // Piece by piece along the runs, cut off at the end: of runs 0 to 5 and 5 to 10, a stretch
        // of 4 from 3 gives 3 to 5 and 5 to 7. At least one character is taken, so the loop ends.
        const int next = qMin(end, qMax(done + 1, run.start + run.length));
        const text::PropertySet look = from.runProperties(done);
        const int before = to.length();
        if (const HRESULT code = to.insert(at, from.text(done, next - done), &look); failed(code))
            return code;
        // Moves on by what the text has really grown, not by what was handed over.
        at += to.length() - before;
        done = next;
    }
    const int first = from.paragraphAt(start);
    for (int number = first; number <= from.paragraphAt(end); ++number) {
        const text::TextSpan paragraph = from.paragraph(number);
        // Whole means that its beginning and its end were copied. With "one" and "two" at 0 and 4
        // and a stretch of 5 from 0, the first ends at 4 and is whole when it lands at the start
        // of a line. The second ends at 8 and counts only if the target line was empty.
        const bool isWhole = (number > first || beginsLine) && (paragraph.start + paragraph.length <= end || fillsLine);
        const int target = to.paragraph(firstTarget + number - first).start;
        if (!isWhole)
            continue;
        if (const HRESULT code = to.apply(from.paragraphProperties(paragraph.start), target, 0); failed(code))
            return code;
    }
    return S_OK;
}

// Pictures that were copied as files.
QStringList pictureFiles(const QMimeData& data)
{
    QStringList paths;
    // Links to elsewhere and files that Qt can't read as pictures are left out.
    for (const QUrl& url : data.urls())
        if (url.isLocalFile() && QImageReader(url.toLocalFile()).canRead())
            paths.append(url.toLocalFile());
    return paths;
}

bool anyAt(const SlideBase& page, const QRectF& frame)
{
    // Compares only the upper left corners, with half a point of tolerance; sizes don't matter.
    for (const Shape* shape : const_cast<SlideBase&>(page).shapes().range())
        if (qAbs(shape->left() - frame.left()) < 0.5 && qAbs(shape->top() - frame.top()) < 0.5)
            return true;
    return false;
}

HRESULT pasteShapes(SlideBase& page, const QByteArray& bytes, ShapeRange* pasted)
{
    // Stays until the end of the function, as the slide and the source shapes are reached through
    // it.
    const OpenFreePresentationFileHelper file(bytes);
    _Presentation* carrier = file.GetPresentation();
    _Slide* slide = carrier ? carrier->slides().item(1) : nullptr;
    if (!slide)
        return E_FAIL;
    const ShapeRange source = slide->shapes().range();
    // Asked before copying, or the copy would find itself. The first shape decides for all, so the
    // group keeps its arrangement: from (100, 50) it goes to (112, 62).
    const bool covered = source.count() > 0 && anyAt(page, source.item(1)->frame());
    if (const HRESULT code = source.copyTo(page, ShapeRange::TargetLook, pasted); failed(code) || !covered)
        return code;
    for (Shape* shape : *pasted)
        if (const HRESULT code = shape->setFrame(shape->frame().translated(PasteOffset, PasteOffset)); failed(code))
            return code;
    return S_OK;
}

} // namespace

clipboard::Content clipboard::content()
{
    const QMimeData* data = offered();
    if (!data)
        return Nothing;
    // Our own types come first, because copied shapes also carry an image and maybe a text.
    if (data->hasFormat(SlidesType))
        return Slides;
    if (data->hasFormat(ShapesType) || !pictureFiles(*data).isEmpty())
        return Objects;
    if (data->hasText() && !data->text().isEmpty())
        return Text;
    return data->hasImage() ? Objects : Nothing;
}

void clipboard::copyText(const text::TextBody& body, int start, int length)
{
    auto* data = new QMimeData;
    // Plain text is there in any case; if the carrier fails, it is all that is offered.
    data->setText(forOthers(body.text(start, length)));
    if (hasLook(body, start, length)) {
        const std::unique_ptr<_Presentation> carrier = emptyLike(body.owner().api().presentation());
        _Slide* slide = carrier ? carrier->slides().item(1) : nullptr;
        Shape* box = slide ? slide->shapes().addTextBox(0, 0, TextBoxWidth, TextBoxWidth) : nullptr;
        QByteArray bytes;
        // An empty box takes the properties of all copied paragraphs, even of those copied in
        // part.
        if (box && succeeded(insertStretch(body, start, length, *box->drawing().textBody(), 0)) &&
            succeeded(carrier->saveToBytes(bytes)))
            data->setData(TextType, bytes);
    }
    // The clipboard takes over the data, which must not be deleted here.
    QGuiApplication::clipboard()->setMimeData(data);
}

HRESULT clipboard::pasteText(text::TextBody& body, int position)
{
    const QMimeData* data = offered();
    if (data && data->hasFormat(TextType)) {
        const OpenFreePresentationFileHelper file(data->data(TextType));
        _Presentation* carrier = file.GetPresentation();
        _Slide* slide = carrier ? carrier->slides().item(1) : nullptr;
        // The box was added after whatever the new slide already had, so it is the last one.
        const Shape* box = slide ? slide->shapes().item(slide->shapes().count()) : nullptr;
        const text::TextBody* source = box ? box->drawing().textBody() : nullptr;
        // Without the end of the last paragraph, which belongs to the box: of "ab", length 3, two
        // characters are inserted, and no new line begins after them.
        if (source)
            return insertStretch(*source, 0, source->length() - 1, body, position);
    }
    QString text = data ? data->text() : QString();
    // The pair goes first. Otherwise "a\r\nb" would become two ends of paragraphs instead of one.
    text.replace(QLatin1String("\r\n"), QLatin1String("\n")).replace(QLatin1Char('\n'), QLatin1Char('\r'));
    return text.isEmpty() ? E_FAIL : body.insert(position, text);
}

HRESULT clipboard::copy(const ShapeRange& shapes)
{
    // Nothing to copy leaves the clipboard as it is.
    if (shapes.count() == 0)
        return S_FALSE;
    const std::unique_ptr<_Presentation> carrier = emptyLike(shapes.item(1)->presentation());
    _Slide* slide = carrier ? carrier->slides().item(1) : nullptr;
    if (!slide)
        return E_FAIL;
    // What a new slide brings along must go, since pasteShapes takes all shapes it finds.
    slide->shapes().range().remove();
    ShapeRange copies;
    QByteArray bytes;
    if (failed(shapes.copyTo(*slide, ShapeRange::KeepLook, &copies)) || failed(carrier->saveToBytes(bytes)))
        return E_FAIL;

    // Made only after all that can fail, so a failure keeps the old content of the clipboard.
    auto* data = new QMimeData;
    data->setData(ShapesType, bytes);
    std::vector<drawing::AbstractShape*> drawn;
    for (Shape* shape : shapes)
        drawn.push_back(&shape->drawing());
    data->setImageData(drawing::paintShapes(drawn));
    if (const QString text = textOf(shapes); !text.isEmpty())
        data->setText(text);
    QGuiApplication::clipboard()->setMimeData(data);
    return S_OK;
}

HRESULT clipboard::copy(const SlideRange& slides)
{
    if (slides.count() == 0)
        return S_FALSE;
    const std::unique_ptr<_Presentation> carrier = emptyLike(slides.item(1)->presentation());
    SlideRange copies;
    QByteArray bytes;
    if (!carrier || failed(slides.copyTo(*carrier, carrier->slides().count(), &copies)))
        return E_FAIL;
    // The copies stand behind the slide that the new carrier came with. Once that is gone, three
    // copies move from places 2 to 4 to places 1 to 3.
    carrier->slides().range(1).remove();
    if (failed(carrier->saveToBytes(bytes)))
        return E_FAIL;
    auto* data = new QMimeData;
    data->setData(SlidesType, bytes);
    QGuiApplication::clipboard()->setMimeData(data);
    return S_OK;
}

HRESULT clipboard::paste(SlideBase& page, ShapeRange* pasted)
{
    const QMimeData* data = offered();
    if (!data)
        return S_FALSE;
    if (data->hasFormat(ShapesType))
        return pasteShapes(page, data->data(ShapesType), pasted);
    // Files before image and text, since a list of files can come with its paths as text.
    if (std::vector<Shape*> pictures = insertPictures(page, pictureFiles(*data)); !pictures.empty()) {
        *pasted = ShapeRange(std::move(pictures));
        return S_OK;
    }

    Shape* made = nullptr;
    if (data->hasImage()) {
        QByteArray bytes;
        QBuffer buffer(&bytes);
        buffer.open(QIODevice::WriteOnly);
        // The picture is made from the bytes of a file, so the image is written as PNG first. If
        // that fails, nothing is made and the result is E_FAIL.
        if (qvariant_cast<QImage>(data->imageData()).save(&buffer, "png"))
            made = insertPicture(page, drawing::PictureAtom::fromData(bytes));
    } else if (data->hasText() && !data->text().isEmpty()) {
        // At (48, 48), 320 wide and 24 high. pasteText asks the clipboard again, so a text with a
        // look of its own keeps it.
        made = page.shapes().addTextBox(PasteOffset * 4, PasteOffset * 4, TextBoxWidth, PasteOffset * 2);
        if (made)
            pasteText(*made->drawing().textBody(), 0);
    } else {
        // Nothing usable is no error, unlike something usable that could not be inserted.
        return S_FALSE;
    }
    if (!made)
        return E_FAIL;
    *pasted = ShapeRange({made});
    return S_OK;
}

HRESULT clipboard::pasteSlides(_Presentation& presentation)
{
    const QMimeData* data = offered();
    if (!data || !data->hasFormat(SlidesType))
        return S_FALSE;
    const OpenFreePresentationFileHelper file(data->data(SlidesType));
    _Presentation* carrier = file.GetPresentation();
    PageSetup& page = presentation.pageSetup();
    if (!carrier || failed(carrier->pageSetup().setSize(page.width(), page.height()))) // its slides grow or shrink with it
        return E_FAIL;
    const _Slide* current = presentation.selection().currentSlide();
    SlideRange pasted;
    // Behind the current slide; without one the slides go to the front, at place 0.
    const HRESULT code = carrier->slides().range().copyTo(presentation, current ? current->index() : 0, &pasted,
                                                          SlideRange::TargetLook);
    // The pasted slides become the selection, so a cut right after takes just these. Any code but
    // S_OK goes back as it is, without selecting.
    return code == S_OK ? presentation.selection().setSlides(pasted) : code;
}
