// A cover as the tags of its video have it. They stand in users' files: never change one.
#pragma once

#include <QString>

namespace CoverTag
{

inline const QString styleId = QStringLiteral("OVO_VQ_UNIT_MEDIACOVER_STYLEID"); // a page's own name for it

inline const QString hasText = QStringLiteral("OVO_VQ_UNIT_MEDIACOVER_TEXTSTATE");      // "1" or "0"
inline const QString textAnchor = QStringLiteral("OVO_VQ_UNIT_MEDIACOVER_TEXTPOS_REL"); // "video" or "btn"
inline const QString placeInVideo = QStringLiteral("OVO_VQ_UNIT_MEDIACOVER_TEXT_REL_VIDEOPOS");
inline const QString sideOfButton = QStringLiteral("OVO_VQ_UNIT_MEDIACOVER_TEXT_REL_BTNPOS");
inline const QString gapToButton = QStringLiteral("OVO_VQ_UNIT_MEDIACOVER_TEXTPOS_DIST"); // pixels
inline const QString text = QStringLiteral("OVO_VQ_UNIT_MEDIACOVER_TEXT");
inline const QString fontSize = QStringLiteral("OVO_VQ_UNIT_MEDIACOVER_FONTSIZE");

inline const QString hasButton = QStringLiteral("OVO_VQ_UNIT_MEDIACOVER_BTN_STATE"); // "1" or "0"
inline const QString buttonPlace = QStringLiteral("OVO_VQ_UNIT_MEDIACOVER_BTN_POS");
inline const QString buttonName = QStringLiteral("OVO_VQ_UNIT_MEDIACOVER_BTN_STYLE"); // of its file, without ".png"

inline const QString color = QStringLiteral("OVO_VQ_UNIT_MEDIACOVER_RGB");            // six hexadecimal digits
inline const QString opacity = QStringLiteral("OVO_VQ_UNIT_MEDIACOVER_TRANSPARENCY"); // 1 hides the poster

// Where the last painting put them, in the units of its painter: left, top, width and height, joined by '*'.
inline const QString paintedButton = QStringLiteral("OVO_VQ_UNIT_MEDIACOVER_BTNRECT");
inline const QString paintedText = QStringLiteral("OVO_VQ_UNIT_MEDIACOVER_TEXTRECT");

} // namespace CoverTag
