/*
 * Sends all slides to two classifiers and paints what they found onto PNG pictures. start()
 * launches both requests, and their replies come back to separate slots that export the layouts or
 * the slides. Both end in finishOne(), whose counter makes the final signal go out once, at the
 * first failure or the second success. Answers belong to pages by position alone, so their number
 * is checked before anything is painted.
 */
#include "zenpando/beautify/recognition/answers/airesexporthelper.h"

#include "zenpando/beautify/recognition/answers/classifier_answers.h"
#include "zenpando/beautify/recognition/answers/tag_model.h"
#include "zenpando/beautify/recognition/asking/krecognizerunner.h"
#include "zenpando/web/utils/kxnetworkmanager.h"

#include "host/document/design.h"
#include "host/document/presentation.h"
#include "host/drawing/slidepainter.h"

#include <QDir>
#include <QPainter>

#include <numeric>

using namespace beautify_ai_recognize;
using BEAUTIFYDOCUMENT::RunnerResult;

namespace test_export
{

namespace
{

constexpr QSize imageSize(960, 540);
// Pictures are painted at the same size that is given to the recognizer, so positions are taken
// one to one.
constexpr QSizeF inPixels(1, 1);

struct Label {
    QString words;
    QColor color;
};

Label labelOf(const TagShape& shape)
{
    static const QHash<QString, Label> labels = {
        {"a", {"标题", {0, 0, 128}}},     {"b", {"副标题", {128, 128, 0}}}, {"d", {"图片", {128, 0, 128}}},
        {"e", {"节编号", {0, 128, 128}}}, {"id", {"序号", {255, 0, 0}}},    {"i", {"装饰", {0, 255, 0}}},
        {"fa", {"正文", {0, 0, 255}}},    {"fb", {"署名", {255, 255, 0}}},  {"fc", {"日期", {255, 0, 255}}},
        {"fe", {"年号", {0, 255, 255}}},  {"fg", {"公司", {128, 0, 0}}},    {"fd", {"联系方式", {0, 128, 0}}},
        {"f", {"正文", {0, 128, 0}}}};
    const QString letter = shape.unitType.right(1);
    // The letter with its subtype goes before the letter alone: "f" with "b" finds "fb", while "f"
    // with an unknown subtype falls back to "f". An unknown letter gives a label with an invalid
    // colour, by which exportPage() knows to skip the shape.
    return labels.value(letter + shape.unitSubType, labels.value(letter));
}

QString labelOf(const QString& pageKind)
{
    static const QHash<QString, QString> labels = {
        {"title", "标题页"}, {"sectionTitle", "节标题页"}, {"text", "正文页"}, {"contents", "目录页"}};
    // Any kind not in the table, an empty one included, is labelled as the closing page.
    return labels.value(pageKind, "结束页");
}

void drawTagLabel(QPainter& painter, const QRectF& beside, const QString& words, const QColor& color)
{
    constexpr int margin = 5;
    const QRect bounds = painter.fontMetrics().boundingRect(words);
    // Words that would run over the right edge are moved left over the box. With the box ending at
    // 900 and words 100 wide, 1000 exceeds 960, so they start at 960 - 100 - 5 = 855.
    const bool fits = beside.right() + bounds.width() <= imageSize.width();
    painter.setPen(color);
    // drawText() takes the baseline, not the top, hence the added height.
    painter.drawText(fits ? int(beside.right()) : imageSize.width() - bounds.width() - margin,
                     int(beside.top()) + bounds.height(), words);
}

// A page that can't be painted is passed over.
bool exportPage(SlideBase& page, const QString& heading, const TagShapes& shapes, const QDir& folder, int number)
{
    QImage image = drawing::paintSlide(page, imageSize);
    // Counts as success, so one such page doesn't end the whole export.
    if (image.isNull())
        return true;
    QPainter painter(&image);
    painter.setFont(QFont(QStringLiteral("Arial"), 12));
    // The empty rectangle has its right and top at 0, which puts the heading in the picture's
    // upper left corner.
    drawTagLabel(painter, {}, heading, Qt::black);
    for (const TagShape& shape : shapes) {
        Label label = labelOf(shape);
        if (!label.color.isValid())
            continue;
        // Lets the slide show through the filled box.
        label.color.setAlphaF(0.6);
        painter.setPen(label.color);
        painter.setBrush(label.color);
        painter.drawRect(shape.rect);
        drawTagLabel(painter, shape.rect, shape.unitIndex + label.words, label.color);
    }
    painter.end();
    return image.save(folder.filePath(QString::number(number) + QLatin1String(".png")), "png");
}

TagShapes allShapesOf(const TagSlide& slide)
{
    // Shapes inside diagrams are kept apart from the slide's own, so they are flattened into one
    // list here: first the slide's shapes, then for each diagram those of its items and its own.
    TagShapes all = slide.shapes;
    for (const TagDiagram& diagram : slide.diagrams) {
        for (const TagShapes& item : diagram.items)
            all.insert(all.end(), item.begin(), item.end());
        all.insert(all.end(), diagram.shapes.begin(), diagram.shapes.end());
    }
    return all;
}

} // namespace

AiResExportHelper::AiResExportHelper(_Presentation& presentation, const QString& folder, QObject* parent)
    : QObject(parent)
    , m_presentation(presentation)
    , m_folder(folder)
{
}

void AiResExportHelper::start()
{
    constexpr int timeoutMs = 100000;
    std::vector<int> slides(size_t(m_presentation.slides().count()));
    // Slide numbers start at 1, as in the item() calls below.
    std::iota(slides.begin(), slides.end(), 1);
    // Set before the first request, because the slots ignore a reply while the counter is 0.
    m_openExports = 2;
    for (const auto& [kind, slot] : {std::pair(Classifier::ThemeShapes, &AiResExportHelper::onSlideRecFinished),
                                     std::pair(Classifier::ThemeLayouts, &AiResExportHelper::onLayoutRecFinished)}) {
        auto* runner = new KRecognizeRunner(this, 0, readUploadType(), timeoutMs, imageSize);
        // A runner is released by its own signal, so no pointer to it needs to be kept.
        connect(runner, &KxRunnerBase::done, runner, &KxRunnerBase::release);
        connect(runner, &KxRunnerBase::done, this, slot);
        runner->recognizeSlides(QStringLiteral("test_export"), KxNetworkManager::instance()->networkAccessManager(),
                                &m_presentation, slides, {}, kind);
    }
}

void AiResExportHelper::onLayoutRecFinished(RunnerResult, const QJsonDocument& reply)
{
    // The runner's result isn't looked at: a reply without success gives an empty array, which the
    // export refuses by its size.
    if (m_openExports > 0)
        finishOne(exportLayouts(answersOf(reply)));
}

void AiResExportHelper::onSlideRecFinished(RunnerResult, const QJsonDocument& reply)
{
    if (m_openExports > 0)
        finishOne(exportSlides(answersOf(reply)));
}

bool AiResExportHelper::exportLayouts(const QJsonArray& answer) const
{
    if (m_presentation.designs().count() != 1)
        return false;
    _Master& master = m_presentation.designs().item(1)->master();
    const QDir folder(m_folder + QLatin1String("/layouts"));
    TagLayouts found;
    // The answer holds the master first and then the layouts: 11 layouts need 12 entries. The
    // master becomes 0.png, and a layout's number is also its index in the answer.
    if (answer.size() != master.layoutCount() + 1 || !found.fromJson(answer, inPixels) || !folder.mkpath("."))
        return false;
    if (!exportPage(master, found.layouts.front().name, found.layouts.front().shapes, folder, 0))
        return false;
    for (int number = 1; number <= master.layoutCount(); ++number) {
        const TagLayout& layout = found.layouts[size_t(number)];
        CustomLayout& page = *master.layout(number);
        if (!exportPage(page, page.name() + QLatin1String(": ") + layout.name, layout.shapes, folder, number))
            return false;
    }
    return true;
}

bool AiResExportHelper::exportSlides(const QJsonArray& answer) const
{
    const QDir folder(m_folder + QLatin1String("/slides"));
    TagSlides found;
    // Without the test for an empty answer, a presentation with no slides would pass, since 0
    // equals 0.
    if (answer.isEmpty() || answer.size() != m_presentation.slides().count() ||
        !found.fromJson(answer, inPixels, true) || !folder.mkpath("."))
        return false;
    int number = 0;
    // Goes through the slides in order and stops at the first that can't be saved, so the counter
    // stays in step with the slide numbers.
    return std::ranges::all_of(found.slides, [&](const TagSlide& slide) {
        ++number;
        return exportPage(*m_presentation.slides().item(number), labelOf(slide.pageKind), allShapesOf(slide), folder,
                          number);
    });
}

void AiResExportHelper::finishOne(bool ok)
{
    // Two successes count 2, 1, 0 and report true. A failure goes straight to 0 and reports false,
    // and the reply still to come is then dropped by the slots' check.
    m_openExports = ok ? m_openExports - 1 : 0;
    if (m_openExports == 0)
        emit exportFinished(ok);
}

} // namespace test_export
