// Templates and recognised slides in a few lines each, for the tests of applies.
#pragma once

#include "zenpando/beautify/info/kbeautifyoperations.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/edits_test.h"
#include "zenpando/online/matching/featureresult.h"
#include "zenpando/web/utils/local_folders.h"

#include "host/document/placeholder.h"
#include "host/testing/belongings.h"
#include "host/testing/hostfixture.h"
#include "host/testing/testruntime.h"
#include "host/text/textbody.h"

#include <QDir>
#include <QJsonArray>
#include <QJsonObject>
#include <QUuid>

// The last shape becomes a unit of template 7, named after its type and index. Its text is an example.
inline Deck& makePlace(Deck& made, const QString& type, const QString& index)
{
    // Works on the last shape, so it has to be called right after that shape was added and got its
    // text, which is stored below as the example.
    Shape& shape = made.lastShape();
    shape.setName(type + ' ' + index);
    made.tagged(TagKey::beautifyFlag, TagKey::beautifyFlagValue).tagged(TagKey::templateIndex, "7");
    // The id has the form "t*type*index", such as "t*l_h_f*1_2_1". pairsOf() writes its targets
    // the same way, and a test that names a place by hand has to do so too.
    made.tagged(TagKey::unitType, type)
        .tagged(TagKey::unitIndex, index)
        .tagged(TagKey::unitId, "t*" + type + '*' + index);
    // Types such as "l_h_f" are parts of a diagram. They all get the same code, so a design made
    // this way has one diagram group.
    if (type.contains('_'))
        made.tagged(TagKey::diagramGroupCode, "l1-1");
    // A picture has no text frame, so this is asked first.
    if (!shape.textFrame().isNull() && shape.textFrame().hasText()) {
        made.tagged(TagKey::unitPresetText, shape.textFrame().textRange().text());
        shape.textFrame().setAutoSize(FitShrinkText);
    }
    return made;
}

inline Deck& addTextPlace(Deck& made, const QString& type, const QString& index, const QRectF& frame,
                          const QString& example = "Example")
{
    made.shape().text(example).lastShape().setFrame(frame);
    return makePlace(made, type, index);
}

// Side by side: a card, a heading and a text each.
inline Deck& addItems(Deck& made, int count, double top = 150)
{
    // Two items get 400 points each: cards at 80 and 480, 390 wide with a gap of 10. Heading and
    // text, 50 and 150 high, fill the card's 200.
    const double width = 800.0 / count;
    for (int i = 1; i <= count; ++i) {
        const QString index = QString("1_%1_1").arg(i);
        const double left = 80 + (i - 1) * width;
        made.shape().lastShape().setFrame({left, top, width - 10, 200});
        makePlace(made, "l_h_i", index);
        addTextPlace(made, "l_h_a", index, {left, top, width - 10, 50});
        addTextPlace(made, "l_h_f", index, {left, top + 50, width - 10, 150});
    }
    return made;
}

inline Deck templateWithTitle()
{
    Deck made = deck().theme("dark").slide(LayoutTitleOnly).tagged(TagKey::templateCategory, "custom");
    // The placeholders of the layout go first, so the only title is the marked one that is added
    // next and then converted.
    made.on(1).shapes().range().remove();
    addTextPlace(made, "a", "1", {40, 20, 880, 70});
    made.lastShape().ConvertToPlaceHolder(int(PlaceholderKind::Title));
    return made;
}

inline Deck& addPicturePlace(Deck& made, const QString& index, const QRectF& frame)
{
    made.picture(plainImage(Qt::gray)).lastShape().setFrame(frame);
    return makePlace(made, "d", index);
}

// As if it had been downloaded.
inline QString cachedFile(const Deck& made, const QString& password = {})
{
    QDir().mkpath(getOnlineTemplateCacheDir());
    // A new name for each call, so decks made in a loop don't overwrite each other's file.
    const QString path =
        QDir(getOnlineTemplateCacheDir()).filePath(QUuid::createUuid().toString(QUuid::Id128) + ".pptx");
    // An ASSERT would return without a value, which this function can't do, so a failure is noted
    // and the path still returned.
    EXPECT_EQ(made.presentation().saveCopyAs(path, password), S_OK);
    return path;
}

struct ReadUnit {
    QString type;
    QString index;
    const Shape* shape;
    QJsonArray ranges = {};         // as services write them
    const Shape* further = nullptr; // the whole text of another shape
};

// From the first character of one paragraph to the mark of another, each on its own level.
inline QJsonArray paragraphRanges(const Shape& shape, int first, int last)
{
    const text::TextBody& body = *shape.textFrame().body();
    QJsonArray ranges;
    for (int number = first; number <= last; ++number) {
        const text::TextSpan span = body.paragraph(number);
        // The end is included: a span from 4 with a length of 5 gives 4 to 8. Levels count from 0
        // in the text and from 1 in the range.
        ranges.append(
            QJsonArray{span.start, span.start + span.length - 1, body.paragraphProperties(span.start).level() + 1});
    }
    return ranges;
}

inline BEAUTIFYDOCUMENT::RecognitionStore readingOf(_Slide& slide, const std::vector<ReadUnit>& units)
{
    QJsonArray shapes;
    for (const ReadUnit& unit : units) {
        QJsonArray ranges;
        // The list of ranges runs parallel to that of the ids, with one array for each shape. A
        // further shape adds to both, and its empty array stands for the whole text.
        ranges.append(unit.ranges);
        QJsonArray ids{unit.shape->id()};
        if (unit.further) {
            ranges.append(QJsonArray());
            ids.append(unit.further->id());
        }
        shapes.append(
            QJsonObject{{"label", QJsonObject{{TagKey::unitType, unit.type}, {TagKey::unitIndex, unit.index}}},
                        {"shape_id", ids},
                        {"text_range", ranges}});
    }
    auto store = std::make_shared<SlideRecContext>();
    store->loadShapes(slide, {QJsonObject{{"recType", "normal"}, {"shapes", shapes}}});
    return store;
}

// Each as "f*1>l_h_f*1_2_1".
inline LayoutSource::UnitPairs pairsOf(const _Slide& slide, const QStringList& pairs)
{
    LayoutSource::UnitPairs list;
    for (const QString& pair : pairs)
        list.append({QString::number(slide.id()) + '*' + pair.section('>', 0, 0), "t*" + pair.section('>', -1)});
    return list;
}

// Paragraphs are joined by '|'.
inline std::string textIn(_Slide& slide, const QString& name)
{
    const Shape* shape = slide.shapes().item(name);
    // A missing shape gives a text that no test expects, so the comparison fails and says why.
    return shape ? shape->textFrame().textRange().text().replace('\r', '|').toStdString() : "(no such shape)";
}

// A title, and a body with a paragraph for each '|'. Tabs at the start give the level.
inline Deck& addTextSlide(Deck& made, const QString& title, const QString& body)
{
    made.slide(LayoutObject);
    _Slide& slide = made.on(made.slides().count());
    slide.shapes().item(1)->textFrame().textRange().setText(title);
    TextRange text = slide.shapes().item(2)->textFrame().textRange();
    text.setText(QString(body).remove('\t').replace('|', '\r'));
    // Split in the same way as the text above, so that part i is paragraph i + 1. "Sow|\tBeans"
    // gives "Sow" on level 1 and "Beans" on level 2.
    const QStringList paragraphs = body.split('|');
    for (int i = 0; i < paragraphs.size(); ++i)
        slide.shapes().item(2)->textFrame().textRange().paragraph(i + 1).paragraphFormat().setLevel(
            1 + paragraphs[i].count('\t'));
    return made;
}
