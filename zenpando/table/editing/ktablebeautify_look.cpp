// Skins and tidying.
#include "zenpando/table/editing/ktablebeautify.h"

#include "host/base/events.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/drawing/tablegraphic.h"
#include "host/runtime/language.h"
#include "host/shell/kxapplication.h"
#include "zenpando/core/kundotransactionguard.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/steps.h"
#include "zenpando/table/editing/table_tags.h"
#include "zenpando/table/emphasis/ktableemphasizeset.h"
#include "zenpando/table/fit/ktableadjusttip.h"
#include "zenpando/table/fit/ktablefitcontext.h"
#include "zenpando/table/skin/ktableskin.h"
#include "zenpando/table/skin/stated_style.h"

using namespace BEAUTIFYDOCUMENT;

namespace
{

// Stands between the colours in the tableSkinColors tag.
constexpr QChar separator = '*';

// Null unless these are ten colours.
std::optional<TablePalette> paletteOf(const QStringList& colors)
{
    TablePalette palette{};
    // Tested before the loop, so the index cannot leave the array. An empty tag, once split, is
    // one empty text and ends here.
    if (colors.size() != int(palette.size()))
        return {};
    for (int i = 0; i < colors.size(); ++i) {
        bool isColor = false;
        // "FF8800" is read as 0xFF8800. "#FF8800" is no hexadecimal number, and "1FFFFFF" is above
        // the limit, so either one refuses the whole palette.
        palette[size_t(i)] = colors[i].toUInt(&isColor, 16);
        if (!isColor || palette[size_t(i)] > 0xFFFFFF)
            return {};
    }
    return palette;
}

// A value that has no text form becomes an empty string, which paletteOf() then refuses.
QStringList textsOf(const QVariantList& colors)
{
    QStringList texts;
    for (const QVariant& color : colors)
        texts.append(color.toString());
    return texts;
}

// A missing tag gives -1, which keeps it apart from a stored 0. A text that is not a number gives
// 0.
int numberIn(Tags& tags, const QString& key)
{
    const QString text = tags.value(key);
    return text.isEmpty() ? -1 : text.toInt();
}

// A skin speaks of fills, lines and colours. What else the table had from its style, it keeps.
HRESULT replaceStyle(Table& table)
{
    return objtable::TableGraphic(table).styleId().isEmpty() ? S_OK : stateTableStyle(table);
}

// Does the whole change in a fixed order: the style is replaced, the skin painted, the tags
// written, and the emphases are put back last, over the new paint. The first failure ends it, so
// callers run it inside an undo step.
HRESULT giveSkin(Shape& table, int skin, const QString& colorIndex, const TablePalette& palette)
{
    if (const HRESULT code = replaceStyle(*table.table()); failed(code))
        return code;
    if (KTableSkin::changeSkin(&table, skin, palette) != S_OK) // without a head row there is nothing to paint
        return E_FAIL;
    const HRESULT code = KTableSkin::writeTags(table, skin, colorIndex, palette);
    // Reads as (failed or reapplied) ? code : E_FAIL. A failed code is returned as it is, without
    // trying the emphases; if only they fail, the result is E_FAIL.
    return failed(code) || KTableEmphasizeSet::reapplyAll(&table) ? code : E_FAIL;
}

QString skinStep()
{
    return ovrt::kCachedTr("zenpando_translate", "change table skin", "ZenBeautify_ChangeTableSkin");
}

} // namespace

bool KTableBeautify::isEmptyTable() const
{
    return KTableFitContext::isEmptyTable(currentTable());
}

// The document may be closed while the fit lets events pass. Then it fails, and nothing here is touched again.
bool KTableBeautify::fitTable(bool showTip, const std::function<HRESULT(Shape&, const KTableFitContext&)>& fit)
{
    finishInput();
    closeAutoAdjustPopup();
    Shape* table = currentTable();
    if (!table)
        return false;
    // Drops a cancel request left from before, so it cannot stop this run. A request counts only
    // once the run has passed this line.
    setTableFitCancelRequested(false);
    const std::unique_ptr<KTableAdjustTip> tip = showTip ? KTableAdjustTip::over(*table) : nullptr;
    if (showTip && !tip)
        return false;
    // Declared outside the block below so that it lasts until the fit is over. Without a tip it
    // stays empty.
    std::optional<LongOperation> operation;
    if (tip) {
        operation.emplace(kxApp->coreApplication(), kxApp->deferredEvents());
        tip->showLater();
    }
    const QString name =
        ovrt::kCachedTr("zenpando_translate", "one key table beautify", "ZenBeautify_OneKeyTableBeautify");
    return succeeded(inStep(table->presentation(), name, [&] {
        const HRESULT code =
            fit(*table, showTip ? *ZenPandoManager::instance()->getTableFitContext() : KTableFitContext());
        // The code is tested first: after a failed fit the table may be gone, and reapplyAll()
        // must not get it.
        return failed(code) || KTableEmphasizeSet::reapplyAll(table) ? code : E_FAIL;
    }));
}

bool KTableBeautify::onekeyBeautify(bool showTip)
{
    // An empty table is turned away before fitTable() finishes input or closes the popup.
    return !isEmptyTable() && fitTable(showTip, [](Shape& table, const KTableFitContext& context) {
        return context.fitTableStructure(&table);
    });
}

bool KTableBeautify::onekeyStructBeautify(int skin, int onekeySkin, const QString& colorIndex,
                                          const QVariantList& colors, bool showTip)
{
    // Unlike setSkin(), this does not refuse a bad list of colours but goes on with the grey
    // palette.
    const TablePalette palette = paletteOf(textsOf(colors)).value_or(KTableSkin::greyPalette);
    return fitTable(showTip, [&](Shape& table, const KTableFitContext& context) -> HRESULT {
        const HRESULT code = context.fitTableStructureWithSkin(&table, {}, skin, palette);
        // A success code other than S_OK leaves here without skin tags, and still passes the
        // failed() test in fitTable().
        if (code != S_OK) // it may have been placed only
            return code;
        if (const HRESULT replaced = replaceStyle(*table.table()); failed(replaced))
            return replaced;
        Tags& tags = table.tags();
        // The mark is read and then removed, so it counts for one run. When it is "1", the tags
        // name the grey skin and a tidying skin of 0, whatever the caller asked for.
        const bool isGrey = tags.value(TagKey::tableFrameChanged) == QLatin1String("1");
        tags.remove(TagKey::tableFrameChanged);
        tags.add(TagKey::tableTidyingSkin, QString::number(isGrey ? 0 : onekeySkin));
        return isGrey ? KTableSkin::writeTags(table, firstTableSkin, KTableSkin::greyIndex, KTableSkin::greyPalette)
                      : KTableSkin::writeTags(table, skin, colorIndex, palette);
    });
}

bool KTableBeautify::setSkin(int skin, const QString& colorIndex, const QVariantList& colors, bool withUndo)
{
    const std::optional<TablePalette> palette = paletteOf(textsOf(colors));
    finishInput();
    Shape* table = currentTable();
    if (!table || !palette)
        return false;
    using Step = KUndoTransactionGuard;
    // Without withUndo the change joins the previous undo step. setSuccess() is reached only if
    // giveSkin() worked.
    Step step(table->presentation().transactionTool(), skinStep(), withUndo ? Step::OwnStep : Step::JoinPrevious);
    if (failed(giveSkin(*table, skin, colorIndex, *palette)))
        return false;
    step.setSuccess();
    return succeeded(step.finish());
}

// A caller passes null for what it does not want. For a table without the tags the numbers are -1
// and the colour index is empty, and the answer is still true.
bool KTableBeautify::getSkinInfo(int* skin, int* onekeySkin, QString* colorIndex) const
{
    Shape* table = currentTable();
    if (!table)
        return false;
    if (skin)
        *skin = numberIn(table->tags(), TagKey::tableSkin);
    if (onekeySkin)
        *onekeySkin = numberIn(table->tags(), TagKey::tableTidyingSkin);
    if (colorIndex)
        *colorIndex = table->tags().value(TagKey::tableSkinColorIndex);
    return true;
}

void KTableBeautify::restoreSkinAfterTableEdit()
{
    Shape* shape = getFirstSelectedShape();
    if (!shape || !shape->table())
        return;
    Tags& tags = shape->tags();
    const std::optional<TablePalette> palette = paletteOf(tags.value(TagKey::tableSkinColors).split(separator));
    const QString colorIndex = tags.value(TagKey::tableSkinColorIndex);
    // A skin is painted again only if its number, colour index and ten colours are all stored and
    // the table has no style id. A table that has a style id keeps its look. This is settled
    // before the step changes anything.
    const bool hasSkin = !tags.value(TagKey::tableSkin).isEmpty() && !colorIndex.isEmpty() && palette &&
                         objtable::TableGraphic(*shape->table()).styleId().isEmpty();
    inStep(shape->presentation(), skinStep(), [&]() -> HRESULT {
        // The emphases first follow the cells as they are after the edit, since both ways below
        // put them back from there.
        if (const HRESULT code = KTableEmphasizeSet::followCells(*shape); failed(code))
            return code;
        // giveSkin() reapplies the emphases itself; the call below is for tables without a skin to
        // restore. hasSkin also guarantees that the palette is there.
        if (hasSkin)
            return giveSkin(*shape, numberIn(tags, TagKey::tableSkin), colorIndex, *palette);
        return KTableEmphasizeSet::reapplyAll(shape) ? S_OK : E_FAIL;
    });
}
