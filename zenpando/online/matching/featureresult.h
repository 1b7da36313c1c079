// What a template that the service hands out does with a slide of the user: its features, and which shapes of the two
// slides belong together. Shapes are known by texts that the service pairs: "cs" is the user's slide, "ss" the
// template's.
#pragma once

#include <QJsonObject>
#include <QMap>
#include <QPair>
#include <QRectF>
#include <QSet>
#include <QStringList>
#include <QVariantMap>
#include <QVector>

#include <array>
#include <memory>
#include <optional>

class DocumentOpenHelper;

struct FeatureResult {
    using UidPairs = QVector<QPair<QString, QString>>; // the user's unit, the template's

    struct CarouselInfo {
        QString path;
        QString type;
        QSet<QString> ssUids;
    };

    struct TableAdjustInfo {
        double adjustW = 0;
        double adjustH = 0;
        QString ssUid;
    };
    struct TableBeautifyInfo {
        int skinIdx = 0;
        std::array<quint32, 10> colors{}; // 0xRRGGBB; 0 where none is given
        QString colorIdx;
        int caller = 1;
        int strategy = 1;
        QVector<TableAdjustInfo> adjustments; // one for each table
    };

    struct ChartInfo {
        QString ssUid;
        QString csUid;
        double adjustW = 0;
        double adjustH = 0;
        QString path;
        QString fileKey;
    };

    struct CollageInfo {
        enum Mode : int { Crop = 0, Full = 1 };
        QString schemeCode;
        Mode mode = Full;
        bool isVisual = true;
        QSizeF canvas;
        QVector<QRectF> frames;    // on the canvas
        QVector<int> frameIndexes; // one for each frame
        UidPairs pairs;
    };

    struct CreativeCropInfo {
        QString path;
        QString picId;
        QSet<QString> ssUids;
    };

    struct TextToDiagramInfo {
        QString path;
        QString diagGroupCode;
        QString unitType;
        QString unitIndex;
        QString fileKey;
        UidPairs pairs;
    };

    struct ReplaceContentInfo {
        QString unitType;
        QVariant content;
        QString sdUid;
        QString ssUid;
    };
    struct ReplaceContentSet {
        int count = 0; // of all that were added, also in place of others
        QSet<QString> unitTypes;
        QMap<QString, ReplaceContentInfo> byUid; // the template's unit, else "sdUid"

        int add(const ReplaceContentInfo& info); // how many shapes there are now
    };

    struct TitleContentInfo {
        QString sid;
        UidPairs pairs;
        std::shared_ptr<const FeatureResult> nested; // null in the one that only says that there are titles
        QString path;                                // of its template, once that is downloaded
    };

    struct FontSizeInfo {
        int fontSize = 0;
        int fontType = 0;
    };

    struct PictureReplaceInfo {
        QString path;
        QString sipUid;
        int crop = 1;
        QString keyPos;
    };

    // Any map will do; what is missing keeps its default.
    static FeatureResult parse(const QVariantMap& info);

    QJsonObject smartAdjust;
    QStringList themeColors; // "0x" in place of "#"
    QVector<CarouselInfo> carousels;
    std::optional<TableBeautifyInfo> tableBeautify;
    QVector<ChartInfo> charts;
    QVector<CollageInfo> collages;
    std::optional<CreativeCropInfo> creativeCrop;
    QMap<QString, TextToDiagramInfo> textToDiagrams; // by the user's diagram
    std::optional<ReplaceContentSet> replaceContents;
    QMap<QString, TitleContentInfo> titleContents; // by slide
    QMap<QString, int> picNoClip;
    QStringList overlyingUids;
    QMap<QString, FontSizeInfo> fonts;
    QVector<PictureReplaceInfo> pictureReplacements;

    // What the caller of a layout apply tells it.
    bool keepSchemeDecision = false; // else a slide in the colours of a new presentation takes the template's design
    int itemCount = -1;              // the number that a section's slide is to show
    std::optional<int> fillCategory; // see readChipFillAreaRule()
    UidPairs pairHints;              // where the parts that have templates of their own go
    std::shared_ptr<DocumentOpenHelper> textUnitReferenceFile; // made by the first apply that needs it

    int errorCode = 0; // what a layout apply tells back: the step that failed, see ApplyError
};
