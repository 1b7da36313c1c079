/*
 * Finds out whether a slide of placeholders explains itself by its layout. The converter first
 * asks isLayoutRecognizable, which goes by layout code or name; recognize then looks at the shapes
 * themselves. A refusal emits nothing, while acceptance is followed by one identifyFinished,
 * inside the call unless a text goes to the classifier. That happens when the only content
 * placeholder looks like a bulleted list.
 */
#include "zenpando/convert/slide/layout/klayoutrecognizerunner.h"

#include "host/document/design.h"
#include "host/document/placeholder.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/drawing/abstractshape.h"
#include "zenpando/beautify/recognition/asking/ktextrecognizerunner.h"
#include "zenpando/convert/slide/layout/paragraph_outlines.h"
#include "zenpando/document/base/temporary_files.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/web/utils/kxnetworkmanager.h"

#include <QJsonObject>

#include <algorithm>

using BEAUTIFYDOCUMENT::RunnerResult;

namespace slide_convert
{

namespace
{

// What a comparison is made of, counted.
struct Census {
    // Body placeholders count as headings, which holds for a comparison layout; texts and pictures
    // are counted among Object placeholders alone.
    int headings = 0;
    int texts = 0;
    int pictures = 0;
    int others = 0;
    std::vector<Shape*> contents; // headings among them

    // Titles, headers and footers are left out, so a date doesn't spoil a comparison. An Object
    // placeholder with neither text nor picture falls to the others and does spoil it.
    void count(Shape& shape)
    {
        const auto kind = PlaceholderKind(shape.placeholderKind());
        if (kind == PlaceholderKind::Title || kind == PlaceholderKind::Subtitle || placeholder::isHeaderOrFooter(kind))
            return;
        const bool isContent = kind == PlaceholderKind::Body || kind == PlaceholderKind::Object;
        if (isContent)
            contents.push_back(&shape);
        if (kind == PlaceholderKind::Body)
            ++headings;
        else if (isContent && shape.drawing().hasText())
            ++texts;
        else if (isContent && shape.drawing().isPicture())
            ++pictures;
        else
            ++others;
    }
    // Two headings with two texts pass, and so do two headings with two pictures. Two headings
    // with one text and one picture fail, as neither count reaches 2.
    bool isComparison() const { return others == 0 && headings == 2 && (texts == 2 || pictures == 2); }
};

bool looksLikeList(const QList<ParagraphInfo>& paragraphs)
{
    // A single entry is refused whatever it holds. An empty list gets past the size test, but then
    // nothing in it can match, so it is refused too.
    return paragraphs.size() != 1 &&
           std::any_of(paragraphs.begin(), paragraphs.end(), [](const ParagraphInfo& paragraph) {
               return paragraph.formatted || paragraph.text.contains(':') || paragraph.text.contains(u'：');
           });
}

} // namespace

bool isLayoutRecognizable(const _Slide& slide)
{
    const int code = slide.layoutCode();
    // These four codes say too little about the parts of a slide, so the name of the layout has to
    // decide.
    if (code != LayoutUnset && code != LayoutTitle && code != LayoutCustom && code != LayoutSectionHeader)
        return true;
    // In English: title and content, two contents, title only, picture and title, vertical title
    // and text, content. The comparison is exact, so a renamed layout isn't recognized here.
    static const QStringList ordinary = {"标题和内容", "两栏内容", "仅标题", "图片与标题", "竖排标题与文本", "内容"};
    const CustomLayout* layout = slide.layout();
    return layout && ordinary.contains(layout->name());
}

bool needsTextRecognition(Shape& shape)
{
    constexpr int horizontal = 1;
    const TextFrame frame = shape.textFrame();
    if (frame.isNull() || frame.orientation() != horizontal)
        return false;
    const QSizeF words = BEAUTIFYDOCUMENT::shapeTextBounds(&shape).size();
    const QSizeF page = shape.page().size();
    // Text larger than the page in either direction is not shown to the classifier.
    if (words.width() > page.width() || words.height() > page.height())
        return false;
    const QString text = frame.textRange().text();
    const auto first = std::find_if(text.begin(), text.end(), [](QChar letter) { return !letter.isSpace(); });
    // In a text that is empty or all spaces nothing is found, and the test ends before a character
    // is asked for its bullet.
    return first != text.end() &&
           frame.textRange().characters(int(first - text.begin()), 1).paragraphFormat().bulletKind() != BulletNone;
}

bool KLayoutRecognizeRunner::recognize(_Slide& slide)
{
    Census census;
    // One shape that is no placeholder is enough to refuse the slide, as the layout says nothing
    // about it.
    for (Shape* shape : slide.shapes().range()) {
        if (!shape->isPlaceholder())
            return false;
        census.count(*shape);
    }
    if (slide.layoutCode() == LayoutComparison && !census.isComparison())
        return false;

    if (census.contents.size() == 1) {
        Shape& shape = *census.contents.front();
        // Set before the two tests, so an id alone doesn't mean that the classifier was asked;
        // without a question the answer stays empty.
        m_diagramShapeId = shape.id();
        if (looksLikeList(paragraphList(shape, false)) && needsTextRecognition(shape)) {
            askForText(shape);
            return true;
        }
    }
    // Here the layout suffices and the listener hears of it before recognize returns. No member is
    // touched afterwards, because the listener may delete this object.
    emit identifyFinished(true);
    return true;
}

void KLayoutRecognizeRunner::askForText(Shape& shape)
{
    auto* runner = new beautify_ai_recognize::KTextRecognizeRunner(this);
    connect(runner, &KxRunnerBase::done, this, [this, runner](RunnerResult result, const QJsonDocument& answer) {
        runner->release();
        const bool hasAnswered = result == RunnerResult::Success;
        if (hasAnswered)
            m_diagramAnswer = answer.object();
        // A failed question makes the slide unusable; the converter passes this on and doesn't try
        // the picture instead.
        emit identifyFinished(hasAnswered);
    });
    runner->start("beautifyslide", KxNetworkManager::instance()->networkAccessManager(), &shape.presentation(), &shape,
                  BEAUTIFYDOCUMENT::makeTempPptxObjectKey());
}

} // namespace slide_convert
