// A short talk without any tag, and a run of a tagger on it.
#pragma once

#include "zenpando/beautify/identify/drawn_slides_test.h"
#include "zenpando/beautify/recognition/answers/classifier_answers.h"
#include "zenpando/beautify/recognition/asking/krecognizerunner.h"
#include "zenpando/document/commontree/pictures.h"
#include "zenpando/document/commontree/spans.h"
#include "zenpando/document/units/shape_id_map.h"
#include "zenpando/online/runners_test.h"

#include "host/document/design.h"

// GoogleTest looks for this function in the namespace of the type. QString is a global class, so
// the function must stay outside the namespaces below.
inline void PrintTo(const QString& words, std::ostream* out)
{
    *out << words.toStdString();
}

// The constants below fill the members by position, so a new member or another order must be
// carried into both languages. Where a text has several paragraphs, "\r" parts them.
struct TalkWords {
    QString title, subtitle, author, date, contents, entries, section, heading, list, thanks;
    drawn::Words cards;
};

inline const TalkWords englishTalk{"The garden's year",
                                   "What grew and what did not",
                                   "Speaker: Ada Rowan",
                                   "12 March 2024",
                                   "Contents",
                                   "The beds\rThe harvest\rNext year",
                                   "The beds",
                                   "What we did",
                                   "Dug twelve beds by hand in spring\rLaid a pipe from the old well\rBuilt a shed",
                                   "Thank you",
                                   drawn::english};
// Has the same number of entries and list lines as the English talk, so both give slides of the
// same build.
inline const TalkWords chineseTalk{"菜园的一年",
                                   "哪些长得好，哪些没有",
                                   "汇报人：林小满",
                                   "2024年3月12日",
                                   "目录",
                                   "整理菜地\r全年收成\r明年计划",
                                   "整理菜地",
                                   "我们做了什么",
                                   "春天手工翻了十二块地，很辛苦\r从老井引来一条水管\r搭了一间工具棚",
                                   "谢谢观看",
                                   drawn::chinese};

// One kind for each slide of untaggedTalk, in its order; the four "text" slides are list, cards,
// table and picture. A slide that is added or moved there needs the same change here.
inline const QStringList kindsOfTalk = {"title", "contents", "sectionTitle", "text", "text", "text", "text", "endPage"};

// Cover, contents, section, list, cards, table, picture, thanks. The title is the first shape of each.
inline Deck untaggedTalk(const TalkWords& words, bool withPlaceholders)
{
    Deck talk = deck();
    // Adds one slide with a title and, if given, a body. Both variants put the title first and the
    // body second, on which the access to item 2 below relies.
    const auto add = [&](int layout, const QString& title, const QString& body = {}) -> _Slide& {
        _Slide& slide = talk.slide(withPlaceholders ? layout : LayoutBlank).on(talk.slides().count());
        // Matters only for the blank layout, where the labels of a cover or section stand lower,
        // at 180 and 280 instead of 30 and 140.
        const bool isCover = layout == LayoutTitle || layout == LayoutSectionHeader;
        if (withPlaceholders) {
            slide.shapes().item(1)->textFrame().textRange().setText(title);
            if (!body.isEmpty())
                slide.shapes().item(2)->textFrame().textRange().setText(body);
            return slide;
        }
        // Without placeholders only position, letter size and order set a title apart from a body:
        // 40 against 22.
        drawn::label(slide, {80, isCover ? 180.0 : 30, 800, 60}, title, 40);
        if (!body.isEmpty())
            drawn::label(slide, {80, isCover ? 280.0 : 140, 800, 120}, body, 22);
        return slide;
    };
    // Subtitle, author and date become three paragraphs of one body, not three shapes.
    add(LayoutTitle, words.title, QStringList{words.subtitle, words.author, words.date}.join('\r'));
    // The numbers come from the paragraph format and are not part of the text, so the entries read
    // the same with and without them.
    add(LayoutObject, words.contents, words.entries)
        .shapes()
        .item(2)
        ->textFrame()
        .textRange()
        .paragraphFormat()
        .setBulletKind(BulletNumbered);
    // No body is given, so with placeholders the second one is left as the layout made it.
    add(LayoutSectionHeader, words.section);
    add(LayoutObject, words.heading, words.list);
    drawn::cards(add(LayoutTitleOnly, words.heading), 3, 3, words.cards);
    add(LayoutTitleOnly, words.heading).shapes().addTable(3, 3, 80, 150, 800, 240);
    add(LayoutTitleOnly, words.heading);
    talk.picture(plainImage(Qt::darkGreen, 400, 300)).at(280, 150, 400, 300);
    add(LayoutTitle, words.thanks);
    return talk.reopened();
}

namespace beautify_ai_recognize
{

// Turns the runner's signal into a plain call: the handler stores code and document, and ask waits
// until the code is there.
struct AskedClassifier : KRecognizeRunner {
    explicit AskedClassifier(UploadType type = UploadType::Multipart)
        : KRecognizeRunner(nullptr, 1, type, 60000, recognizeImageSize)
    {
        // Connected on construction, before a question can be sent, so that no answer is missed.
        connect(this, &KxRunnerBase::done, [this](BEAUTIFYDOCUMENT::RunnerResult code, const QJsonDocument& document) {
            result = code;
            reply = document;
        });
    }
    QJsonArray ask(_Presentation& presentation, const std::vector<int>& slides, Classifier kind = Classifier::Merge)
    {
        recognizeSlides("test", network(), &presentation, slides, {}, kind);
        // The wait ends with the code, not with the document, so a failed run ends it as well.
        // After a timeout, reply is still the empty document.
        waitUntil([&] { return result.has_value(); }, 60000);
        return answersOf(reply);
    }

    // Has no value until the runner is done, which tells a timeout from an answer without content.
    std::optional<BEAUTIFYDOCUMENT::RunnerResult> result;
    QJsonDocument reply;
};

// Gives every shape of the map a predictable name: the shape with id 7 gets "7", so expected
// answers can be written with plain ids.
inline ShapeGuids idsAsGuids(_Slide& slide)
{
    ShapeGuids guids;
    for (const auto& [id, shape] : BEAUTIFYDOCUMENT::collectSlideShapeIdMap(slide))
        guids.insert(id, QString::number(id));
    return guids;
}

// "title(The beds) diagram[span(a) span(b)]"
inline QString told(const beautify_common_data::TreeNodeBase& node)
{
    using namespace beautify_common_data;
    // The outline gets its word here; other names come from nodeTypeName without their first three
    // characters.
    QString name = node.nodeType() == NodeType::OutLine ? "outline" : nodeTypeName(node.nodeType()).mid(3);
    if (const auto* span = dynamic_cast<const Span*>(&node))
        name += '(' + span->text + ')';
    // Children are told by the same function, so the nesting of the tree shows as nested brackets.
    QStringList children;
    if (const auto* container = dynamic_cast<const ContainerNode*>(&node))
        for (const NodePtr& child : container->children())
            children += told(*child);
    // A page adds no name or brackets of its own, and an empty page gives an empty string.
    if (node.nodeType() == NodeType::Page)
        return children.join(' ');
    return children.isEmpty() ? name : name + '[' + children.join(' ') + ']';
}

} // namespace beautify_ai_recognize
