// Keeps the user's content within what the template allows, after a template has been laid on a slide:
//
//     KBeautifyConstraintFitter(slide, templateSlide.tags().value(TagKey::slideConstraint), scale).run();
//
// It stands inside the caller's step. What can't be found or read is skipped. Rectangles are twips.
#pragma once

#include "zenpando/beautify/apply/constraints/axis_fit.h"
#include "zenpando/beautify/apply/constraints/kbeautifyconstraint.h"
#include "zenpando/beautify/apply/constraints/slidescalerecord.h"

#include "host/base/result.h"

#include <map>

class Shape;
class ShapeRange;
class _Slide;

class KBeautifyConstraintFitter
{
public:
    // Without a scale the constraints are taken as they are.
    KBeautifyConstraintFitter(_Slide& slide, const QString& constraintText,
                              const std::optional<SlideScaleRecord>& scale = {});

    HRESULT run(); // always S_OK

private:
    using Ids = KBeautifyConstraint::Ids;
    using SingleArea = KBeautifyConstraint::SingleArea;
    using SeriesArea = KBeautifyConstraint::SeriesArea;
    using Constraint = std::optional<KBeautifyConstraint::ConstraintValue>;

    struct Bounds {
        constraints::AxisFit horizontal;
        constraints::AxisFit vertical;
        bool needsRoom = false;

        QRectF grown(const QRectF& rectangle) const; // by all its room
    };

    bool collectAdjustIds(); // false when two shapes have the same id
    std::optional<ShapeRange> shapesOf(const Ids& ids) const;
    std::optional<QRectF> areaRect(const Ids& ids) const;
    void layOut(const Ids& ids, const QRectF& target) const;
    void fitSeriesArea(const SeriesArea& series) const;
    void unifyFontSize(const SeriesArea& series) const;

    void mapToSlide(std::vector<SingleArea>& areas) const;
    constraints::Limit resolveSize(const Constraint& constraint) const;
    constraints::Limit resolveHorizontal(const Constraint& constraint) const;
    constraints::Limit resolveVertical(const Constraint& constraint) const;
    constraints::Limit resolve(const Constraint& constraint, int measures) const;

    void fitSingleArea(const SingleArea& area) const;
    Bounds fitAreaBounds(const SingleArea& area) const;
    constraints::AxisFit fitHorizontal(const SingleArea& area, const QRectF& rectangle) const;
    constraints::AxisFit fitVertical(const SingleArea& area, const QRectF& rectangle) const;
    void growArea(const SingleArea& area, const Bounds& bounds) const;
    void alignAreaByText(const SingleArea& area) const;
    void fitPictureArea(const SingleArea& area) const;
    bool areaHasPicture(const SingleArea& area) const;
    std::vector<Shape*> mappedShapes(const Ids& ids) const; // those that are there

    static bool shapeHasText(Shape& shape);
    static bool textNeedsRoom(Shape& shape);
    static float firstFontSize(Shape& shape);
    static std::optional<QRectF> textOnlyBounds(Shape& shape);
    static void raiseToMinimumFontSize(Shape& shape);

    _Slide& m_slide;
    QRectF m_slideRect;
    std::map<int, Shape*> m_shapes;
    QString m_constraintText;
    std::optional<SlideScaleRecord> m_scale;
};
