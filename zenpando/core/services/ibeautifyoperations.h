// What document/ needs of the beautify operations, which stand further up. They hand themselves in while the
// module is loaded; else beautifyOperations() is null, and callers answer E_FAIL or a neutral value.
#pragma once

#include "host/base/result.h"

#include <QJsonDocument>
#include <QJsonObject>
#include <QMap>
#include <QPair>
#include <QRectF>
#include <QStringList>
#include <QVariantMap>
#include <QVector>

#include <memory>
#include <vector>

class KPandoBeautifyUnit;
class Shape;
class SlideRange;
class _Presentation;
class _Slide;
struct FeatureResult;

// A downloaded file whose first slide lends its layout or its diagram to a slide of the user.
struct LayoutSource {
    using UnitPairs = QVector<QPair<QString, QString>>; // each of the user's units with its partner in the file

    QString path;
    QString password;
    UnitPairs diagramPairs;
    UnitPairs shapePairs;
};

struct LayoutChoice {
    QString category;
    bool takesDesign = false; // the file's colours and fonts come along
    bool onCopy = false;      // a new slide behind the user's one gets the layout

    FeatureResult* features = nullptr;    // what the service said of the slide when a whole document is beautified
    bool followsMasterBackground = false; // with the design: a ground picture of the slide's own makes room for it
    bool keepsRoom = false; // what is new stays where the slide has its content, beside the deck's own art
    bool isJudged = false;  // fails where the slide would look worse than before, or the same
};

struct DiagramChoice {
    QString unitKey; // of the diagram on the user's slide
    QString unitType;
    QString unitIndex;
    int format = 0; // 0 decide, 1 the file's look, 2 the slide's look
};

struct NewSlidesChoice {
    QString path;
    QString password;
    QString category;
    QVector<int> slides{0};          // positions in the file, from 0
    bool rebuilds = false;           // on new slides of the presentation instead of copying them
    bool takesSize = false;          // the presentation takes the file's slide size
    bool matchesDestination = false; // the slides take its colours and fonts
};

class IBeautifyOperations
{
public:
    virtual ~IBeautifyOperations() = default;

    virtual HRESULT getSlideDiagramInfo(_Slide& slide, const QString& unitKey, QVariantMap& info) = 0;
    virtual void buildSlideMatchInfo(_Slide& slide, QVariantList& infos) = 0;   // appends
    virtual HRESULT getSlideBeautifyInfo(_Slide& slide, QVariantMap& info) = 0; // what it was made from, and its units
    virtual HRESULT getTextSlideBeautifyInfo(_Slide& slide, QVariantMap& info) = 0;
    virtual HRESULT getTextToSmartArtInfo(Shape& shape, const QJsonObject& recognition, QVariantMap& info) = 0;
    virtual HRESULT getTextShapeSmartArtInfo(Shape& shape, QVariantMap& info) = 0;
    virtual HRESULT buildCommonDataTree(Shape& shape, const QJsonObject& recognition, QJsonObject& tree) = 0;
    // "diagramType" and "diagramCnt" of the diagram that the slide's text would make.
    virtual HRESULT getTextSlideDiagramType(_Slide& slide, QVariantMap& info) = 0;
    // The units that the text of one shape would make, for parts of it.
    virtual std::vector<std::unique_ptr<KPandoBeautifyUnit>> buildVirtualUnits(Shape& shape) = 0;

    virtual QJsonDocument recognitionJson() const = 0; // the last answer of the recognition service

    virtual HRESULT applyDiagramSchemeColorId(_Presentation& presentation, _Slide& slide, const QString& unitKey,
                                              const QString& schemeId, const QStringList& colors) = 0;
    virtual HRESULT recolorTimelineSlide(_Slide& slide, const QString& schemeId, const QStringList& colors) = 0;

    // These stand inside the caller's step.

    // Items of a timeline, by their numbers, take the look or the animation that the first slide of a file shows.
    // E_FAIL without such a slide.
    virtual HRESULT applyTimelineEmphasis(_Presentation& presentation, _Slide& slide, const QStringList& items,
                                          const QString& path, const QStringList& colors,
                                          QVector<int>& changedShapes) = 0; // appends ids
    virtual HRESULT applyTimelineAnimation(_Presentation& presentation, _Slide& slide, const QStringList& items,
                                           const QString& path) = 0;

    virtual HRESULT applyLayoutFromTemplateFile(_Presentation& presentation, _Slide& slide, const LayoutSource& file,
                                                const LayoutChoice& choice) = 0;
    // "choice.format" tells afterwards what was decided.
    virtual HRESULT changeDiagramStyle(_Presentation& presentation, _Slide& slide, const LayoutSource& file,
                                       DiagramChoice& choice) = 0;
    virtual HRESULT changeDiagramItemCount(_Presentation& presentation, _Slide& slide, const LayoutSource& file,
                                           DiagramChoice& choice) = 0;
    // Behind the first "position" slides.
    virtual HRESULT insertSlidesFromFile(_Presentation& presentation, int position, const NewSlidesChoice& choice,
                                         SlideRange* inserted) = 0;
    // The background layout of one kind ("general", "frame" ...) from the design with this number of the template.
    // Frames, in points, are where the slide's placeholders stood before its design changed, by their ids.
    virtual HRESULT applySlideBackground(_Presentation& source, _Presentation& presentation, _Slide& slide,
                                         const QString& kind, const QMap<int, QRectF>& frames, int design) = 0;
};

IBeautifyOperations* beautifyOperations();
void setBeautifyOperations(IBeautifyOperations* operations); // null takes it back
