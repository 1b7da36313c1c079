// Sets a slide in a design, step by step: the look's master, the design's shapes, the texts in them, the objects, and
// what lies around all that.
#pragma once

#include "service/composing/page/inks.h"
#include "service/composing/setting/composition.h"
#include "service/composing/setting/effects.h"
#include "service/composing/setting/logos.h"
#include "service/composing/setting/runninglines.h"
#include "service/package/slidefile.h"

#include <pugixml.hpp>

class Composer
{
public:
    Composer(SlideFile& slide, const Composition& composition, const Plan& plan);
    Heights run();

private:
    pugi::xml_node tree() const { return m_slide.shapeTree(); }
    void takeLook();
    void freeFromLayout();

    // The design's own shapes.
    void takeRelations(pugi::xml_node node);
    void fitRow(pugi::xml_node shape, int model);
    void makeRoomForTable(pugi::xml_node shape) const;
    static void turnRound(pugi::xml_node frame);
    bool hasPlaceFor(const pugi::xml_node& shape) const;
    static bool carriesWords(const Design& design, int panel);
    QColor fillOfUsers(const QRectF& panel) const;
    bool hasLoudBox() const;
    QColor inkOfHeadline() const;
    void takeShapes();
    QString numberOf(const SlideItem& item) const;
    void writeNumerals();

    // Texts.
    pugi::xml_node newShapeFor(const Place& place);
    void inheritFromSources(pugi::xml_node shape, const PlannedText& text);
    QColor groundOf(const PlannedText& text) const;
    QString headingInk(const PlannedText& text);
    QString headingInkOn(const QColor& ground, const PlannedText& text) const;
    QString bodyInk(const PlannedText& text) const;
    double keepLookOfNote(PlannedText& text) const;
    int tabBelow(const TextPart& lead) const;
    void keepTab(pugi::xml_node shape, PlannedText& text);
    static void giveRoom(pugi::xml_node text, double more);
    void keepEastAsianFace(pugi::xml_node shape, const TextPart& users);
    void writeTexts();
    static bool isCounted(const QString& text, int item);
    void removeMarks(int item);
    QVector<int> companionsOf(int item) const;

    // The slide around them.
    void placeFooters();
    void keepFixedWordsLegible();
    QRectF besidePicture(const pugi::xml_node& model, const QRectF& picture) const;
    LogoRoom roomForMarks() const;
    void placeLogos(const QVector<Logo>& logos, LogoRoom& room);
    void placeLines(const QVector<RunningLine>& lines, LogoRoom& room);
    void removeWhatIsLeft();
    void cutLooseTies();
    void markSlide();
    // The design's tags, in place of those that another one has left.
    static QMap<QString, QString> withTagsOf(QMap<QString, QString> tags, const QMap<QString, QString>& design);

    // Objects.
    bool takesTurns() const { return m_work.design.kind == "carousel"; }
    void placeObjects();

    SlideFile& m_slide;
    const Composition& m_work;
    const SlideContent& m_content;
    const Reading& m_reading;
    const Plan& m_plan;
    const bool m_isOwn;
    const Theme m_former;
    const QList<Relation> m_relations = m_work.designFile.relations(m_work.designFile.slide());
    Inks m_inks;
    QString m_headingInk;
    int m_lastId;
    QMap<QString, QString> m_adopted;
    QMap<int, pugi::xml_node> m_copies; // of the design's shapes, by their ids there
    QSet<int> m_written;
    std::vector<pugi::xml_node> m_texts;
    QHash<int, bool> m_hasHeir;
    QVector<int> m_turns; // the pictures of a carousel, by their numbers
    Heirs m_heirs;
    Heights m_heights;
};
