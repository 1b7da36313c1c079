// Where a panel with the words may stand, and what it leaves for the figures.
#pragma once

#include "service/composing/rearranging/photo_row.h"
#include "service/composing/rearranging/split/split_ground.h"
#include "service/composing/rearranging/words_and_figures.h"

struct Split {
    enum class Form { AtSide, Across, Block };
    Form form = Form::AtSide;
    QRectF panel;
    QRectF place;            // that it leaves for the figures
    bool keeps = false;      // figures, which only move there
    double below = 0;        // the headline, where the panel takes it in
    QVector<QRectF> figures; // their new boxes; of a drawing one for the whole
    PhotoRow::Frames photos; // that fill their place
    bool fills = false;      // with them
    bool isWhole = false;    // page: panel and photos leave nothing of it
    QRectF card;             // also below them, where it holds their captions
    double padding = 0;
    double raised = 1;
    double scale = 1; // of the figures
    double merit = -1e9;

    const QRectF& painted() const { return card.isNull() ? panel : card; }
    bool isInPlace() const { return keeps && form == Form::Block; }
};

class SplitPlaces : protected WordsAndFigures
{
protected:
    using Form = Split::Form;

    // In points, on a slide of the usual size.
    static constexpr double usualPadding = 26, leastPadding = 18, thinPadding = 11, leastBeside = 14, besidePhoto = 22;
    static constexpr double paddings[] = {usualPadding, leastPadding, thinPadding};
    static constexpr double gap = 15;

    SplitPlaces(Drawing& drawing, Heights& heights)
        : WordsAndFigures(drawing, heights)
    {
    }
    ~SplitPlaces() = default;

    bool isOnSheet() const { return m_drawing.sheet != m_drawing.page; }
    QVector<Split> atSide(const SplitGround& ground, const QRectF& room, bool isLeft, bool keepsMargin);
    QVector<Split> across(const SplitGround& ground, const QRectF& room);
    QVector<Split> besideKept(const SplitGround& ground, const QRectF& room, bool isLeft);
    QVector<Split> inBlock(const QRectF& room, bool isLeft);
    QVector<Split> besideFullPhotos(const SplitGround& ground, const QRectF& room, bool isLeft);
    QVector<Split> inPhotoBlock(QRectF room, bool isLeft, bool isOneCard);
    QVector<Split> inPlace(const QRectF& room, bool isLeft, bool isLevel) const;
    bool isBelowHeadline(const Split& one) const;
    QRectF innerOf(const Split& one) const;

    std::unique_ptr<PhotoRow> m_photos; // null where the figures are anything else

private:
    bool reachesFoot(const QRectF& panel) const;
    QRectF belowHeadlineIn(QRectF part, const SplitGround& ground) const;
    bool fillsSide(bool isLeft) const;
    double belowHeadline() const;
    static void withinGround(Split& tried, const SplitGround& ground, const QRectF& room);
    void takeInTitle(Split& tried, const SplitGround& ground) const;
    bool isCentred(const Passage& title) const;
    double lineOfHeadline() const;
};
