// One way to set a slide in a design, worked out: its title or cover, the points, the objects, and what it is worth.
#pragma once

#include "service/matching/fitting/textfit.h"
#include "service/matching/plan.h"

class Planner
{
public:
    Planner(const SlideContent& content, const Reading& reading, const Design& design, const Stage& stage,
            Measure& measure);

    enum Height {
        AsDrawn,
        Whole,  // the items take all of the room, also where the design leaves some of it free
        ByNeed, // so do they, but some of them more than others
    };

    std::optional<Plan> run(Height height);

private:
    // In points, on a slide of the usual size.
    static constexpr double gap = 12;
    static constexpr double goodLetters = 19;

    // Against the user's own slide.
    double lossOfTitle() const;
    double lossOfLetters();
    bool losesEmphasis() const;
    double lossOfObjects();
    bool turnsOrder() const;

    Place placed(Place place) const;
    bool readsFromRight() const;
    Place newPlace(const QString& role, const QString& index, double size, const QRectF& box) const;
    QRectF clearOfFixed(QRectF box) const;
    bool add(const Place* place, const Paragraphs& paragraphs, double largest = 1000);

    // Title and cover.
    bool planTitle();
    bool planCover();

    // The body, and strips above and below it.
    bool addStrip(Place place, const Passages& passages, double mostShare);
    bool planBody();

    // Points.
    bool planPassage();
    bool gains(const QVector<PlannedText>& texts, double larger) const;
    Passages allPassages() const;
    bool areAllBold() const;
    bool hasShortLines(const PlannedText& text) const;
    QVector<PlannedText> inTwoColumns(const PlannedText& whole, const Paragraphs& lead);
    std::optional<Place> placeForWholeItem(int number) const;
    bool squeezesParagraphs() const;
    struct Items {
        QVector<PlannedText> headings, texts;
        bool areHeaded = false;
        int longest = 0; // letters
        int nested = 0;  // points with a heading, but one place for all
    };
    std::optional<Items> placeItems() const;
    bool planItems();
    void keepUsersLetters(QVector<PlannedText>& texts, double size);
    void judgeItems(const Items& items);
    static bool isNarrowParagraph(const PlannedText& text);
    bool fitAlike(QVector<PlannedText>& texts, double largest = 1000);
    static bool areLines(const PlannedText& text);
    bool wereLines(PlannedText text);
    double gainOfLetters(const QVector<PlannedText>& texts);
    double gainOfBands(const QVector<PlannedText>& headings) const;
    void judgeLetters(double size) { m_plan.merit -= 0.05 * std::max(0.0, goodLetters - size / m_scale); }
    void judgeLengths(int letters);
    void judgeOrder();

    // Pictures, charts and tables.
    QVector<Place> objectPlaces() const;
    bool planObjects();
    void evenOut();
    bool planCollage();
    bool planCarousel();
    bool judgeObject(const PlannedObject& object);

    const SlideContent& m_content;
    const Reading& m_reading;
    const Design& m_design;
    const Stage& m_stage;
    Measure& m_measure;
    const double m_scale;
    TextFitter m_fitter;
    QRectF m_room; // that is left for the arrangement
    Height m_height = AsDrawn;
    Plan m_plan;
};
