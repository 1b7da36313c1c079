/*
 * Starts requests for smart animations and tells the page what is selected. A request notes the
 * target by ids, reads the template's record and then begins the download, so the selection may
 * change while the files are on their way. The description sorts the selected shapes by the kind
 * of their content and turns that into a type and a feature, by one table for a single shape and
 * by combined flags for several.
 */
#include "zenpando/effects/animation/service/ksmartanimationdataservice.h"

#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/effects/animation/service/demoslides.h"
#include "zenpando/effects/animation/service/selected_shapes.h"

#include "host/document/application.h"
#include "host/document/placeholder.h"
#include "host/document/shape.h"
#include "host/drawing/abstractshape.h"
#include "host/shell/widgets/kquarxstyle.h"

#include <QJsonArray>
#include <QJsonDocument>

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace
{

constexpr double smallestPictureSide = 56; // of pictures that can take turns

// A null type means that no description fits; getStructureInfo answers E_FAIL then. An empty
// feature is a valid answer.
struct Description {
    const char* type = nullptr;
    const char* feature = "";
};

Description describe(ContentKind kind)
{
    switch (kind) {
    case ContentKind::WidePoints:
    case ContentKind::MixedPoints:
        return {"text_box", "passage"};
    case ContentKind::WideOutline:
    case ContentKind::WideTree:
    case ContentKind::NarrowTree:
        return {"text_box", "multiPassage"};
    case ContentKind::WideParagraph:
    case ContentKind::NarrowParagraph:
        return {"text_box", "noPassage"};
    case ContentKind::NarrowOutline:
        return {"text_box", "multiPassage|taskList"};
    case ContentKind::NarrowPoints:
        return {"text_box", "passage|taskList"};
    case ContentKind::Picture:
        return {"pic_one"};
    case ContentKind::Other:
        return {"single_other"};
    case ContentKind::None:
        break;
    }
    return {};
}

// This test and the next go by the order of the enumerators: a kind that is inserted between the
// bounds joins the range without any change here.
bool isPlainText(ContentKind kind)
{
    return kind >= ContentKind::WidePoints && kind <= ContentKind::WideTree;
}

bool isListText(ContentKind kind)
{
    return kind >= ContentKind::MixedPoints && kind <= ContentKind::NarrowPoints;
}

// Headings and texts count, but no chart or table that stands in their place.
bool shapeHasNumber(Shape& shape)
{
    // An empty text placeholder passes this test too, but then has no character that could be a
    // number.
    const int placeholder = shape.placeholderType();
    const bool isTextPlaceholder =
        placeholder >= int(PlaceholderType::Title) && placeholder <= int(PlaceholderType::Object);
    if (!shape.drawing().hasText() && !isTextPlaceholder)
        return false;
    const QString text = shape.textFrame().textRange().text();
    // QChar::isNumber takes more than the digits 0 to 9: a sign such as ½ counts as well.
    return std::any_of(text.begin(), text.end(), [](QChar c) { return c.isNumber(); });
}

// One shape without a known kind empties the whole answer. Otherwise the flags decide: texts alone
// give text_box_more, pictures alone pic_more, and any mixture, such as a picture beside a text,
// the last answer. An empty range ends there too.
Description describeSeveral(const ShapeRange& shapes)
{
    bool hasPlainText = false;
    bool hasListText = false;
    bool hasPicture = false;
    bool hasSmallPicture = false;
    bool hasOther = false;
    for (Shape* shape : shapes) {
        const ContentKind kind = shapeContentKind(shape);
        if (kind == ContentKind::None)
            return {};
        hasPlainText |= isPlainText(kind);
        hasListText |= isListText(kind);
        hasOther |= kind == ContentKind::Other;
        if (kind != ContentKind::Picture)
            continue;
        hasPicture = true;
        // The shorter side counts, and one small picture is enough to rule out pic_more. At a
        // scale of one, a picture of 200 by 40 is too small, since 40 is less than 56.
        hasSmallPicture |= std::min(shape->width(), shape->height()) < KQUARXStyle::dpiScaled(smallestPictureSide);
    }
    const bool hasText = hasPlainText || hasListText;
    // One plain text among lists takes "taskList" away from all of them.
    if (hasText && !hasPicture && !hasOther)
        return {"text_box_more", hasPlainText ? "passage" : "passage|taskList"};
    if (hasPicture && !hasText && !hasOther && !hasSmallPicture)
        return {"pic_more"};
    return {"otherMore_or_multiMore"};
}

} // namespace

KSmartAnimationDataService* ZenPandoManager::getSmartAnimationDataService()
{
    return service<KSmartAnimationDataService>([] { return new KSmartAnimationDataService; });
}

KSmartAnimationDataService::KSmartAnimationDataService(QObject* parent)
    : KPandoBeautifyMultiOnlineDataServiceBase(parent)
    , m_demo(new DemoSlides(this))
{
    // A failed demo reaches the page by the same signal as a failed template.
    connect(m_demo, &DemoSlides::failed, this, &KSmartAnimationDataService::downloadTemplateFailed);
}

_Presentation* KSmartAnimationDataService::Target::document() const
{
    return DocumentCollection::instance().findPresentationById(presentation);
}

// Ids are kept instead of pointers, because the document, slide or shapes may be gone when the
// files arrive. Without a presentation or slide the list of shapes stays empty, and
// applySmartAnimationFile refuses such a target.
KSmartAnimationDataService::Target KSmartAnimationDataService::selectedTarget()
{
    Target target;
    _Presentation* presentation = getActivePresentation();
    const _Slide* slide = getCurrentSlide();
    if (!presentation || !slide)
        return target;
    target.presentation = presentation->id();
    target.slide = slide->id();
    for (const Shape* shape : getSelectionShapeRange())
        target.shapes.append(shape->id());
    return target;
}

bool KSmartAnimationDataService::requestSmartAnimation(const QVariantMap& record, const QVariantMap& files,
                                                       QObject* asker)
{
    beginRequest(false, asker);
    // Taken before anything is fetched, so that it is the selection at the moment of the choice.
    m_target = selectedTarget();
    clearTemplateInfos();
    // The order matters: parsing fills in the tid that the download asks for, and a record that
    // can't be read starts no download.
    const bool hasBegun = parseTemplateInfo(record) && downloadOrBulkFetch(files, {templateInfo().tid});
    if (!hasBegun)
        queueFailure(); // the page waits for an end
    return !hasBegun;
}

bool KSmartAnimationDataService::parseTemplateInfo(const QVariantMap& record)
{
    if (!readTemplateRecord(templateInfo(), record, m_screenType))
        return false;
    templateInfo().sid = templateInfo().tid; // the template is its only slide
    return true;
}

void KSmartAnimationDataService::parseBulkDownloadInfo(const QJsonValue& data)
{
    // A bare array is taken as the list of files itself; every other form is left to the base
    // class.
    if (data.isArray())
        parseFileInfo(data.toArray().toVariantList());
    else
        KPandoBeautifyMultiOnlineDataServiceBase::parseBulkDownloadInfo(data);
}

HRESULT KSmartAnimationDataService::playDemoSlides(const QString& url, const QString& md5, QObject* asker)
{
    m_demo->play(url, md5, asker);
    return S_OK;
}

QString KSmartAnimationDataService::getSelectedObject() const
{
    // "is_ok" is true even when nothing is selected; only "exist" tells the difference.
    const QJsonObject answer{{QStringLiteral("is_ok"), true}, {QStringLiteral("exist"), hasSelectedShapes()}};
    return QString::fromUtf8(QJsonDocument(answer).toJson(QJsonDocument::Compact));
}

HRESULT KSmartAnimationDataService::getStructureInfo(QJsonObject* out) const
{
    if (!getSelection() || !out)
        return E_FAIL;
    const ShapeRange shapes = getSelectionShapeRange();
    const bool isOne = shapes.count() == 1;
    const Description found = isOne ? describe(shapeContentKind(shapes.item(1))) : describeSeveral(shapes);
    if (!found.type)
        return E_FAIL;
    QString feature = QString::fromLatin1(found.feature);
    // Numbers are looked for in a single shape only. A wide paragraph with "2024" in it becomes
    // "noPassage|num".
    if (isOne && shapeHasNumber(*shapes.item(1)))
        feature += QStringLiteral("|num");
    out->insert(QStringLiteral("type"), QString::fromLatin1(found.type));
    out->insert(QStringLiteral("feature"), feature);
    return S_OK;
}
