// The collage that the user is in, or could make of his pictures, and the layouts that it could take. Changes nothing.
#pragma once

#include "zenpando/picture/collage/collage_placement.h"
#include "zenpando/picture/collage/kplacingpicturesinfo.h"

#include <memory>
#include <optional>

class KPlacingPicturesContext
{
public:
    explicit KPlacingPicturesContext(_Slide& slide)
        : m_slide(slide)
    {
    }

    // By the key of a collage; without one the selected shapes, or the given ones, count, each with its whole collage.
    void initFromSelection(const QString& key);
    void initFromPictures(const QString& key, const std::vector<Shape*>& candidates);

    const std::vector<Shape*>& pictures() const { return m_pictures; } // from the back

    // For so many pictures; 1 stands for every number, more than 9 count as 9. They live as long as the context.
    std::vector<KPlacingPicturesScheme> buildSchemes(int count, bool crop);

    struct Current {
        int count = 0;
        QString scheme; // empty without a collage
        bool crop = true;
        int spacing2 = 0; // from picture to picture
    };
    Current currentInfo() const;

private:
    KPlacingPicturesInfo info() const;
    void appendSchemes(std::vector<KPlacingPicturesScheme>& schemes, int count) const;

    _Slide& m_slide;
    std::vector<Shape*> m_pictures;
    std::optional<QRectF> m_area;
    std::unique_ptr<KPlacingPicturesData> m_data;
};

// Nine at most, from the back. Films and sounds are no pictures here.
std::vector<Shape*> collectCollagePictures(_Slide& slide, const QString& key);
// The key of the collage that the picture belongs to, empty for none.
QString readPlacingInfo(Shape& shape, KPlacingPicturesInfo* info = nullptr);
// 4:3, as large as the pictures are together, around the middle of what they cover; all in points.
QRectF defaultCollageArea(const QRectF& covered, double areaSum, const QSizeF& slide);
