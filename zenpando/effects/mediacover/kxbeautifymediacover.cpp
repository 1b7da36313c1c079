/*
 * Keeps the look of a video's cover in tags of its shape. Styles and single values are written
 * through TagWriter in one named step, while a previewed style goes into a transaction that stays
 * open and is dropped by exitPreviewStyle. Whatever writes tags ends a running preview first, so
 * that a lasting change doesn't land in a transaction that will be rolled back. After a change the
 * main window is notified and the presentation refreshed.
 */
#include "zenpando/effects/mediacover/kxbeautifymediacover.h"

#include "zenpando/core/zenpandobeautifytool.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/steps.h"
#include "zenpando/document/slides/view_access.h"
#include "zenpando/effects/mediacover/cover_tags.h"
#include "zenpando/effects/mediacover/kxpandomediacovertoast.h"
#include "zenpando/effects/mediacover/selected_video.h"

#include "host/document/presentation.h"
#include "host/document/selection.h"
#include "host/document/shape.h"
#include "host/runtime/language.h"
#include "host/shell/ikview.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/kxapplication.h"
#include "host/shell/kxview.h"

using namespace BEAUTIFYDOCUMENT;

namespace
{

constexpr unsigned mediaBarNotice = 5634;
const QString lightOpacity = QStringLiteral("0.2");

QString changeName()
{
    return ovrt::kCachedTr("zenpando_translate", "change media cover", "ZenPando_ChangeMediaCover");
}

// "https://a.b/buttons/ring.png" → "ring"
QString buttonNameIn(const QString& url)
{
    // Cuts at the first dot, so "ring.big.png" gives "ring" as well. An empty address gives an
    // empty name.
    return url.section('/', -1).section('.', 0, 0);
}

// Remembers the first failure and skips all later calls, so that callers can write a row of tags
// and check code() once at the end. Tags written before the failure are not taken back here.
class TagWriter
{
public:
    explicit TagWriter(Shape& shape)
        : m_tags(shape.tags())
    {
    }

    void set(const QString& name, const QString& value)
    {
        if (succeeded(m_code))
            m_code = m_tags.add(name, value);
    }
    // An empty value leaves the tag as it was; it doesn't clear it.
    void setIfGiven(const QString& name, const QVariant& value)
    {
        if (!value.toString().isEmpty())
            set(name, value.toString());
    }
    void remove(const QString& name)
    {
        if (succeeded(m_code))
            m_code = m_tags.remove(name);
    }
    HRESULT code() const { return m_code; }

private:
    Tags& m_tags;
    HRESULT m_code = S_OK;
};

HRESULT applyStyle(Shape& video, const CoverStyle& style)
{
    TagWriter tags(video);
    tags.set(mediaCoverFlagTag, "1");
    tags.set(CoverTag::styleId, style.id);

    tags.set(CoverTag::hasText, style.text.isEmpty() ? "0" : "1");
    // A place in the video wins over one beside the button: a style that names both gets the
    // anchor "video", and its button side and distance are ignored. With neither, the former
    // anchor stays.
    if (const QString place = style.text["rel_video_pos"].toString(); !place.isEmpty()) {
        tags.set(CoverTag::textAnchor, "video");
        tags.set(CoverTag::placeInVideo, place);
    } else if (const QString side = style.text["rel_btn_pos"].toString(); !side.isEmpty()) {
        tags.set(CoverTag::textAnchor, "btn");
        tags.set(CoverTag::sideOfButton, side);
        tags.setIfGiven(CoverTag::gapToButton, style.text["rel_btn_dist"]);
    }
    if (video.tags().value(CoverTag::fontSize).isEmpty()) // the user's own size outlasts all styles
        tags.setIfGiven(CoverTag::fontSize, style.text["size"]);

    // Without a button the state becomes "0", while place and name of the former button stay in
    // their tags, because empty values are skipped.
    tags.set(CoverTag::hasButton, style.button.isEmpty() ? "0" : "1");
    tags.setIfGiven(CoverTag::buttonPlace, style.button["btn_pos"]);
    tags.setIfGiven(CoverTag::buttonName, buttonNameIn(style.button["url"].toString()));

    // A style without a filter has to remove both tags, or the tint of the former style would
    // remain. setBackgroundColor also takes a missing opacity as its sign to add one.
    if (style.filter.isEmpty()) {
        tags.remove(CoverTag::color);
        tags.remove(CoverTag::opacity);
    } else {
        tags.set(CoverTag::color, style.filter["color"].toString());
        tags.set(CoverTag::opacity, style.filter["transparency"].toString());
    }
    return tags.code();
}

} // namespace

KxBeautifyMediaCover* ZenPandoManager::getBeautifyMediaCover()
{
    return service<KxBeautifyMediaCover>([] { return new KxBeautifyMediaCover; });
}

IBeautifyMediaCover* ZenPandoInterface::mediaCover()
{
    return ZenPandoManager::instance()->getBeautifyMediaCover();
}

KxBeautifyMediaCover::~KxBeautifyMediaCover() = default;

void KxBeautifyMediaCover::tellMediaBar()
{
    if (KMainWindow* window = currentMainWindow())
        window->sendNotify(mediaBarNotice);
}

// --- styles ---

HRESULT KxBeautifyMediaCover::setMediaCoverStyle(const CoverStyle& style)
{
    // The preview goes first, since dropping it takes back its tags; the style is then written to
    // the video as it was before.
    exitPreviewStyle();
    Shape* video = selectedVideo();
    if (!video)
        return E_FAIL;
    tellMediaBar();
    const HRESULT code = inStep(video->presentation(), changeName(), [&] { return applyStyle(*video, style); });
    refreshActivePresentation();
    return code;
}

void KxBeautifyMediaCover::previewStyle(const CoverStyle& style)
{
    exitPreviewStyle();
    Shape* video = selectedVideo();
    // Asked after the former preview has ended, so that its own transaction can't be what keeps
    // the tool from being ready.
    if (!video || !video->presentation().transactionTool().readyForUser())
        return;
    tellMediaBar();
    m_previewed = &video->presentation();
    TransactionTool& tool = m_previewed->transactionTool();
    // Tells exitPreviewStyle later whether the tool still lives, before it touches the
    // presentation again.
    m_previewLife = tool.life();
    m_preview = std::make_unique<KUndoTransactionGuard>(tool, changeName());
    // Lets the tool end the preview by itself, along the same way as the calls in this class.
    tool.setEnder([this] { exitPreviewStyle(); });
    applyStyle(*video, style);
    refreshActivePresentation();
}

void KxBeautifyMediaCover::exitPreviewStyle()
{
    // Moving the guard out empties m_preview at once. Should finish() lead back here through the
    // ender, the second call finds nothing and returns.
    const std::unique_ptr<KUndoTransactionGuard> preview = std::move(m_preview);
    if (!preview)
        return;
    // It was never marked as done, so it leaves nothing. What the user has selected meanwhile stays selected.
    const bool isOpen = m_previewed && !m_previewLife.expired() && !m_previewed->isClosed();
    // Has to be read before finish(), because rolling back may change the selection. If the
    // presentation is closed or gone, an empty state stands in and isn't restored.
    const SelectionState selected = isOpen ? m_previewed->selection().state() : SelectionState();
    preview->finish();
    if (isOpen)
        m_previewed->selection().restore(selected);
    tellMediaBar();
    refreshActivePresentation();
}

// --- single values ---

QString KxBeautifyMediaCover::selectedShapeTag(const QString& name) const
{
    Shape* video = selectedVideo();
    // Without a selected video the result is an empty string, the same as for a tag that isn't
    // set.
    return video ? video->tags().value(name) : QString();
}

HRESULT KxBeautifyMediaCover::setSelectedShapeTags(const QList<Tag>& tags, bool showsCover)
{
    return setTags(selectedVideo(), tags, showsCover);
}

HRESULT KxBeautifyMediaCover::setTags(Shape* video, const QList<Tag>& tags, bool showsCover)
{
    exitPreviewStyle();
    if (!video)
        return E_FAIL;
    tellMediaBar();
    const HRESULT code = inStep(video->presentation(), changeName(), [&] {
        TagWriter writer(*video);
        // Setting a value normally switches the cover on, too; resetBackground passes false and
        // leaves that flag alone.
        if (showsCover)
            writer.set(mediaCoverFlagTag, "1");
        for (const auto& [name, value] : tags)
            writer.set(name, value);
        return writer.code();
    });
    refreshActivePresentation();
    return code;
}

HRESULT KxBeautifyMediaCover::setCoverText(const QString& text, Shape* video)
{
    // "Intro" writes the text and sets its state to "1". An empty text is written as well but
    // leaves the state unchanged.
    QList<Tag> tags{{CoverTag::text, text}};
    if (!text.isEmpty()) // also under a style without a caption
        tags.append({CoverTag::hasText, "1"});
    // A video given by the caller goes before the selected one; this holds for setFontSize, too.
    return setTags(video ? video : selectedVideo(), tags, true);
}

HRESULT KxBeautifyMediaCover::setFontSize(const QString& size, Shape* video)
{
    return setTags(video ? video : selectedVideo(), {{CoverTag::fontSize, size}}, true);
}

HRESULT KxBeautifyMediaCover::setBackgroundColor(const QString& rgb)
{
    QList<Tag> tags{{CoverTag::color, rgb}};
    // Just a missing opacity is filled in. One that is already set is kept, even "0".
    if (selectedShapeTag(CoverTag::opacity).isEmpty()) // else nobody would see it
        tags.append({CoverTag::opacity, lightOpacity});
    return setSelectedShapeTags(tags);
}

HRESULT KxBeautifyMediaCover::setTransparency(const QString& opacity)
{
    return setSelectedShapeTags({{CoverTag::opacity, opacity}});
}

HRESULT KxBeautifyMediaCover::resetBackground()
{
    // Color and opacity are written by two separate calls, each with its own step; the second is
    // left out if the first fails.
    const HRESULT code = setSelectedShapeTags({{CoverTag::color, "000000"}}, false);
    return failed(code) ? code : setSelectedShapeTags({{CoverTag::opacity, lightOpacity}}, false);
}

QString KxBeautifyMediaCover::coverText() const
{
    return selectedShapeTag(CoverTag::text);
}

QString KxBeautifyMediaCover::fontSize() const
{
    return selectedShapeTag(CoverTag::fontSize);
}

QString KxBeautifyMediaCover::backgroundColor() const
{
    return selectedShapeTag(CoverTag::color);
}

void KxBeautifyMediaCover::showSuccessToast()
{
    KMainWindow* window = currentMainWindow();
    IKView* view = getActiveView();
    Shape* video = selectedVideo();
    // The toast needs a window, a view and a selected video to be placed, and it doesn't appear
    // while any slide show is running.
    if (!window || !view || !video || getApplication()->runningSlideShows() > 0)
        return;
    // The video's rectangle is cut to the visible part of the view, so the toast isn't centered on
    // something scrolled away. A video from -200 to 400 across a view 1000 wide leaves 0 to 400,
    // with its middle near 200 instead of 100.
    const QRect seen = shapeRectInView(view, video) & view->view().rect();
    const QPoint middle = mapRectToView(view, seen).center();
    (new KxPandoMediaCoverToast(tr("set media cover success"), middle, window))->show();
}
