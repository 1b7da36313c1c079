// The one object through which features ask what a slide holds, and lay designs on it. The questions stand in this
// folder, the applies in beautify/apply/. Only what other features call is a member; steps are functions in the file
// of their theme.
//
// A feature reads a slide so, all within one turn of the event loop:
//
//     RecognitionStore former = loadSlideRecData(&slide, readingsOfTheAnswer); // recognition_store.h
//     operations.applyShapeTypeMarks(marks);
//     operations.buildSlideMatchInfo(slide, infos, options);
//     operations.exportSlideRecData(request);
//     RecognitionStore mine = swapRecognitionStore(former);
//
// Later steps bring their store into force with KRecognitionStoreScope. What the store in force knows of a shape is
// asked of currentRecognition().
#pragma once

#include "zenpando/beautify/info/number_diagrams.h"
#include "zenpando/core/services/ibeautifyoperations.h"
#include "zenpando/document/recognition/recognition_store.h"

class QJsonArray;

struct MatchInfoOptions {
    bool measuresObjects = false;       // own and visible sizes of pictures, and "featureSupportUids"
    bool includesTexts = false;         // those of diagram items, encrypted
    bool dropsCoveringPictures = false; // pictures that lie under most of the slide
    QVariantMap pictureInfo;            // what is known of pictures, by their shape ids

    // Filled from the current reading.
    QMap<int, QString>* shapeTypes = nullptr; // unit types by shape ids; 0 stands for units without shape
    QString* recognizedSlideType = nullptr;
};

using ColorLists = QMap<QString, QStringList>; // accents as "#rrggbb", by the ids of their schemes

struct NumIconInfo {
    QString iconId;
    QString path; // of the downloaded picture
    QString iconType;
    QSize iconSize;          // its proportions; without them it takes the old icon's frame
    bool isItemIcon = false; // its key is the full id of a unit, not the id of a number
};

// The slide of a theme for one kind of slide.
struct ThemeLayout {
    QString name;          // "title", "contents", "sectionTitle", "endPage"
    int sectionNumber = 0; // that it is to show; 0 = none
    int itemCount = 0;     // of contents
    bool takesDesign = true;
};

class KBeautifyOperations : public IBeautifyOperations
{
public:
    static KBeautifyOperations& instance();

    // The recognition in force. Without one these change nothing.

    // Fills the store that is in force anew, or a first one. E_FAIL without slide or readings.
    HRESULT storeStructureRecognition(_Slide* slide, const QJsonArray& readings);
    void resetRecognitionStore(bool keepsNormalReading);
    HRESULT selectRecognizedSlide(int reading);          // the first one for an index that there isn't
    void exportSlideRecData(QJsonObject& request) const; // as "slideRecData"
    // Marks are {"type": "logo" | "decoration" | ...} by shape ids. Units take the marks of their shapes; those whose
    // type the service told give it to the marks. True when a unit took one.
    bool applyShapeTypeMarks(QVariantMap& marks);

    QJsonDocument recognitionJson() const override { return m_recognitionJson; }
    void setRecognitionJson(const QJsonDocument& answer) { m_recognitionJson = answer; }

    // Questions. They leave the document as it is, and their output too when they fail.

    // Appends a map for each reading of the slide, the last one first; one map by the slide's tags when the
    // recognition in force is of no slide or of another. Afterwards the first reading is the current one.
    void buildSlideMatchInfo(_Slide& slide, QVariantList& infos, const MatchInfoOptions& options);
    void buildSlideMatchInfo(_Slide& slide, QVariantList& infos) override;
    HRESULT getSlideBeautifyInfo(_Slide& slide, QVariantMap& info) override;
    HRESULT getTextSlideBeautifyInfo(_Slide& slide, QVariantMap& info) override;
    HRESULT getSlideDiagramInfo(_Slide& slide, const QString& unitKey, QVariantMap& info) override;
    HRESULT getTextSlideDiagramType(_Slide& slide, QVariantMap& info) override;
    HRESULT getTextToSmartArtInfo(Shape& shape, const QJsonObject& recognition, QVariantMap& info) override;
    HRESULT getTextShapeSmartArtInfo(Shape& shape, QVariantMap& info) override;
    HRESULT buildCommonDataTree(Shape& shape, const QJsonObject& recognition, QJsonObject& tree) override;
    // By the recognition that getTextToSmartArtInfo or buildCommonDataTree was last given. None when the shape's text
    // is not the one that was recognised, or when a range doesn't lie in it.
    std::vector<std::unique_ptr<KPandoBeautifyUnit>> buildVirtualUnits(Shape& shape) override;

    // The items of a diagram with their numbers, icons and colours; empty when the key names none. Icons that are
    // replaced together get a tag that says so, which is no step and no change to be saved.
    QVariantMap numDiagramItemInfoOfSlide(_Slide& slide, const QString& diagramKey);
    // Diagrams that were found among plain shapes count, too.
    QVariantMap recognizedNumDiagramItemInfo(_Slide& slide, const QString& diagramKey);
    HRESULT recognizedSlideDiagramInfo(_Slide& slide, const QString& diagramKey, QVariantMap& info);

    // Applies: layouts and backgrounds. A layout is one step, or nothing at all; content that finds no place in it
    // stays as it is. They go by the recognition in force. A template that is open takes the size of the user's slides.

    HRESULT applyLayoutFromTemplateFile(_Presentation& presentation, _Slide& slide, const LayoutSource& file,
                                        const LayoutChoice& choice) override;
    HRESULT applyLayoutForChangeSkin(_Slide& slide, _Presentation& source, const LayoutSource::UnitPairs& pairs,
                                     const LayoutChoice& choice);
    // With the groups of headings and content that the features name.
    HRESULT applyLayoutForTidy(_Slide& slide, _Presentation& source, const LayoutSource::UnitPairs& pairs,
                               const LayoutChoice& choice);
    HRESULT applyThemeLayoutToSlide(_Slide& slide, _Presentation& theme, const ThemeLayout& layout);
    // The template's units come into the middle of the area, in points. E_FAIL when nothing goes into them.
    HRESULT tidyContentArea(_Slide& slide, _Presentation& source, const LayoutSource::UnitPairs& pairs,
                            const QRectF& area, bool takesDesign, FeatureResult& features);
    HRESULT applySlideBackground(_Presentation& source, _Presentation& presentation, _Slide& slide, const QString& kind,
                                 const QMap<int, QRectF>& frames, int design) override;

    // Applies: diagrams. Inside the caller's step. E_FAIL when something of the user's would find no place.

    HRESULT changeDiagramStyle(_Presentation& presentation, _Slide& slide, const LayoutSource& file,
                               DiagramChoice& choice) override;
    HRESULT changeDiagramItemCount(_Presentation& presentation, _Slide& slide, const LayoutSource& file,
                                   DiagramChoice& choice) override;
    // The file's diagram of this type and index takes the place of a text, whose units are those of buildVirtualUnits.
    // The target is in points; empty: where the text stands.
    HRESULT applyDiagramToShape(Shape& shape, const LayoutSource& file, const QString& unitType,
                                const QString& unitIndex, const QRectF& target);

    // Applies: new slides.

    HRESULT insertSlidesFromFile(_Presentation& presentation, int position, const NewSlidesChoice& choice,
                                 SlideRange* inserted) override;

    // Applies: numbers and icons. They stand inside the caller's step; E_FAIL when the key names no diagram.

    HRESULT setNumValue(_Slide& slide, const QString& diagramKey, const QString& numberId, float value,
                        const ColorLists& colorLists); // from 0 to 100
    // The "num" of numDiagramItemInfoOfSlide(). Values that are no numbers are left out.
    HRESULT applyNumValues(_Slide& slide, const QString& diagramKey, const QVariantList& items,
                           const ColorLists& colorLists);
    HRESULT setIconFillStyle(_Slide& slide, const QString& diagramKey, IconFillStyle style,
                             const ColorLists& colorLists);
    // Each item takes the icon of one of its numbers at most. E_FAIL, too, when no icon was replaced.
    HRESULT replaceNumIcons(_Slide& slide, const QString& diagramKey, const QMap<QString, NumIconInfo>& icons);
    HRESULT replaceShapePicture(Shape& shape, const QString& path); // whole; as the fill of what is no picture

    // Applies: colours and timelines.

    HRESULT applyDiagramSchemeColorId(_Presentation& presentation, _Slide& slide, const QString& unitKey,
                                      const QString& schemeId, const QStringList& colors) override;
    HRESULT recolorTimelineSlide(_Slide& slide, const QString& schemeId, const QStringList& colors) override;
    HRESULT applyTimelineEmphasis(_Presentation& presentation, _Slide& slide, const QStringList& items,
                                  const QString& path, const QStringList& colors, QVector<int>& changedShapes) override;
    HRESULT applyTimelineAnimation(_Presentation& presentation, _Slide& slide, const QStringList& items,
                                   const QString& path) override;

private:
    KBeautifyOperations() = default;
    void setTextRecognition(Shape& shape, const QJsonObject& recognition);

    QJsonDocument m_recognitionJson;
    QString m_recognizedText;
    SlideRecUnit m_textReading;
};
