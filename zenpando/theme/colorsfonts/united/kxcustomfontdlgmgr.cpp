/*
 * Shows a web page in which fonts are chosen, and draws sample pictures of a choice, which need no
 * dialog. One dialog at a time is kept and used again while it lives; its parameters are stored
 * before it is shown, because showEvent() sends them to the page. The page's calls arrive in
 * KxCustomFontJsApi, which resizes the dialog, sends the font lists, or emits the dialog's signal
 * to reach the page API that asked last.
 */
#include "zenpando/theme/colorsfonts/united/kxcustomfontdlgmgr.h"

#include "host/runtime/jsonhelper.h"
#include "host/runtime/language.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/kpopupwidget.h"
#include "host/shell/widgets/skinned.h"
#include "zenpando/theme/changetheme/changetheme_entries.h"
#include "zenpando/theme/colorsfonts/fontstore.h"
#include "zenpando/theme/colorsfonts/schemes/kxcustomfontsmgr.h"
#include "zenpando/web/utils/host_access.h"

#include <QBuffer>
#include <QPainter>
#include <QTextCursor>
#include <QTextDocument>

namespace
{

constexpr int UsualHeight = 670;

// The first face that has a letter shows it: Latin ones stand before those that have all scripts.
void addWords(QTextCursor& cursor, const QString& words, QStringList faces, int size, bool isBold, int lineHeight,
              const QColor& color)
{
    QTextCharFormat letters;
    // Without any name left the document's own font is used.
    faces.removeAll({});
    if (!faces.isEmpty())
        letters.setFontFamilies(faces);
    letters.setProperty(QTextFormat::FontPixelSize, scaled(size));
    letters.setFontWeight(isBold ? QFont::Bold : QFont::Normal);
    letters.setForeground(color);
    QTextBlockFormat line;
    line.setLineHeight(scaled(lineHeight), QTextBlockFormat::FixedHeight);
    for (const QString& text : words.split('\n')) {
        // A new document already has one empty block, which the first line fills; a block inserted
        // there would leave a blank line on top.
        if (!cursor.atStart())
            cursor.insertBlock();
        cursor.setBlockFormat(line);
        cursor.insertText(text, letters);
    }
}

} // namespace

void showCustomFontDialog(KxWebViewJsApiBase& caller, const QVariantMap& parameters)
{
    static QPointer<KxCustomFontDialog> dialog;
    static QPointer<KxWebViewJsApiBase> lastCaller;
    lastCaller = &caller;
    KMainWindow* window = mainWindowOf(caller.GetHostWidget());
    const bool isNew = !dialog;
    if (isNew) {
        dialog = new KxCustomFontDialog(window);
        // Connected once for the life of the dialog; the slot reads lastCaller when the page
        // answers, so the answer goes to the latest caller, or nowhere if that is gone.
        QObject::connect(dialog, &KxCustomFontDialog::sigCallbackToHostJs,
                         [](const QString& callback, const QString& text) {
                             if (lastCaller)
                                 lastCaller->callbackToJS(callback, text);
                         });
    } else if (dialog->parentWidget() != window) {
        // setParent() without flags would make the dialog a child widget inside the window. It
        // also hides it, so show() below brings a new showEvent().
        dialog->setParent(window, dialog->windowFlags());
    }
    dialog->setParams(parameters);
    dialog->setProperty("parentType", qobject_cast<KxPandoUnitedFontJsApi*>(&caller) ? "unitFont"
                                      : caller.inherits("KxFullTextBeautifyJsApi")   ? "fullText"
                                                                                     : "");
    if (isNew)
        dialog->init(withLanguages(parameters.value("url").toString()), "zenpando");
    dialog->show();
}

QByteArray getCustomFontCardImg(const QVariantMap& card)
{
    // Keyed by use: of two entries with the same "use_type" the later one counts.
    QMap<int, QString> faces;
    for (const QVariant& entry : card.value("font").toMap().value("fonts").toList())
        if (const QVariantMap font = entry.toMap(); font.contains("name") && font.contains("use_type"))
            faces.insert(font["use_type"].toInt(), font["name"].toString());
    if (faces.isEmpty() || !card.contains("title"))
        return {};

    const auto sample = [](const char* text) { return ovrt::kCachedTr("KxCustomFontPreviewImgWgt", text); };
    QTextDocument words;
    words.setDocumentMargin(0);
    QTextCursor cursor(&words);
    const QString latinHeading = faces.value(FontUse::LatinHeadings);
    addWords(cursor, card["title"].toString(), {latinHeading, faces.value(FontUse::EastAsianHeadings)}, 24, true, 30,
             "#0C0F17");
    // Body text falls back to the Latin heading face; a missing East Asian one is just left out.
    addWords(cursor, sample("1.this is a content") + '\n' + sample("2.this is a content"),
             {faces.value(FontUse::LatinTexts, latinHeading), faces.value(FontUse::EastAsianTexts)}, 12, false, 22,
             "#444E63");
    addWords(cursor, QStringLiteral("English Text / ABCabc 123"), {latinHeading}, 12, false, 22, "#A2AABA");

    // The text starts 24 from the left and is 324 wide, which leaves 24 on the right: 24 + 324 +
    // 24 = 372.
    QImage picture(scaled(372), scaled(172), QImage::Format_RGB32);
    picture.fill(QColor("#F3F4F5"));
    QPainter painter(&picture);
    painter.translate(scaled(24), scaled(30));
    words.setTextWidth(scaled(324));
    words.drawContents(&painter);
    painter.end();
    QBuffer png;
    picture.save(&png, "png");
    return png.data().toBase64();
}

KxCustomFontDialog::KxCustomFontDialog(QWidget* parent)
    : KPomraCommonWebDiaglog(parent, QStringLiteral("kxcustomfontdlg"))
{
    // The QPointer in showCustomFontDialog() turns null with the deletion, and the next call
    // builds a new dialog.
    setAttribute(Qt::WA_DeleteOnClose);
    setWindowModality(Qt::ApplicationModal);
}

void KxCustomFontDialog::setParams(const QVariantMap& parameters)
{
    m_parameters = parameters;
    setFixedSize(scaled(420), scaled(parameters.value("height", UsualHeight).toInt()));
    centerOnMainWindow(false);
}

void KxCustomFontDialog::adjustHeight(int height)
{
    setFixedHeight(scaled(height));
    // The new height is already in geometry(): if the lower edge has passed that of the screen,
    // the dialog goes to the bottom, else back to the centre.
    centerOnMainWindow(geometry().bottom() > KPopupWidget::getAvailScreenRect(geometry().topLeft()).bottom());
}

void KxCustomFontDialog::centerOnMainWindow(bool toBottom)
{
    const QWidget* window = parentWidget();
    if (!window)
        return;
    QPoint corner = window->geometry().center() - rect().center();
    const QRect screen = KPopupWidget::getAvailScreenRect(window->geometry().center());
    if (toBottom || corner.y() + height() > screen.bottom())
        corner.setY(qMax(screen.top(), screen.bottom() + 1 - height()));
    move(corner);
}

ovolite::KxCommonJsApi* KxCustomFontDialog::createJsApi()
{
    return new KxCustomFontJsApi(webViewContainer(), *this);
}

void KxCustomFontDialog::showEvent(QShowEvent* event)
{
    centerOnMainWindow(false);
    callbackToJS("onCustomFontDialogTransferInfo", m_parameters);
    KPomraCommonWebDiaglog::showEvent(event);
}

KxCustomFontJsApi::KxCustomFontJsApi(KxWebViewContainer* container, KxCustomFontDialog& dialog)
    : KxPandoUnitedFontJsApi(container, &dialog)
    , m_dialog(dialog)
    , m_fonts(new KxCustomFontsMgr)
{
    m_fonts->setParent(this);
    connect(m_fonts, &KxCustomFontsMgr::sigGetFontLst, this, [this](const QVariantMap& lists) {
        callbackToJS("onFetchFontListFinished", JsonHelper::variantMapSerialize(lists));
    });
}

void KxCustomFontJsApi::adjustViewHieght(KxWebViewJSContext& context)
{
    if (const int height = context.getValue("height").toInt(); height > 0)
        m_dialog.adjustHeight(height);
}

void KxCustomFontJsApi::getFontList(KxWebViewJSContext& context)
{
    // The lists are sent to the page from inside this call, before the status is set as its
    // result.
    m_fonts->loadRecommendFonts();
    setResult(context, QVariantMap{{"status", true}});
}

void KxCustomFontJsApi::callbackToHost(KxWebViewJSContext& context)
{
    const QString callback = context.getValue("callback").toString();
    if (!callback.isEmpty() && context.arguments().contains("param"))
        emit m_dialog.sigCallbackToHostJs(callback, context.getValue("param").toString());
}
