// A unit with its place in the slide's tree, its text and its picture. Parents come with their children; the root that
// made them owns them all.
#pragma once

#include "zenpando/document/recognition/beautifyunitextinfo.h"
#include "zenpando/document/units/kbeautifyunitbase.h"

#include "host/drawing/pictureatom.h"

#include <QSize>

#include <vector>

class SlideBase;

class KPandoBeautifyUnit : public KBeautifyUnitBase
{
public:
    // Its id is that of the shape's slide unless the identity has one.
    explicit KPandoBeautifyUnit(Shape* shape, UnitIdentity identity = {});
    ~KPandoBeautifyUnit() override;

    bool isBeautifyUnit() const override;
    SlideBase* page() const { return m_page; }
    void setPage(SlideBase* page) { m_page = page; } // for units without shape

    // In the order of their indexes.
    const std::vector<KPandoBeautifyUnit*>& children() const { return m_children; }
    void addChild(KPandoBeautifyUnit& child);
    std::vector<KPandoBeautifyUnit*> childUnits(bool recursive) const; // deeper ones after all children
    KPandoBeautifyUnit* findChild(const QString& type, const QString& index, bool recursive) const;
    KPandoBeautifyUnit* firstLeafUnit();
    std::vector<Shape*> shapes() const; // of the unit and all below it

    // How many children of a kind there are: "iCnt" items, "dCnt" descriptions, or a letter.
    int counter(const QString& kind) const { return m_counters.value(kind); }
    void countUp(const QString& kind) { ++m_counters[kind]; }

    // By how much the index moved to make room for another diagram.
    int containerOffset() const { return m_containerOffset; }
    void setContainerOffset(int offset) { m_containerOffset = offset; }

    QString tagVersion() const; // else that of the first child that has one
    QString relateUnitId() const;
    QString deductionPreorderId() const;
    QString deductionPostorderId() const;
    bool isUseSourceFormatApply();
    HRESULT setUseSourceFormatApply(bool on); // on all leaves

    // Text, less the end of the last paragraph. Example text of a template counts as none.
    QString unitText() const;
    int textLength() const;
    // Does the user lose something when the unit goes? The word for "contents" counts when asked, other text not with
    // promptOnly.
    bool hasUserContent(bool contentsWordCounts, bool promptOnly) const;

    // A unit without shape can cover parts of a shape's text.
    bool hasTextHost() const { return m_textHost; }
    Shape* textHost() const { return m_textHost; }
    void setTextHost(Shape* shape) { m_textHost = shape; }
    const BeautifyTextRanges& textRanges() const { return m_textRanges; }
    void setTextRanges(const BeautifyTextRanges& ranges) { m_textRanges = ranges; }
    const QString& textSubtype() const { return m_textSubtype; }
    void setTextSubtype(const QString& subtype) { m_textSubtype = subtype; }

    // The recognition that the unit was made from. Its shapes are looked up on the unit's page.
    const BeautifyUnitExtInfo& extInfo() const { return m_extInfo; }
    ExtInfoState extInfoState() const { return m_extInfoState; }
    void setExtInfo(const BeautifyUnitExtInfo& info, ExtInfoState state);
    Shape* extInfoShape(int position) const;

    // What the recognition that is in force says of the unit's shape, in its normal reading or in all of them.
    QString queryRecognitionTag(const QString& name) const;
    QStringList queryRecognitionTags(const QString& name) const;
    bool isInCurrentRecognizedUnit() const;

    drawing::PictureAtomPtr fillBlip() const; // null without a picture
    bool isPictureFillShape() const;          // not the poster of a video
    // In about tenths of a millimetre, as requests count; 1 without a picture or shape.
    QSize pictureSize() const;
    int shapeWidth() const;
    int shapeHeight() const;

    bool isTableShape() const;
    bool isTextLikeUnit() const; // pictures, charts, tables and smart art: they are placed as a text would be
    bool isBodyPlaceholder() const;
    bool isHostValueInRange() const; // date, number, footer or header of the slide

private:
    QString findUnitId() const override;
    bool isOwnRecord(int position) const;
    QString textRangeText(int position) const;

    SlideBase* m_page = nullptr;
    std::vector<KPandoBeautifyUnit*> m_children;
    QMap<QString, int> m_counters;
    int m_containerOffset = 0;
    QString m_textSubtype;
    Shape* m_textHost = nullptr;
    BeautifyTextRanges m_textRanges;
    BeautifyUnitExtInfo m_extInfo;
    ExtInfoState m_extInfoState = ExtInfoState::None;
};
