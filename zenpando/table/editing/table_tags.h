// More tags of tables, beside those of tag_keys.h. They stand in users' files: never change one.
#pragma once

#include "zenpando/document/base/tag_keys.h"

namespace TagKey
{

// On tables that were given a look (tableSkin). Numbers are decimal; lists are joined by '*'.
inline const QString tableSkinColorIndex = QStringLiteral("TABLE_COLORIDX"); // as the page gave it
inline const QString tableSkinColors = QStringLiteral("TABLE_COLOR_RGB");    // ten, in hexadecimal digits
inline const QString tableFrame = QStringLiteral("TABLE_RECT");              // left, top, width, height in points
inline const QString tableFrameChanged = QStringLiteral("TABLE_RECT_MODIFY");
inline const QString tableEmphasisColor = QStringLiteral("TABLE_EMPHASIZE_COLOR"); // 0xRRGGBB

// On a table. Its identity is in tableBeautify: "smartTable" and a braced UUID, once it has an emphasis.
inline const QString tableTidyingSkin = QStringLiteral("TABLE_ONEKEY_SKIN_IDX");
inline const QString tableEmphasisRow = QStringLiteral("TABLE_EMPHASIZE_ROW"); // 1 is the first below the head
inline const QString tableEmphasisRowStyle = QStringLiteral("TABLE_EMPHASIZE_ID");
inline const QString tableEmphasisColumn = QStringLiteral("TABLE_EMPHASIZE_COL"); // from 1
inline const QString tableEmphasisColumnStyle = QStringLiteral("TABLE_EMPHASIZE_COL_ID");

// On the copy that shows an emphasised row or column, and nothing else: the table's identity, and "horizontal" or
// "vertical".
inline const QString emphasizedTable = tableEmphasis;
inline const QString emphasisKind = tableEmphasisType;

// The frame that the user has dragged a table to: x, y, width, height in whole points; its size; and "1" once the table
// was fitted into it.
inline const QString tableDraggedFrame = QStringLiteral("TABLE_ENDDRAG_RECT");
inline const QString tableDraggedSize = QStringLiteral("TABLE_ENDDRAG_ORIGIN_RECT");
inline const QString tableIsAdjusted = QStringLiteral("TABLE_AUTOADJUST_FLAG");

// The skin that a table got from a design, beside the usual tags.
inline const QString designTableSkin = QStringLiteral("table_skinIdx");
inline const QString designTableColorIndex = QStringLiteral("table_colorIdx");

} // namespace TagKey
