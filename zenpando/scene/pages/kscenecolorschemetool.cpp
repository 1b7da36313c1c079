/*
 * Hands pages their colour schemes as JSON text and colours diagrams by scheme id. The map behind
 * colorsById is read from the same JSON, so the colours a page shows are those that get applied.
 * Scheme "0" is the exception: only currentThemeSchemeJson fills it, which colorSchemesForPage
 * calls. Until then that id has no colours, and setNumDiagramColor returns false for it.
 */
#include "zenpando/scene/pages/kscenecolorschemetool.h"

#include "host/document/presentation.h"
#include "host/runtime/language.h"
#include "zenpando/beautify/info/kbeautifyoperations.h"
#include "zenpando/core/kundotransactionguard.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/designs/theme_colors.h"

#include <QJsonArray>
#include <QJsonDocument>
#include <QJsonObject>

using namespace BEAUTIFYDOCUMENT;

namespace
{

const QString themeId = QStringLiteral("0");

} // namespace

QString KSceneColorSchemeTool::colorSchemeListJson()
{
    return QStringLiteral(
        R"([{"title":"浅色","list":[)"
        R"({"colors":["#fc4653","#e1448b","#a84fae","#7f4cbe","#5454d4","#3269b5"],"id":"1"},)"
        R"({"colors":["#283149","#404b69","#005b8a","#00818a","#6e58a4","#5667c1"],"id":"2"},)"
        R"({"colors":["#a100ff","#b433ff","#c766ff","#da99ff","#ff52b4","#ff7fc8"],"id":"3"}]},)"
        R"({"title":"深色","list":[)"
        R"({"colors":["#ffcc00","#decc00","#a0bb0c","#689626","#44750f","#06620a"],"id":"4"},)"
        R"({"colors":["#ff170c","#ff4200","#ff6000","#ff8400","#ff9c00","#ffba00"],"id":"5"},)"
        R"({"colors":["#359eff","#25c4ff","#00e4ff","#00cfb9","#00a977","#1a8755"],"id":"6"}]}])");
}

QString KSceneColorSchemeTool::colorSchemesForPage()
{
    QString list = colorSchemeListJson();
    // Position 1 is just behind the opening bracket, and the theme's group brings its own comma:
    // "[{A}]" becomes "[{theme},{A}]". With no accents an empty text is inserted and the list
    // stays as it was. An overriding list needs at least one group, since a comma before the
    // closing bracket isn't valid JSON.
    return list.insert(1, currentThemeSchemeJson());
}

void KSceneColorSchemeTool::buildColorLists()
{
    // The entry for the theme keeps the map from being empty, so colorLists builds it once even
    // when the list has no schemes. Ids must differ across groups, as a later scheme replaces an
    // earlier one with the same id.
    m_colors = {{themeId, {}}};
    const QJsonArray groups = QJsonDocument::fromJson(colorSchemeListJson().toUtf8()).array();
    for (const QJsonValue& group : groups)
        for (const QJsonValue& scheme : group["list"].toArray())
            m_colors.insert(scheme["id"].toString(), scheme["colors"].toVariant().toStringList());
}

const QMap<QString, QStringList>& KSceneColorSchemeTool::colorLists()
{
    if (m_colors.isEmpty())
        buildColorLists();
    return m_colors;
}

QStringList KSceneColorSchemeTool::colorsById(const QString& schemeId)
{
    return colorLists().value(schemeId);
}

bool KSceneColorSchemeTool::setNumDiagramColor(_Presentation* presentation, int slideIndex, const QString& diagramId,
                                               const QString& schemeId)
{
    const QStringList colors = colorsById(schemeId);
    _Slide* slide = getSlideByIndex(presentation, slideIndex);
    // Leaves before the guard exists, so a missing slide or an unknown scheme opens no
    // transaction.
    if (!slide || colors.isEmpty())
        return false;
    const QString name = ovrt::kCachedTr("zenpando_translate", "set numDgm color", "ZenPando_SetNumDgmColor");
    KUndoTransactionGuard step(presentation->transactionTool(), name);
    // The guard learns how the change went before finish is called. The answer is that of finish,
    // so a transaction that can't be finished counts as a failure too.
    step.setSuccess(succeeded(KBeautifyOperations::instance().applyDiagramSchemeColorId(*presentation, *slide, diagramId,
                                                                                        schemeId, colors)));
    return succeeded(step.finish());
}

QString KSceneColorSchemeTool::currentThemeSchemeJson()
{
    const QStringList accents = accentColorNames(getActivePresentation());
    if (accents.isEmpty())
        return {};
    // Must come before the accents are stored. Written into an empty map, they would make it look
    // built, and the schemes of the list would never be loaded.
    colorLists();
    m_colors[themeId] = accents;
    // The pattern holds the outer quotes and the join supplies those in between: the names a and b
    // give ["a","b"].
    return QStringLiteral(R"({"title":"","list":[{"colors":["%1"],"id":"0"}]},)").arg(accents.join("\",\""));
}

QStringList KSceneColorSchemeTool::themeAccentColors(SlideBase* page)
{
    constexpr int firstAccent = 4;
    constexpr int accents = 6;
    // Takes positions 4 to 9, counted from 0. A shorter list gives fewer names, or none.
    return themeColorNames(page).mid(firstAccent, accents);
}

void KSceneColorSchemeTool::applyColorScheme(int slideIndex, const QString& diagramId, const QString& schemeId)
{
    setNumDiagramColor(getActivePresentation(), slideIndex, diagramId, schemeId);
}
